local point, list, i = { x = 1, y = 2 }, {}, 0
while i < 100 do
	list[#list + 1] = i
	i = i + 1
end
i = 0
while i < COUNT do
	point.x = point.y + i
	point.y = list[i % 100 + 1]
	list[i % 100 + 1] = point.x - i
	i = i + 1
end
print(point.x)
