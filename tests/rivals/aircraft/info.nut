class Info extends AIInfo {
	function GetAuthor() { return "The Quarvex team" }
	function GetName() { return "Aircraft" }
	function GetShortName() { return "AIRC" }
	function GetDescription() { return "Aircraft between the largest towns" }
	function GetVersion() { return 1 }
	function GetDate() { return "2027-01-01" }
	function CreateInstance() { return "Aircraft" }
}

RegisterAI(Info())
