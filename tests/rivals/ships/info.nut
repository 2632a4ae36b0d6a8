class Info extends AIInfo {
	function GetAuthor() { return "The Quarvex team" }
	function GetName() { return "Ships" }
	function GetShortName() { return "SHIP" }
	function GetDescription() { return "Ferries from coast to coast" }
	function GetVersion() { return 1 }
	function GetDate() { return "2027-01-01" }
	function CreateInstance() { return "Ships" }
}

RegisterAI(Info())
