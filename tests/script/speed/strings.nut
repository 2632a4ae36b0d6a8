local i = 0, length = 0;
while (i < COUNT) {
	local text = "", n = 0;
	while (n < 20) {
		text = text + n + ",";
		n++;
	}
	length += text.len();
	i++;
}
print(length);
