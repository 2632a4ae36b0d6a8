// What tables can be asked for.

local town = { name = "Ash", [1] = "one", [2.5] = "half", houses = { small = 3 } };
town.mayor <- "Ada";
town["people"] <- 250;
print(town.name + " " + town[1] + " " + town[2.5] + " " + town.houses.small + " " + town.mayor + " " + town.people);
print(town.len());
// The order follows from the keys alone.
local order = "";
foreach (key, value in town) order += key + " ";
print(order);
local numbers = {};
for (local i = 0; i < 40; i += 3) numbers[i] <- i * i;
for (local i = 0; i < 40; i += 9) delete numbers[i];
order = "";
foreach (key, value in numbers) order += key + ":" + value + " ";
print(order);

local defaults = {}, plain = delegate defaults : {};
try { delegate plain : defaults; } catch (error) print(error);

print(town.rawget("name") + " " + town.rawin("name") + " " + town.rawdelete("name") + " " + town.rawdelete("name"));
try { town.rawget("name"); } catch (error) print(error);
try { town.rawset(null, 1); } catch (error) print(error);
town.rawset("name", "Oak");
print(town.name);
town.clear();
print(town.len());

answer <- 42;
print(::answer + " " + answer + " " + this.answer);
function reads() { return ::answer; }
print(reads.call({ answer = 1 }));
