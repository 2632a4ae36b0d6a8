// Classes with operators of their own; tables.nut has those of tables.

class Point {
	constructor(x, y) { this.x = x; this.y = y; }
	function _add(other) { return ::Point(x + other.x, y + other.y); }
	function _sub(other) { return ::Point(x - other.x, y - other.y); }
	function _mul(by) { return ::Point(x * by, y * by); }
	function _div(by) { return ::Point(x / by, y / by); }
	function _modulo(by) { return ::Point(x % by, y % by); }
	function _unm() { return ::Point(-x, -y); }
	function _cmp(other) { return x * x + y * y - other.x * other.x - other.y * other.y; }
	function _tostring() { return "(" + x + "," + y + ")"; }
	function _typeof() { return "point"; }
	function _call(self, factor) { return x * factor; }
	function _get(key) {
		if (key == "sum") return x + y;
		throw "no " + key;
	}
	function _set(key, value) {
		if (key != "both") throw "no " + key;
		x = y = value;
	}
	function _cloned(original) { print("cloned " + original); }
	function _nexti(previous) { return previous == null ? "x" : previous == "x" ? "y" : null; }
	x = 0;
	y = 0;
}
local a = Point(1, 2), b = Point(5, 7);
print(a + b + " " + (b - a) + " " + a * 3 + " " + b / 2 + " " + b % 4 + " " + -a);
print((a < b) + " " + (a > b) + " " + (a <= a) + " " + (a == Point(1, 2)));
print(typeof a + " " + type(a) + " " + a.tostring());
print(a(10));
print(a.sum);
a.both = 4;
print(clone a);
try { print(a.other); } catch (error) print(error);
foreach (key, value in b) print(key + "=" + value);
local points = [b, a, Point(0, 1)];
points.sort();
print(points[0] + " " + points[2]);

class Base {
	function _inherited(attributes) { ::heirs <- "attributes " + typeof attributes; }
	function _newmember(key, value, attributes) { ::members += key + " "; this[key] <- value; }
}
members <- "";
class Heir extends Base </ a = 1 /> { colour = 1; function Paint() {} }
print(heirs + " " + members);
