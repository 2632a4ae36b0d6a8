local point = { x = 1, y = 2 }, list = [], i = 0;
while (i < 100) {
	list.append(i);
	i++;
}
i = 0;
while (i < COUNT) {
	point.x = point.y + i;
	point.y = list[i % 100];
	list[i % 100] = point.x - i;
	i++;
}
print(point.x);
