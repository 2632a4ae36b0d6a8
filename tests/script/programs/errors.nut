// Errors are thrown, caught and passed on.

function risky(n)
{
	if (n == 0) throw "zero"
	if (n == 1) throw { code = 7 }
	return [][n]
}

for (local i = 0; i < 3; i++) {
	try {
		risky(i)
		print("never")
	} catch (error) {
		print(typeof error == "table" ? error.code : error)
	}
}

// Leaving a `try` in any way closes it.
function leave()
{
	local log = ""
	for (local i = 0; i < 5; i++) {
		try {
			if (i == 0) continue
			if (i == 3) break
			try {
				if (i == 2) throw "two"
				log += i
			} catch (inner) {
				log += inner
				throw inner + " again"
			}
		} catch (outer) {
			log += "[" + outer + "]"
		}
	}
	try { try { return log + " returned" } catch (a) {} } catch (b) {}
}
print(leave())
try { throw "outside" } catch (error) print(error)

function deep(n) { if (n == 0) throw "bottom"; deep(n - 1); return 0 }
try { deep(50) } catch (error) print(error)

// Errors leave functions that the engine calls.
try { [3, 1, 2].sort(function(a, b) { throw "compare" }) } catch (error) { print(error) }
local odd = delegate { function _add(other) { throw "add" } } : {}
try { odd + 1 } catch (error) { print("no sum") }
class Broken { constructor() { throw "constructor" } }
try { Broken() } catch (error) { print(error) }

foreach (wrong in [
	function() { return 1 / 0 },
	function() { return 1 % 0 },
	function() { return {} < 1 },
	function() { return -"a" },
	function() { return ~1.5 },
	function() { return 1 & "a" },
	function() { return null.x },
	function() { return nowhere },
	function() { nowhere = 1 },
	function() { return clone 1 },
	function() { foreach (x in 5) {} },
	function() { return class extends 5 {} },
	function() { assert(false) },
	function() { return vargv[0] },
]) {
	try { wrong(); print("nothing wrong") } catch (error) { print(error) }
}

// Nobody can go too deep.
function endless(n) { return 1 + endless(n + 1) }
try { endless(0) } catch (error) { print(error) }
print("still here")
