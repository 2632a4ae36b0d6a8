local Account = {}
Account.__index = Account
function Account:add(n) self.total = self.total + n end
function Account:read() return self.total end

local i, account, seen = 0, setmetatable({ total = 0 }, Account), 0
while i < COUNT do
	account:add(i)
	seen = account:read()
	i = i + 1
end
print(seen)
