local i = 0, seed = 1, first = 0;
while (i < COUNT) {
	local list = [], n = 0;
	while (n < 200) {
		seed = (seed * 25173 + 13849) % 65536;
		list.append(seed);
		n++;
	}
	list.sort();
	first += list[0];
	i++;
}
print(first);
