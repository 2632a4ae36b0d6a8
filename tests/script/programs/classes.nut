// Classes, their members and what they inherit.

class Vehicle {
	constructor(name, speed = 50)
	{
		this.name = name
		this.speed = speed
		made.count++
	}
	function describe() { return kind() + " " + name + " at " + speed }
	function kind() { return "vehicle" }
	static made = { count = 0 }
	static WHEELS = 4
	name = null
	speed = 0
}

class Train extends Vehicle {
	constructor(name, wagons)
	{
		Vehicle.constructor.call(this, name, 120)
		this.wagons = wagons
	}
	function kind() { return "train" }
	function describe() { return Vehicle.describe.call(this) + " with " + wagons }
	wagons = 0
}

local car = Vehicle("Mini"), train = Train("Flyer", 8)
print(car.describe())
print(train.describe())
print(Vehicle.made.count + " " + Train.made.count + " " + train.WHEELS + " " + Vehicle.WHEELS)
print((train instanceof Vehicle) + " " + (car instanceof Train) + " " + (train.getclass() == Train) + " " + (Train.parent == Vehicle))
car.speed = 60
print(car.speed + " " + train.speed + " " + ("speed" in car) + " " + ("colour" in car))

// Once it has an instance, a class doesn't change any more.
try { Vehicle.colour <- 1 } catch (error) { print(error) }
try { car.colour <- 1 } catch (error) { print(error) }
try { car.colour = 1 } catch (error) { print(error) }
try { print(1 instanceof Vehicle) } catch (error) { print(error) }

class Vector {
	x = 0
	y = 0
	constructor(x, y) { this.x = x; this.y = y }
	function _add(other) { return Vector(x + other.x, y + other.y) }
	function _sub(other) { return Vector(x - other.x, y - other.y) }
	function _mul(n) { return Vector(x * n, y * n) }
	function _unm() { return Vector(-x, -y) }
	function _cmp(other) { return x - other.x }
	function _tostring() { return "(" + x + "," + y + ")" }
	function _get(key) { if (key == "sum") return x + y; throw "unknown" }
	function _set(key, value) { if (key == "both") x = y = value }
	function _call(self, n) { return n + x }
	function _typeof() { return "vector" }
	function _nexti(last) { return last == null ? "x" : last == "x" ? "y" : null }
	function _cloned(from) { x = from.x + 100 }
}
local v = Vector(1, 2) + Vector(3, 4) * 2 - Vector(1, 1)
print(v + " " + -v + " " + v.sum + " " + (v > Vector(0, 0)) + " " + v(1) + " " + typeof v + " " + type(v))
v.both = 3
local members = ""
foreach (key, value in v) members += key + value
print(members + " " + clone v + " " + v)

// Attributes describe a class and its members.
class Station </ about = "stops" />{
	</ unit = "tiles", most = 7 />
	length = 5
	</ about = "a method" />
	function open() {}
	plain = 1
}
print(Station.getattributes(null).about + " " + Station.getattributes("length").most + " " + Station.getattributes("open").about + " " + (Station.getattributes("plain") == null))

// A class can hear of its members and of the classes derived from it.
heard <- ""
class Base {
	function _newmember(key, value, attributes) { ::heard += key + ";"; this[key] <- value }
	function _inherited(attributes) { ::heard += "inherited;" }
}
class Derived extends Base { a = 1 }
print(heard + " " + Derived().a)

local nameless = class { function tell() { return "nameless" } }
print(nameless().tell() + " " + nameless.instance().tell())
