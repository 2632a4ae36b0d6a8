local i, sum = 0, 0
while i < COUNT do
	if i % 3 == 0 then sum = sum + i
	else sum = sum - 1 end
	i = i + 1
end
print(sum)
