// Functions that give their values one at a time.

function range(from, to)
{
	for (local i = from; i < to; i++) yield i
	return "end"
}

local numbers = range(1, 4)
print(numbers.getstatus() + " " + resume numbers + resume numbers + resume numbers + " " + resume numbers + " " + numbers.getstatus())
try { resume numbers } catch (error) { print(error) }

local line = ""
foreach (i, n in range(5, 9)) line += i + ":" + n + " "
print(line)

// A generator keeps its variables, its arguments and its open `try`.
function careful(...)
{
	local seen = 0
	try {
		for (local i = 0; i < vargc; i++) {
			seen++
			yield 12 / vargv[i]
		}
	} catch (error) {
		yield error + " after " + seen
	}
	yield "last"
}
local steps = careful(3, 4, 0, 6)
line = ""
for (local step; (step = resume steps) != null;) line += step + ", "
print(line)

function walk(tree)
{
	if (tree == null) return
	foreach (n in walk(tree.left)) if (n != null) yield n
	yield tree.value
	foreach (n in walk(tree.right)) if (n != null) yield n
}
function node(value, left = null, right = null) { return { value = value, left = left, right = right } }
line = ""
foreach (n in walk(node(4, node(2, node(1), node(3)), node(5)))) if (n != null) line += n
print(line)

function circle() { yield 1; foreach (n in ::itself) print(n) }
::itself <- circle()
resume ::itself
try { resume ::itself } catch (error) { print(error) }
function again() { yield 1; resume ::itself }
::itself <- again()
resume ::itself
try { resume ::itself } catch (error) { print(error) }

function failing() { yield 1; throw "broken" }
local f = failing()
resume f
try { resume f } catch (error) { print(error + " " + f.getstatus()) }
try { resume 5 } catch (error) { print(error) }
