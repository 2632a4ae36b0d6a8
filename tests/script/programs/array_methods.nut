// What arrays can be asked for.

function show(list) {
	local text = "[";
	foreach (value in list) text += value + ",";
	print(text + "]");
}
local list = [3, 1, 2,];
list.append(5); list.push(4);
show(list);
print(list.pop() + " " + list.top() + " " + list.len());
list.insert(0, 9); list.insert(5, 8);
show(list);
print(list.remove(1.9));
list.extend(list);
show(list);
list.resize(3); list.reverse(); list.resize(5, "x");
show(list);
show(list.slice(1)); show(list.slice(-2)); show(list.slice(1, -1)); show(list.slice(-7, 1).slice(2));
show(array(2.9, 7)); show(array(0));

foreach (wrong in [
	function() { [].pop(); }, function() { [].top(); }, function() { [].insert(1, 1); }, function() { [].remove(0); },
	function() { [].resize(-1); }, function() { [1].slice(0, 2); }, function() { [1].slice(1, 0); },
	function() { array(-1); }, function() { array("1"); }, function() { [1][1] = 2; }, function() { [1].x = 2; },
	function() { array(5000000); }, function() { print([1][1]); }]) {
	try { wrong(); } catch (error) print(error);
}

list = [3, 1.5, -2, 10, 2];
list.sort();
show(list);
list.sort(function(a, b) { return b - a; });
show(list);
list = ["pear", "fig", "apple", "Fig"];
list.sort();
show(list);
list.sort(function(a, b) { return a.len() > b.len(); });
print(list[0].len() + " " + list[3]);

// Sorted, equal and many.
local many = [], state = 1;
for (local i = 0; i < 2000; i++) { state = (state * 75 + 74) % 65537; many.append(state % 500); }
many.sort();
many.sort();
many.sort(function(a, b) { return a < b ? -1 : a > b ? 1 : 0; });
local in_order = true;
for (local i = 1; i < many.len(); i++) if (many[i - 1] > many[i]) in_order = false;
print(in_order);
try { many.sort(function(a, b) { return 1; }); } catch (error) print(error);
try { many.sort(function(a, b) { throw {}; }); } catch (error) print(error);
try { many.sort(function(a, b) { throw "my own"; }); } catch (error) print(error);
try { many.sort(function(a, b):(many) { many.clear(); return 0; }); } catch (error) print(error);
try { [1, "a"].sort(); } catch (error) print(error);

local inner = [1], weak = [inner.weakref()];
print(typeof weak[0] + " " + typeof weak.top() + " " + typeof weak.slice(0)[0]);
inner = null;
print(weak[0]);

// A compare function that shortens the array, in each of the comparisons.
local is_stopped = true;
for (local last = 1; last < 150; last++) {
	local shrinking = [], count = [0];
	for (local i = 0; i < 40; i++) shrinking.append(i * 7 % 40);
	try {
		shrinking.sort(function(a, b):(shrinking, count, last) {
			if (++count[0] == last) shrinking.resize(12);
			return a - b;
		});
		is_stopped = false;
	} catch (error) if (error != "the array shrank while it was sorted") print(error);
}
print(is_stopped);
