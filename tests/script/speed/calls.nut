function fib(n)
{
	if (n < 2) return n;
	return fib(n - 1) + fib(n - 2);
}

local i = 0, sum = 0;
while (i < COUNT) {
	sum += fib(10);
	i++;
}
print(sum);
