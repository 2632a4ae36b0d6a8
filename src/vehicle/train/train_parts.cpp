/** The parts of a train. */
#include "vehicle/train/train.h"

Train *Train::GetNextUnit() const
{
	const auto pass_articulated = [](Train *t) {
		while (t != nullptr && t->IsArticulatedPart()) t = t->Next();
		return t;
	};
	Train *t = pass_articulated(this->Next());
	return t != nullptr && t->IsRearDualheaded() ? pass_articulated(t->Next()) : t;
}
