local town = { name = "Ash", [1] = "one", [2.5] = "half", houses = { small = 3 } };
town.mayor <- "Ada";
town["people"] <- 250;
print(town.name + " " + town[1] + " " + town[2.5] + " " + town.houses.small + " " + town.mayor + " " + town.people);
print(town.len());
try { town.missing = 1; } catch (error) print(error);
try { print(town.missing); } catch (error) print(error);
print(delete town.mayor);
print("mayor" in town);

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

local copy = clone town;
copy.name = "Elm";
copy.houses.small = 4;
print(town.name + " " + town.houses.small);

// Delegates answer for what a table lacks.
local defaults = { colour = "grey", function describe() { return name + " is " + colour; } };
local painted = delegate defaults : { name = "gate", colour = "red" };
local plain = delegate defaults : { name = "wall" };
print(painted.describe() + ", " + plain.describe());
plain.colour = "white";
print(defaults.colour + " " + plain.rawin("colour"));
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
