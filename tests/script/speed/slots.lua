local i, sum = 0, 0
while i < COUNT do
	local table, n = {}, 0
	while n < 20 do
		table[n * 7] = n
		n = n + 1
	end
	for key, value in pairs(table) do sum = sum + key + value end
	i = i + 1
end
print(sum)
