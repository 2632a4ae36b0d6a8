local i = 0, sum = 0;
while (i < COUNT) {
	if (i % 3 == 0) sum += i;
	else sum -= 1;
	i++;
}
print(sum);
