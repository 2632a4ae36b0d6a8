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
	_value_stack.resize(stack_size);
	GrowCallStack();
	if (friend_vm != nullptr) {
		_root_table = friend_vm->_root_table;
		_error_handler = friend_vm->_error_handler;
		_debug_hook = friend_vm->_debug_hook;
	} else {
		_root_table = ScrTable::Create(_shared_state);
	}
	scr_base_register(this);
	return true;
}

ScrVM::~ScrVM() { Finalize(); }

void ScrVM::MarkReferences(ScrMarkChain &chain)
{
	for (const ScrObjectPtr *value : {&_last_error, &_error_handler, &_debug_hook, &_root_table, &_temp_value}) {
		ScrSharedState::MarkObject(*value, chain);
	}
	for (const ScrObjectPtr &value : _value_stack) ScrSharedState::MarkObject(value, chain);
	for (const ScrObjectPtr &value : _vararg_stack) ScrSharedState::MarkObject(value, chain);
	for (int32_t i = 0; i < _frame_count; i++) ScrSharedState::MarkObject(_frames[i]._closure, chain);
}

void ScrVM::Finalize()
{
	for (ScrObjectPtr *value : {&_root_table, &_last_error, &_error_handler, &_debug_hook, &_temp_value}) value->Null();
	_current_frame = _frames = nullptr;
	_frame_count = _frame_capacity = 0;
	const scrvector<CallInfo> frames = std::move(_frame_storage);
	_frame_storage.clear();
	for (size_t slot = _value_stack.size(); slot > 0; slot--) _value_stack[slot - 1].Null();
	const scrvector<ScrObjectPtr> varargs = std::move(_vararg_stack);
	_vararg_stack.clear();
}

void ScrVM::PushOnFullStack(tagScrObject value)
{
	const ScrObjectPtr held = value; // it may lie in a slot that is about to go
	GrowStack(_stack_top == 0 ? 4 : _stack_top);
	_value_stack[_stack_top++] = held;
}

void ScrVM::Remove(int32_t n)
{
	const int32_t slot = n >= 0 ? _frame_base + n - 1 : _stack_top + n;
	const ScrObjectPtr removed = std::move(_value_stack[slot]);
	std::move(_value_stack.begin() + slot + 1, _value_stack.begin() + _stack_top, _value_stack.begin() + slot);
	_stack_top--;
}

void ScrVM::ClearStack(int32_t last)
{
	for (last = std::min(last, StackSize() - 1); last >= _stack_top; last--) _value_stack[last].Null();
}

void ScrVM::PopVarArgs(const VarArgs &window)
{
	for (int32_t i = 0; i < window.count; i++) {
		const ScrObjectPtr last = std::move(_vararg_stack.back());
		_vararg_stack.pop_back();
	}
}

bool ScrVM::GrowCallStack()
{
	if (_frame_capacity >= _frame_limit) {
		Raise_Error(SCR_ERROR_CALL_FRAMES);
		return false;
	}
	_frame_capacity = Clamp(_frame_capacity * 2, 4, _frame_limit);
	_frame_storage.resize(_frame_capacity);
	_frames = _frame_storage.data();
	_current_frame = _frame_count == 0 ? nullptr : &_frames[_frame_count - 1];
	return true;
}

void ScrVM::DropFrame()
{
	if (_current_frame->_generator != nullptr) _current_frame->_generator->Kill();
	PopVarArgs(_current_frame->_varargs);
	_exception_traps.resize(_exception_traps.size() - _current_frame->_trap_count);
	PopFrame();
}

void ScrVM::UnwindFrames()
{
	bool was_root = false;
	while (!was_root && _current_frame != nullptr && _current_frame->_instruction != nullptr) {
		was_root = _current_frame->_is_root;
		_frame_base -= _current_frame->_prev_base_offset;
		_stack_top = _frame_base + _current_frame->_prev_top_offset;
		DropFrame();
	}
}
