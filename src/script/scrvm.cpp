/*
 * Looks after the storage that script calls run on: value stack, extra arguments, call frames and
 * traps. Stack and frames grow by doubling, which may move them. After an error, unwinding drops
 * frames from the innermost outwards and restores each caller's base and top from offsets kept in
 * the frame.
 */
#include "script/scrvm.h"

#include <algorithm>

#include "base/math_func.h"
#include "script/scrbaselib.h"
#include "script/scrgenerator.h"
#include "script/scrtable.h"

ScrVM *ScrVM::Create(ScrSharedState *shared_state) { return ScrNew<ScrVM>(0, shared_state); }

ScrVM::ScrVM(ScrSharedState *shared_state) : ScrCollectable(shared_state) {}

bool ScrVM::Init(ScrVM *friend_vm, int32_t stack_size)
{
	this->_value_stack.resize(stack_size);
	this->GrowCallStack();
	if (friend_vm != nullptr) {
		this->_root_table = friend_vm->_root_table;
		this->_error_handler = friend_vm->_error_handler;
		this->_debug_hook = friend_vm->_debug_hook;
	} else {
		this->_root_table = ScrTable::Create(this->_shared_state);
	}
	scr_base_register(this);
	return true;
}

ScrVM::~ScrVM() { this->Finalize(); }

void ScrVM::MarkReferences(ScrMarkChain &chain)
{
	for (const ScrObjectPtr *value :
		{&this->_last_error, &this->_error_handler, &this->_debug_hook, &this->_root_table, &this->_temp_value}) {
		ScrSharedState::MarkObject(*value, chain);
	}
	// Includes slots above the top, which may still hold old values.
	for (const ScrObjectPtr &value : this->_value_stack) ScrSharedState::MarkObject(value, chain);
	for (const ScrObjectPtr &value : this->_vararg_stack) ScrSharedState::MarkObject(value, chain);
	for (int32_t i = 0; i < this->_frame_count; i++) ScrSharedState::MarkObject(this->_frames[i]._closure, chain);
}

void ScrVM::Finalize()
{
	for (ScrObjectPtr *value :
		{&this->_root_table, &this->_last_error, &this->_error_handler, &this->_debug_hook, &this->_temp_value})
		value->Null();
	this->_current_frame = this->_frames = nullptr;
	this->_frame_count = this->_frame_capacity = 0;
	// The locals release closures and extra arguments only on return, when the members are already
	// empty.
	const scrvector<CallInfo> frames = std::move(this->_frame_storage);
	this->_frame_storage.clear();
	for (size_t slot = this->_value_stack.size(); slot > 0; slot--) this->_value_stack[slot - 1].Null();
	const scrvector<ScrObjectPtr> varargs = std::move(this->_vararg_stack);
	this->_vararg_stack.clear();
}

void ScrVM::PushOnFullStack(tagScrObject value)
{
	const ScrObjectPtr held = value; // it may lie in a slot that is about to go
	// The stack is full here, so this doubles it: 8 slots become 16, and none become 4.
	this->GrowStack(this->_stack_top == 0 ? 4 : this->_stack_top);
	this->_value_stack[this->_stack_top++] = held;
}

void ScrVM::Remove(int32_t n)
{
	// Counts from 1 at the frame base, or back from the top: with base 10 and top 15, 1 is slot 10
	// and -1 is slot 14.
	const int32_t slot = n >= 0 ? this->_frame_base + n - 1 : this->_stack_top + n;
	const ScrObjectPtr removed = std::move(this->_value_stack[slot]);
	std::move(this->_value_stack.begin() + slot + 1, this->_value_stack.begin() + this->_stack_top,
		this->_value_stack.begin() + slot);
	this->_stack_top--;
}

void ScrVM::ClearStack(int32_t last)
{
	for (last = std::min(last, this->StackSize() - 1); last >= this->_stack_top; last--)
		this->_value_stack[last].Null();
}

void ScrVM::PopVarArgs(const VarArgs &window)
{
	for (int32_t i = 0; i < window.count; i++) {
		// The window must be the last one on the stack. Each value is released only after its slot
		// is gone.
		const ScrObjectPtr last = std::move(this->_vararg_stack.back());
		this->_vararg_stack.pop_back();
	}
}

bool ScrVM::GrowCallStack()
{
	if (this->_frame_capacity >= this->_frame_limit) {
		this->Raise_Error(SCR_ERROR_CALL_FRAMES);
		return false;
	}
	// Gives 4, 8, 16 and so on up to the limit. Resizing may move the frames, so both pointers are
	// set anew.
	this->_frame_capacity = Clamp(this->_frame_capacity * 2, 4, this->_frame_limit);
	this->_frame_storage.resize(this->_frame_capacity);
	this->_frames = this->_frame_storage.data();
	this->_current_frame = this->_frame_count == 0 ? nullptr : &this->_frames[this->_frame_count - 1];
	return true;
}

void ScrVM::DropFrame()
{
	if (this->_current_frame->_generator != nullptr) this->_current_frame->_generator->Kill();
	this->PopVarArgs(this->_current_frame->_varargs);
	this->_exception_traps.resize(this->_exception_traps.size() - this->_current_frame->_trap_count);
	// Comes last, because the steps above still read the current frame.
	this->PopFrame();
}

void ScrVM::UnwindFrames()
{
	bool was_root = false;
	while (!was_root && this->_current_frame != nullptr && this->_current_frame->_instruction != nullptr) {
		was_root = this->_current_frame->_is_root;
		// Base first, as the top counts from the caller's base: with offsets 5 and 8, base 15 goes
		// back to 10 and the top to 18.
		this->_frame_base -= this->_current_frame->_prev_base_offset;
		this->_stack_top = this->_frame_base + this->_current_frame->_prev_top_offset;
		this->DropFrame();
	}
}
