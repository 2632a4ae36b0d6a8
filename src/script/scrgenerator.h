/**
 * Generators: calls that yield.
 *
 * Between two runs the frame of the call lies in the generator, with its registers, extra arguments and traps; while it
 * runs it lies on the virtual machine. It is never in both places.
 */
#pragma once

#include "script/scrvm.h"

enum GeneratorState : int32_t {
	GENERATOR_RUNNING = 0,
	GENERATOR_SUSPENDED = 1,
	GENERATOR_DEAD = 2,
};

class ScrGenerator final : public ScrCollectable {
public:
	static constexpr tagScrObjectType TYPE = SCRT_GENERATOR;

	static ScrGenerator *Create(ScrSharedState *shared_state, ScrClosure *closure);
	ScrGenerator(ScrSharedState *shared_state, ScrClosure *closure);
	void Release() override { ScrDelete(this); }
	void MarkReferences(ScrMarkChain &chain) override;
	void Finalize() override;

	/** Moves the running frame off the virtual machine. */
	bool Yield(ScrVM *v);
	/** Moves it back above the machine's top; `target` is the register that receives the next value. */
	bool Resume(ScrVM *v, int32_t target);
	/** Its function has returned, or an error has ended it. */
	void Kill();

	ScrObjectPtr closure;
	scrvector<ScrObjectPtr> stack;
	scrvector<ScrObjectPtr> vararg_stack; ///< in reverse order
	ScrVM::CallInfo frame;
	scrvector<ScrExceptionTrap> traps; ///< the innermost first
	GeneratorState state = GENERATOR_RUNNING;
};
