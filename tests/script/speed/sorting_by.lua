local i, seed, first = 0, 1, 0
while i < COUNT do
	local list, n = {}, 0
	while n < 200 do
		seed = (seed * 25173 + 13849) % 65536
		list[#list + 1] = seed
		n = n + 1
	end
	table.sort(list, function(a, b) return a > b end)
	first = first + list[1]
	i = i + 1
end
print(first)
