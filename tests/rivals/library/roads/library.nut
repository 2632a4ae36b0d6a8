class Roads extends AILibrary {
	function GetAuthor() { return "The Quarvex team" }
	function GetName() { return "Roads" }
	function GetShortName() { return "ROAD" }
	function GetDescription() { return "Finds a way for a road between two tiles, and builds it" }
	function GetVersion() { return 1 }
	function GetDate() { return "2027-01-01" }
	function GetCategory() { return "route" }
	function CreateInstance() { return "Roads" }
}

RegisterLibrary(Roads())
