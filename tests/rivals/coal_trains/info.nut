class Info extends AIInfo {
	function GetAuthor() { return "The Quarvex team" }
	function GetName() { return "CoalTrains" }
	function GetShortName() { return "COAL" }
	function GetDescription() { return "Trains that bring coal and other freight, several to a line" }
	function GetVersion() { return 1 }
	function GetDate() { return "2027-01-01" }
	function CreateInstance() { return "CoalTrains" }
}

RegisterAI(Info())
