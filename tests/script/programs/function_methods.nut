function area(width, height = 2, unit = "m2") { return width * height + unit; }
print(area(3) + " " + area(3, 4) + " " + area(3, 4, "ha"));

function sum(first, ...) {
	local total = first;
	for (local i = 0; i < vargc; i++) total += vargv[i];
	return total;
}
print(sum(1) + " " + sum(1, 2, 3, 4));
try { area(); } catch (error) print(error);
try { area(1, 2, 3, 4); } catch (error) print(error);

function factorial(n) { return n < 2 ? 1 : n * factorial(n - 1); }
print(factorial(10));
function countdown(n, steps) {
	if (n == 0) return steps;
	return countdown(n - 1, steps + 1);
}
print(countdown(20000, 0));
function deeper(n) { return deeper(n + 1) + 1; }
try { deeper(0); } catch (error) print(error);

// A function keeps copies of what it names; objects are shared.
function counter() {
	local state = { n = 0 }, start = 100;
	local next = function():(state, start) { return start + state.n++; };
	start = 200;
	return next;
}
local one = counter(), two = counter();
one(); one();
print(one() + " " + two());
local compose = function(f, g) { return function(x):(f, g) { return f(g(x)); } };
print(compose(function(x) { return x + 1; }, function(x) { return x * 2; })(5));

// `this` comes from the call.
local speaker = { name = "box", speak = function(mark) { return name + mark; } };
print(speaker.speak("!"));
print(speaker.speak.call({ name = "tin" }, "?"));
print(speaker.speak.acall([{ name = "jar" }, "."]));
local bound = speaker.speak.bindenv({ name = "gone" });
local owner = { name = "lid" };
bound = speaker.speak.bindenv(owner);
print(bound("...") + " " + bound.call({ name = "other" }, "..."));
try { speaker.speak.call(); } catch (error) print(error);

local infos = area.getinfos();
print(infos.name + " " + infos.native + " " + infos.varargs + " " + infos.parameters.len());
foreach (name in (function(a, b, ...) {}).getinfos().parameters) print(name);
infos = print.getinfos();
print(infos.name + " " + infos.native + " " + infos.paramscheck + " " + infos.typecheck);
