// Numbers, texts, operators and what counts as true.

function show(...)
{
	local line = ""
	for (local i = 0; i < vargc; i++) line += (i == 0 ? "" : " ") + vargv[i]
	print(line)
}

show(10, -10, 0x10, 010, 'A', 2147483647, 1.5, 1.5e3, 0.1, true, null == false)
show(7 / 2, -7 / 2, 7 % 3, -7 % 3, 7 / 2.0, 7.5 % 2, 1 - 2 - 3, 2 + 3 * 4)

// Integers have 32 bits and wrap.
local big = 2147483647
show(big + 1, big * 2, -2147483648 / -1, -2147483648 % -1, 65536 * 65536)
show(6 & 3, 6 | 3, 6 ^ 3, ~6, 1 << 4, 1 << 33, -16 >> 2, -16 >>> 28)

show(1 == 1.0, 1 != 2, "a" == "a", "a" < "b", "Z" < "a", "ab" > "a", 2 <= 2, 3 >= 4)
show(1 < 2 == true, 1 | 2 & 3 ^ 8)

local truths = []
foreach (value in [0, 0.0, -0.0, "", [], {}, null, false, 1]) truths.push(value ? "yes" : "no")
show(truths[0], truths[1], truths[2], truths[3], truths[4], truths[5], truths[6], truths[7], truths[8])

// The operators && and || give the side that decides, and don't look at the rest.
calls <- 0
function count(value) { ::calls++; return value }
show(0 || "right", 5 && "right", (null && count(1)) == null, 3 || count(1), count(0) || count(7), calls)

show(typeof 1, typeof 1.0, typeof "", typeof null, typeof true, typeof [], typeof {}, typeof show, typeof class {})
show("a" + 1 + 2, 1 + 2 + "a", "x" + 1.5 + true)

// Assignments are values; steps before and after.
local a, b, c
a = b = c = 4
show(a, b, c, a++, a, ++a, a--, --a, -a, !a)
a += 10; b -= 1; c *= 3
show(a, b, c, a /= 7, b %= 2, (a = 1, b = 2, a + b))

const SPEED = 80
const NAME = "Express"
const COLD = -2.5
enum Gauge { NARROW, BROAD = 5, NORMAL, NAMED = "metre" }
show(SPEED, NAME, COLD, Gauge.NARROW, Gauge.BROAD, Gauge.NORMAL, Gauge.NAMED, -SPEED + 1)

show("tab\tquote\"" + '\\' + @"\raw ""text""", "\x41\x42")
