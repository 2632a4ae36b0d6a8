local i = 0, x = 1.5, y = 0.25;
while (i < COUNT) {
	x = x * 0.5 + y;
	y = x - y * 0.25;
	i++;
}
print(x > y);
