/*
 * Parks a call that yields and later puts it back on the virtual machine, possibly at another
 * stack position. Yield and Resume mirror each other, and `state` decides which one is allowed: a
 * new generator counts as running, so its first Yield comes before any Resume. Kill ends it for
 * good.
 */
#include "script/scrgenerator.h"

#include "script/scrclosure.h"

ScrGenerator *ScrGenerator::Create(ScrSharedState *shared_state, ScrClosure *closure)
{
	return ScrNew<ScrGenerator>(0, shared_state, closure);
}

ScrGenerator::ScrGenerator(ScrSharedState *shared_state, ScrClosure *closure)
	: ScrCollectable(shared_state), closure(closure)
{
}

void ScrGenerator::MarkReferences(ScrMarkChain &chain)
{
	for (const ScrObjectPtr &value : this->stack) ScrSharedState::MarkObject(value, chain);
	for (const ScrObjectPtr &value : this->vararg_stack) ScrSharedState::MarkObject(value, chain);
	ScrSharedState::MarkObject(this->closure, chain);
}

void ScrGenerator::Finalize()
{
	// The values die with this local at the end of the function. If releasing one leads back to
	// this generator, its stack is already empty.
	const scrvector<ScrObjectPtr> stack = std::move(this->stack);
	this->stack.clear();
	this->closure.Null();
}

void ScrGenerator::Kill()
{
	this->state = GENERATOR_DEAD;
	this->Finalize();
}

bool ScrGenerator::Yield(ScrVM *v)
{
	if (this->state != GENERATOR_RUNNING) {
		v->Raise_Error("internal vm error, yielding %s generator", this->state == GENERATOR_DEAD ? "a dead" : "dead");
		return false;
	}

	ScrVM::CallInfo &frame = *v->_current_frame;
	// Copied before the loop below counts the traps down to 0, so the saved frame keeps the number
	// that Resume needs.
	this->frame = frame;
	// The saved frame must not point to the generator that holds it; Resume restores the link.
	this->frame._generator = nullptr;
	this->stack.resize(v->_stack_top - v->_frame_base);
	for (size_t n = 0; n < this->stack.size(); n++) this->stack[n] = std::move(v->_value_stack[v->_frame_base + n]);
	this->_shared_state->_account.Charge(frame._varargs.count);
	// Stored last to first, so that Resume can take them from the back: a, b, c is kept as c, b, a
	// and comes out in the original order.
	for (int32_t n = frame._varargs.count; n > 0; n--) {
		this->vararg_stack.push_back(v->_vararg_stack[frame._varargs.base + n - 1]);
	}

	/* The frame may come back at another place: its traps count from its own base meanwhile. */
	for (; frame._trap_count > 0; frame._trap_count--) {
		ScrExceptionTrap &trap = this->traps.emplace_back(v->_exception_traps.back());
		// With the frame at 40, a trap at 43 is kept as 3; resumed at 100, it becomes 103.
		trap._trap_base -= v->_frame_base;
		trap._trap_top -= v->_frame_base;
		v->_exception_traps.pop_back();
	}
	this->state = GENERATOR_SUSPENDED;
	return true;
}

bool ScrGenerator::Resume(ScrVM *v, int32_t target)
{
	if (this->state != GENERATOR_SUSPENDED) {
		v->Raise_Error("resuming %s generator", this->state == GENERATOR_DEAD ? "dead" : "active");
		return false;
	}
	ScrVM::CallInfo *frame = v->PushFrame();
	// Nothing has been moved yet, so the generator stays suspended and intact.
	if (frame == nullptr) return false;

	const int32_t size = static_cast<int32_t>(this->stack.size());
	const int32_t base = v->_stack_top;
	if (!v->HasRoom(base, size)) v->GrowStack(2 * size);
	*frame = std::move(this->frame);
	frame->_generator = this;
	frame->_target = target;
	frame->_is_root = false;
	// Both offsets are relative to the caller's frame and must be taken before _frame_base and
	// _stack_top change below.
	frame->_prev_top_offset = v->_stack_top - v->_frame_base;
	frame->_prev_base_offset = base - v->_frame_base;

	for (int32_t n = 0; n < size; n++) v->_value_stack[base + n] = std::move(this->stack[n]);
	frame->_varargs = {static_cast<int32_t>(this->vararg_stack.size()), static_cast<int32_t>(v->_vararg_stack.size())};
	for (; !this->vararg_stack.empty(); this->vararg_stack.pop_back()) {
		v->_vararg_stack.push_back(std::move(this->vararg_stack.back()));
	}
	for (; !this->traps.empty(); this->traps.pop_back()) {
		ScrExceptionTrap &trap = v->_exception_traps.emplace_back(this->traps.back());
		trap._trap_base += base;
		trap._trap_top += base;
	}

	v->_frame_base = base;
	v->_stack_top = base + size;
	this->state = GENERATOR_RUNNING;
	// Comes last, when the frame is complete. The hook's own closure is left out, or the hook
	// would be called for itself.
	if (!v->_debug_hook.IsNull() && !v->_debug_hook.IsSame(frame->_closure)) v->CallDebugHook('c');
	return true;
}
