class Account {
	total = 0;
	function add(n) { this.total = this.total + n; }
	function read() { return this.total; }
}

local i = 0, account = Account(), seen = 0;
while (i < COUNT) {
	account.add(i);
	seen = account.read();
	i++;
}
print(seen);
