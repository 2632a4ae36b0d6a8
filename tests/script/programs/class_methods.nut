// What classes and instances can be asked for.

class Vehicle </ kind = "moving" /> {
	constructor(name, speed = 10) {
		this.name = name;
		this.speed = speed;
		::made++;
	}
	function Describe() { return name + " at " + speed; }
	function Faster(by) { speed += by; return this; }
	static function Count() { return ::made; }
	</ unit = "km/h" />
	speed = 0;
	name = null;
	static wheels = [4];
	cargo = [];
}
made <- 0;

class Train extends Vehicle {
	wagons = 1;
	constructor(name, wagons) {
		Vehicle.constructor(name, 80);
		this.wagons = wagons;
	}
	function Describe() { return "train " + Vehicle.Describe() + " with " + wagons; }
}

local car = Vehicle("car"), train = Train("express", 6);
print(car.Describe() + ", " + train.Faster(20).Describe());
print(Vehicle.Count());
print(train.getclass() == Train);
print(typeof car + " " + typeof Vehicle + " " + type(car));
car.cargo.append("coal");
print(train.cargo.len() + " " + Train.wheels[0]);
print(Vehicle.getattributes(null).kind + " " + Vehicle.getattributes("speed").unit);
print(Vehicle.setattributes("speed", 5).unit + " " + Vehicle.getattributes("speed"));
try { Vehicle.getattributes("colour"); } catch (error) print(error);

try { Vehicle(); } catch (error) print(error);

local raw = Train.instance();
print(raw.name + " " + raw.wagons + " " + raw.rawin("wagons") + " " + raw.rawin("colour"));
local copy = clone train;
copy.wagons = 1;
print(train.wagons + " " + copy.wagons);

// A class can grow until it is used.
class Open { a = 1; }
Open.b <- 2;
function Open::Sum() { return a + b; }
print(Open().Sum());
local members = 0;
foreach (name, member in Open) members++;
print(members);
class Outer { constructor() { inner = 3; } inner = 0; function Maker() { return function() { return inner; }.bindenv(this); } }
try { Outer().Maker()(); } catch (error) print(error);

// A field reads as what its weak reference leads to, a static member as the weak reference.
class Watcher { static watched = print.weakref(); field = print.weakref(); }
print(typeof Watcher.watched + " " + typeof Watcher().watched + " " + typeof Watcher().field);
