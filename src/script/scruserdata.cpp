#include "script/scruserdata.h"

#include "script/scrstate.h"
#include "script/scrtable.h"

ScrUserData *ScrUserData::Create(ScrSharedState *shared_state, int32_t size)
{
	return ScrNew<ScrUserData>(size, shared_state, size);
}

void ScrUserData::Release()
{
	this->_shared_state->CallReleaseHook(this->_release_hook, this->Bytes(), this->_size);
	ScrDelete(this, this->_size);
}

void ScrUserData::MarkReferences(ScrMarkChain &chain)
{
	if (this->_delegate != nullptr) this->_delegate->Mark(chain);
}
