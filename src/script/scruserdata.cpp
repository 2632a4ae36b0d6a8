/*
 * Makes userdata in one block with the host's bytes, and lets it go again.
 */
#include "script/scruserdata.h"

#include "script/scrstate.h"
#include "script/scrtable.h"

ScrUserData *ScrUserData::Create(ScrSharedState *shared_state, int32_t size)
{
	return ScrNew<ScrUserData>(size, shared_state, size);
}

void ScrUserData::Release()
{
	// The hook is given the bytes, so it comes before ScrDelete.
	this->_shared_state->CallReleaseHook(this->release_hook, this->Bytes(), this->size);
	ScrDelete(this, this->size);
}

void ScrUserData::MarkReferences(ScrMarkChain &chain)
{
	if (this->delegate != nullptr) this->delegate->Mark(chain);
}
