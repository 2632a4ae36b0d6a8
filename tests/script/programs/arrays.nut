// Arrays and texts with their methods.

function join(list, between = " ")
{
	local text = ""
	foreach (i, value in list) text += (i ? between : "") + value
	return text
}

local list = [3, 1 2, "x",]
print(join(list) + " " + list.len())
list.push(9); list.append(8); list.insert(0, "first")
print(join(list) + " | " + list.pop() + " " + list.top() + " " + list.remove(1))
list[0] = "changed"
print(join(list) + " | " + join(list.slice(1, 3)) + " | " + join(list.slice(-2)))
list.reverse()
list.resize(7, 0)
list.extend([1, 2])
print(join(list))
print(join(array(3, "a")) + " " + (array(2)[1] == null))

local numbers = [5, 3, 9.5, -1, 7, 3, 0]
numbers.sort()
print(join(numbers))
numbers.sort(function(a, b) { return b - a })
print(join(numbers))
local names = ["pear", "Apple", "fig", "apple"]
names.sort()
print(join(names))
local rows = []
for (local i = 0; i < 200; i++) rows.push((i * 37) % 200)
rows.sort(function(a, b) { return a < b ? -1 : a > b ? 1 : 0 })
local inOrder = true
foreach (i, value in rows) if (i != value) inOrder = false
print(inOrder)

try { [][0] } catch (error) { print(error) }
try { [1].a } catch (error) { print(error) }
try { [1][1] = 2 } catch (error) { print(error) }
try { [].pop() } catch (error) { print(error) }
try { [1, {}, "a"].sort() } catch (error) { print("no order") }

local text = "Northern Line"
print(text.len() + " " + text.slice(0, 5) + " " + text.slice(-4) + " " + text.find("Line") + " " + (text.find("line") == null) + " " + text.toupper() + text.tolower())
print(text[0] + " " + text[-1] + " " + text[0].tochar() + " " + "12abc".tointeger() + " " + "2.5".tofloat() + " " + (65).tochar() + " " + (3.9).tointeger())
local letters = ""
foreach (i, letter in "abc") letters += i + letter.tochar()
print(letters)
