class Info extends AIInfo {
	function GetAuthor() { return "The Quarvex team" }
	function GetName() { return "Buses" }
	function GetShortName() { return "BUSS" }
	function GetDescription() { return "Buses from town to town" }
	function GetVersion() { return 1 }
	function GetDate() { return "2027-01-01" }
	function CreateInstance() { return "Buses" }
}

RegisterAI(Info())
