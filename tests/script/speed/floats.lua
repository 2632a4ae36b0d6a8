local i, x, y = 0, 1.5, 0.25
while i < COUNT do
	x = x * 0.5 + y
	y = x - y * 0.25
	i = i + 1
end
print(x > y)
