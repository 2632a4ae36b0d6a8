/**
 * Functions as values: a compiled function with what it captured, and a function of the host.
 *
 * The environment is null or a weak reference; its target is then `this` in every call.
 */
#pragma once

#include "script/scrfuncproto.h"
#include "script/scrmem.h"

class ScrClosure final : public ScrCollectable {
public:
	static constexpr tagScrObjectType TYPE = SCRT_CLOSURE;

	static ScrClosure *Create(ScrSharedState *shared_state, ScrFunctionProto *function);
	ScrClosure(ScrSharedState *shared_state, ScrFunctionProto *function)
		: ScrCollectable(shared_state), function(function)
	{
	}
	void Release() override { ScrDelete(this); }
	void MarkReferences(ScrMarkChain &chain) override;
	void Finalize() override;

	ScrFunctionProto *Proto() const { return this->function.FunctionProto(); }

	bool Save(ScrVM *v, void *pointer, ScrWriteFunction write) const;
	static bool Load(ScrVM *v, void *pointer, ScrReadFunction read, ScrObjectPtr &result);

	ScrObjectPtr environment;
	ScrObjectPtr function;
	scrvector<ScrObjectPtr> outer_values;
	scrvector<ScrObjectPtr> default_params; ///< values of the last parameters
};

class ScrNativeClosure final : public ScrCollectable {
public:
	static constexpr tagScrObjectType TYPE = SCRT_NATIVECLOSURE;

	static ScrNativeClosure *Create(ScrSharedState *shared_state, ScrNativeFunction function);
	ScrNativeClosure(ScrSharedState *shared_state, ScrNativeFunction function)
		: ScrCollectable(shared_state), function(function)
	{
	}
	void Release() override { ScrDelete(this); }
	void MarkReferences(ScrMarkChain &chain) override;
	void Finalize() override;

	int32_t parameter_check = 0; ///< n: exactly n arguments with `this`, -n: at least n, 0: any number
	scrvector<int32_t> type_masks;
	scrvector<ScrObjectPtr> outer_values; ///< pushed after the arguments of each call
	ScrObjectPtr environment;
	const ScrNativeFunction function;
	ScrBuiltIn built_in = nullptr; ///< the same without a frame; null for most
	ScrObjectPtr name;             ///< for call stacks; may be null
};

/** Reads a type mask such as "c x|y|t" and appends one mask of raw type bits per argument; -1 takes any type. */
bool CompileTypemask(scrvector<int32_t> &result, const char *text);
