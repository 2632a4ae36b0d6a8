// Branches and loops.

function size(n)
{
	if (n < 0) return "negative"
	else if (n == 0) return "zero"
	else if (n < 10) {
		return "small"
	}
	return "large"
}
print(size(-1) + " " + size(0) + " " + size(9) + " " + size(10))

local line = ""
local i = 0
while (i < 5) {
	i++
	if (i == 2) continue
	if (i == 4) break
	line += i
}
do { line += "d" + i--; } while (i > 2)
do i++ while (i < 9)
print(line + " " + i)

// The step runs after `continue` as well, and sees what the body has assigned.
line = ""
for (local a = 0, b = 10; a < b; a++, b--) {
	if (a % 2) continue
	line += a + ":" + b + " "
}
for (;;) { line += "once"; break }
print(line)

local list = [5, 6, 7], copy = 0
line = ""
for (local k = 0, next = list[0]; k < 3; next = k < 2 ? list[k + 1] : null, copy = next, k++) line += next + "," + copy + " "
print(line)

// A case falls through to the next one; a variable as a case keeps its value.
function weekday(day)
{
	local sunday = 7, result = ""
	switch (day) {
		case 1:
			result += "first "
		case 2:
			result += "early "
			break
		case "x": { result += "text "; break }
		case sunday:
			result += "rest " + sunday + " "
			break
		default:
			result += "other "
	}
	switch (day) {}
	return result
}
print(weekday(1) + weekday(2) + weekday("x") + weekday(7) + weekday(5))

// `continue` inside a switch goes to the loop around it, `break` only leaves the switch.
line = ""
foreach (n in [1, 2, 3, 4]) {
	switch (n) {
		case 2: continue
		case 3: break
		default: line += "-"
	}
	line += n
}
print(line)

line = ""
for (local row = 0; row < 3; row++) {
	for (local column = 0; column < 3; column++) {
		if (column > row) break
		line += column
	}
	line += "|"
}
print(line)

{
	local line = "inner"
	print(line)
}
print(line.len())
