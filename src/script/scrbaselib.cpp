#include "script/scrbaselib.h"

#include "script/scrclosure.h"
#include "script/scrstate.h"
#include "script/scrtable.h"

const tagScrRegFunction ScrSharedState::_table_default_delegate_funcz[] = {{}};
const tagScrRegFunction ScrSharedState::_array_default_delegate_funcz[] = {{}};
const tagScrRegFunction ScrSharedState::_string_default_delegate_funcz[] = {{}};
const tagScrRegFunction ScrSharedState::_number_default_delegate_funcz[] = {{}};
const tagScrRegFunction ScrSharedState::_generator_default_delegate_funcz[] = {{}};
const tagScrRegFunction ScrSharedState::_closure_default_delegate_funcz[] = {{}};
const tagScrRegFunction ScrSharedState::_thread_default_delegate_funcz[] = {{}};
const tagScrRegFunction ScrSharedState::_class_default_delegate_funcz[] = {{}};
const tagScrRegFunction ScrSharedState::_instance_default_delegate_funcz[] = {{}};
const tagScrRegFunction ScrSharedState::_weakref_default_delegate_funcz[] = {{}};

ScrObjectPtr CreateDefaultDelegate(ScrSharedState *shared_state, const tagScrRegFunction *functions)
{
	ScrObjectPtr delegate = ScrTable::Create(shared_state);
	for (; functions->name != nullptr; functions++) {
		ScrNativeClosure *closure = ScrNativeClosure::Create(shared_state, functions->function);
		const ScrObjectPtr held = closure;
		closure->_parameter_check = functions->parameter_check;
		closure->_name = ScrString::Create(shared_state, functions->name);
		if (functions->type_mask != nullptr && !CompileTypemask(closure->_type_masks, functions->type_mask)) {
			return {};
		}
		delegate.Table()->NewSlot(closure->_name, held);
	}
	return delegate;
}
