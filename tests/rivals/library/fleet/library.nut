class Fleet extends AILibrary {
	function GetAuthor() { return "The Quarvex team" }
	function GetName() { return "Fleet" }
	function GetShortName() { return "FLEE" }
	function GetDescription() { return "Buys more vehicles for lines that earn, and sells those that don't" }
	function GetVersion() { return 1 }
	function GetDate() { return "2027-01-01" }
	function GetCategory() { return "company" }
	function CreateInstance() { return "Fleet" }
}

RegisterLibrary(Fleet())
