// Tables, their delegates and metamethods.

local train = { name = "T1", speed = 80, ["max load"] = 20, [7] = "seven", function describe() { return name + "@" + speed } }
print(train.describe() + " " + train["max load"] + " " + train[7] + " " + train.len())
train.speed = 100
train.owner <- "me"
train.speed += 5
train.speed++
print(train.speed + " " + ("owner" in train) + " " + delete train.owner + " " + ("owner" in train))
try { train.nothing = 1 } catch (error) { print(error) }
try { print(train.nothing) } catch (error) { print(error) }
try { delete train.nothing } catch (error) { print(error) }

// The order of keys follows from hashes and stays the same.
local keys = ""
foreach (key, value in { a = 1, b = 2, c = 3, d = 4, e = 5, f = 6, g = 7 }) keys += key + value
print(keys)
local numbers = {}
for (local i = 20; i > 0; i -= 3) numbers[i] <- i * i
delete numbers[11]
keys = ""
foreach (key, value in numbers) keys += key + "=" + value + " "
print(keys)

// What a table lacks is looked up in its delegate.
local vehicle = { wheels = 4, function roll() { return "rolls on " + wheels } }
local lorry = delegate vehicle : { load = 5 }
print(lorry.roll() + " " + lorry.load + " " + (lorry.parent == vehicle) + " " + lorry.rawin("wheels"))
lorry.wheels <- 6
print(lorry.roll() + " " + vehicle.wheels)

local log = ""
local watched = delegate {
	function _get(key) { log += "get " + key + ";"; return key == "secret" ? 42 : null }
	function _set(key, value) { log += "set " + key + ";" }
	function _newslot(key, value) { log += "new " + key + ";"; this.rawset(key, value) }
	function _delslot(key) { log += "del " + key + ";"; return this.rawdelete(key) }
	function _call(self, a, b) { return a * b }
	function _tostring() { return "watched" }
	function _typeof() { return "observer" }
	function _add(other) { return "plus " + other }
	function _unm() { return "minus" }
	function _cmp(other) { return 1 }
	function _cloned(from) { log += "cloned;" }
} : { log = "" }
watched.secret
watched.missing = 1
watched.fresh <- 2
delete watched.fresh
local twin = clone watched
print(watched.secret + " " + watched(6, 7) + " " + watched + " " + typeof watched + " " + (watched + 1) + " " + -watched + " " + (watched > twin))
print(watched.log + "|" + twin.log)

local original = { list = [1], n = 1 }
local copied = clone original
copied.n = 2
copied.list.push(2)
print(original.n + " " + original.list.len())
original.clear()
print(original.len() + " " + copied.len())
