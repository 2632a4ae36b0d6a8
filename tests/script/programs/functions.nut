// Parameters, captured values, recursion and calls.

function greet(name, greeting = "Hello", mark = "!") { return greeting + " " + name + mark }
print(greet("Ann") + greet("Bob", "Bye") + greet("Cy", "Hey", "?"))

// A default value is evaluated once, where the function is defined.
local unit = "km"
function distance(n, suffix = unit) { return n + suffix }
unit = "miles"
print(distance(5))

function sum(first, ...)
{
	local total = first
	for (local i = 0; i < vargc; i++) total += vargv[i]
	return total + "/" + vargc
}
print(sum(1) + " " + sum(1, 2, 3))

// Captured values are copied when the function is created.
local base = 10
local add = function(n) : (base) { return base + n }
base = 20
print(add(5) + " " + (function(n) : (add) { return add(n) * 2 })(1))

// A function inside takes them on; other names are looked up when the function is created.
village <- "Ham"
local outside = function() : (base, village) { return function() : (base, village) { return base + village } }
village = "Ton"
print(outside()())

// Only a copy changes.
print((function() : (base) { base += 1; base++; return base })())

function makeCounter()
{
	local state = { n = 0 }
	return function() : (state) { return ++state.n }
}
local one = makeCounter(), other = makeCounter()
one(); one()
print(one() + " " + other())

function factorial(n) { return n < 2 ? 1 : n * factorial(n - 1) }
print(factorial(10))

// Calls in tail position need no stack.
function down(n, sum) { if (n == 0) return sum; return down(n - 1, sum + 1) }
print(down(20000, 0))

// Who calls decides what `this` is.
town <- { name = "Upham", function tell() { return "in " + name } }
local tell = town.tell
name <- "the world"
print(town.tell() + ", " + tell() + ", " + town["tell"]() + ", " + tell.call({ name = "a table" }) + ", " + tell.bindenv(town)())
print(sum.acall([this, 4, 5]))

function town::rename(to) { this.name = to; return this }
print(town.rename("Downham").rename("Newham").tell())

local infos = greet.getinfos()
print(infos.name + " " + infos.parameters.len() + " " + infos.native + " " + print.getinfos().native)

try { greet() } catch (error) { print(error) }
try { greet(1, 2, 3, 4) } catch (error) { print(error) }
try { "text"() } catch (error) { print(error) }

function early()
{
	return
	print("never")
}
print(early() == null)

local half = 0.5, one = 1
local step = function():(half, one) { return half++ + " " + half + ", " + one-- + " " + one }
print(step() + ", " + step())
