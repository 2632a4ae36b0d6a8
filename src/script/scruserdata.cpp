#include "script/scruserdata.h"

#include "script/scrstate.h"
#include "script/scrtable.h"

ScrUserData *ScrUserData::Create(ScrSharedState *shared_state, int32_t size)
{
	return ScrNew<ScrUserData>(size, shared_state, size);
}

void ScrUserData::Release()
{
	_shared_state->CallReleaseHook(_release_hook, Bytes(), _size);
	ScrDelete(this, _size);
}

void ScrUserData::MarkReferences(ScrMarkChain &chain)
{
	if (_delegate != nullptr) _delegate->Mark(chain);
}
