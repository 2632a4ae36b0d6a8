/**
 * Userdata: bytes of the host that scripts can hold.
 */
#pragma once

#include "script/scrmem.h"
#include "script/scrobject.h"

/** The host's bytes lie behind the object, in the same block. */
class alignas(8) ScrUserData final : public ScrDelegable {
public:
	static constexpr tagScrObjectType TYPE = SCRT_USERDATA;

	static ScrUserData *Create(ScrSharedState *shared_state, int32_t size);
	ScrUserData(ScrSharedState *shared_state, int32_t size) : ScrDelegable(shared_state), size(size) {}
	~ScrUserData() override { this->SetDelegate(nullptr); }
	void Release() override;
	void MarkReferences(ScrMarkChain &chain) override;
	void Finalize() override { this->SetDelegate(nullptr); }

	void *Bytes() { return this + 1; }

	const int32_t size;
	ScrReleaseHook release_hook = nullptr;
	void *type_tag = nullptr;
};
