/**
 * Arrays.
 */
#pragma once

#include "script/scrmem.h"
#include "script/scrobject.h"

class ScrArray final : public ScrCollectable {
public:
	static constexpr tagScrObjectType TYPE = SCRT_ARRAY;

	static ScrArray *Create(ScrSharedState *shared_state, int32_t size = 0);
	ScrArray(ScrSharedState *shared_state, int32_t size) : ScrCollectable(shared_state), values(size) {}
	void Release() override { ScrDelete(this); }
	void MarkReferences(ScrMarkChain &chain) override;
	void Finalize() override { this->Truncate(0); }

	int32_t Size() const { return static_cast<int32_t>(this->values.size()); }

	/* False, without a change, when the array would grow beyond a limit. */
	bool Append(const tagScrObject &value);
	bool Resize(int32_t size, const tagScrObject &fill = {});
	bool Extend(const ScrArray &other);
	bool Insert(int32_t position, const tagScrObject &value);

	void Truncate(int32_t size);
	void Remove(int32_t position);

	/** Gives memory back when most of it stands empty. */
	void ShrinkIfNeeded();

	/** Whether an array of that size stays within the limits. */
	static bool CanHold(ScrSharedState *shared_state, int32_t size);

	scrvector<ScrObjectPtr> values;
};
