// What functions can be asked for.

local speaker = { name = "box", speak = function(mark) { return name + mark; } };
print(speaker.speak("!"));
print(speaker.speak.call({ name = "tin" }, "?"));
print(speaker.speak.acall([{ name = "jar" }, "."]));
local bound = speaker.speak.bindenv({ name = "gone" });
local owner = { name = "lid" };
bound = speaker.speak.bindenv(owner);
print(bound("...") + " " + bound.call({ name = "other" }, "..."));
try { speaker.speak.call(); } catch (error) print(error);

function area(width, height = 2, unit = "m2") { return width * height + unit; }
local infos = area.getinfos();
print(infos.name + " " + infos.native + " " + infos.varargs + " " + infos.parameters.len());
foreach (name in (function(a, b, ...) {}).getinfos().parameters) print(name);
infos = print.getinfos();
print(infos.name + " " + infos.native + " " + infos.paramscheck + " " + infos.typecheck);

// An environment must suit functions of the engine as `this` does.
print({}.len.bindenv(owner).call({}));
foreach (call in [["".slice, "abc", 1], [[].append, [], 1]]) {
	try { print(call[0].bindenv(owner).acall(call.slice(1))); } catch (error) print(error);
}
try { print({}.len.bindenv({}).call({})); } catch (error) print(error);
