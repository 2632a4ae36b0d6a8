// Objects go with the last reference to them.

local seen = {}

{
	local thing = { name = "thing" }
	seen.thing <- thing.weakref()
	print(seen.thing.name)
}
print(seen.thing == null)

// However a loop's body is left, what it has declared goes.
for (local i = 0; i < 3; i++) {
	local thing = [i]
	seen[i] <- thing.weakref()
	try {
		local inner = thing
		if (i == 0) continue
		switch (i) {
			case 1:
				local other = inner
				continue
			case 2: break
		}
		print(seen[i] == thing)
		break
	} catch (error) {}
}
print((seen[0] == null) + " " + (seen[1] == null) + " " + (seen[2] == null))

function pass(value) { return value }
pass(seen.late <- pass([1]).weakref())
print(seen.late == null)

// A function that captures a table keeps it, and goes itself.
{
	local captured = {}
	seen.teller <- pass(function() : (captured) { return captured })
	seen.captured <- captured.weakref()
}
print(seen.captured != null)
delete seen.teller
print(seen.captured == null)
