/**
 * Objects that scripts hold: the last one who lets go deletes them.
 */
#pragma once

#include <cstdint>

class SimpleCountedObject {
public:
	SimpleCountedObject() = default;
	SimpleCountedObject(const SimpleCountedObject &) = delete;
	SimpleCountedObject &operator=(const SimpleCountedObject &) = delete;
	virtual ~SimpleCountedObject() = default;

	virtual int32_t AddRef() { return ++this->ref_count; }
	/** Returns how many still hold it; at 0 it is gone. */
	virtual int32_t Release()
	{
		const int32_t left = --this->ref_count;
		if (left == 0) {
			this->FinalRelease();
			delete this;
		}
		return left;
	}
	/** It is about to be deleted, and still whole. */
	virtual void FinalRelease() {}

private:
	int32_t ref_count = 0;
};
