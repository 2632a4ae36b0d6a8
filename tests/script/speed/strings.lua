local i, length = 0, 0
while i < COUNT do
	local text, n = "", 0
	while n < 20 do
		text = text .. n .. ","
		n = n + 1
	end
	length = length + #text
	i = i + 1
end
print(length)
