function fib(n)
	if n < 2 then return n end
	return fib(n - 1) + fib(n - 2)
end

local i, sum = 0, 0
while i < COUNT do
	sum = sum + fib(10)
	i = i + 1
end
print(sum)
