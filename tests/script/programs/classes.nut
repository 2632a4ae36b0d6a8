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

// Attributes describe a class and its members.
class Station </ about = "stops" />{
	</ unit = "tiles", most = 7 />
	length = 5
	</ about = "a method" />
	function open() {}
	plain = 1
}
print(Station.getattributes(null).about + " " + Station.getattributes("length").most + " " + Station.getattributes("open").about + " " + (Station.getattributes("plain") == null))

local nameless = class { function tell() { return "nameless" } }
print(nameless().tell() + " " + nameless.instance().tell())
