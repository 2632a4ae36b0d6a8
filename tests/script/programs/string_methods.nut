// What texts and numbers can be asked for.
print(typeof "".toupper());

local text = "hello";
print(text.len() + " " + text[0] + " " + text[-1].tochar() + " " + text.toupper() + " " + "ÄbC".tolower());
print(text.slice(1, 3) + " " + text.slice(-3) + " " + text.slice(2, -1) + " " + text.slice() + " " + text.slice(-9, 2));
try { text.slice(3, 1); } catch (error) print(error);
try { text.slice(0, 9); } catch (error) print(error);
print("banana".find("an") + " " + "banana".find("an", 2) + " " + typeof "banana".find("x") + " " + typeof "banana".find("", 6));
foreach (number in ["12abc", " -7", "2.5", "1e3", "1.5e3", ".5", "99999999999"]) {
	print(number.tointeger() + " " + number.tofloat());
}
try { "abc".tointeger(); } catch (error) print(error);
print((-2.7).tointeger() + " " + true.tointeger() + " " + (3).tofloat() + " " + (321).tochar() + " " + (65.9).tochar());
print(1.0 + " " + 100000.0 + " " + 1234567.0 + " " + 1.0e20 + " " + 0.00001 + " " + 1.0 / 3);
print("a" + 1 == "a1");
print(("a\x00" + "z").len());
local built = "";
for (local i = 0; i < 100; i++) built += i;
print(built.len());
try { for (;;) built += built; } catch (error) print(error);
print((1).tostring() + (2.5).tostring() + true.tostring() + "x".tostring());

// A text that repeats itself is searched in one go, too.
local long = "ab";
for (local i = 0; i < 19; i++) long += long;
print(typeof long.find(long.slice(2) + "c") + " " + long.find(long.slice(2)));
