/**
 * Putting trains in a depot together anew.
 *
 * Whether trains fit together can only be told from real chains, so every change is made at once, and taken back with
 * the arrangement unless it was kept. Invariant: both heads of a dual-headed engine stay in one train, the rear one
 * before the next engine or at the end.
 */
#pragma once

#include <vector>

#include "command/command_type.h"

struct Train;

class TrainArrangement {
public:
	/** The front parts of the trains that take part; `destination` may be missing or the same. */
	TrainArrangement(Train *source, Train *destination);
	~TrainArrangement();
	TrainArrangement(const TrainArrangement &) = delete;
	TrainArrangement &operator=(const TrainArrangement &) = delete;

	/** Puts a vehicle of the source behind one of the destination; without that it begins a train of its own. */
	void Move(Train *part, Train *behind, bool with_rest);
	/** Whether both trains may be like this; `check_limit` for a company that may get one more. */
	CommandCost Check(bool check_limit) const;
	/** Makes the change stand. Then the new heads still have to take over, and Finish() completes them. */
	void Keep();
	void Finish() const;

	/* Who leads the two trains now; null for none. */
	Train *source;
	Train *destination;

private:
	Train *const old_source;
	Train *const old_destination;              ///< null when it is the source, too
	std::vector<std::vector<Train *>> backups; ///< the parts as they were
};

/** The first part of the vehicle that a part belongs to, as players see it. */
Train *GetFirstOfVehicle(Train *part);
