local i = 0, sum = 0;
while (i < COUNT) {
	local table = {}, n = 0;
	while (n < 20) {
		table[n * 7] <- n;
		n++;
	}
	foreach (key, value in table) sum += key + value;
	i++;
}
print(sum);
