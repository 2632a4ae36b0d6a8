/**
 * The words that the script engine and its host share: type codes, the value record, the forms of callbacks.
 *
 * A value is a type code and one word as wide as a pointer. Whoever writes a number writes the whole word, because
 * truth, equality and hashing look at all of it: the accessors and makers below do.
 */
#pragma once

#include <bit>
#include <cstdint>
#include <span>

class ScrArray;
class ScrClass;
class ScrClosure;
class ScrCollectable;
class ScrDelegable;
class ScrFunctionProto;
class ScrGenerator;
class ScrInstance;
class ScrNativeClosure;
class ScrObjectPtr;
class ScrRefCounted;
class ScrSharedState;
class ScrString;
class ScrTable;
class ScrUserData;
class ScrVM;
class ScrWeakRef;

constexpr uint32_t SCRT_RAW_MASK = 0x00FFFFFF;        ///< selects the bit that tells the type
constexpr uint32_t SCRT_FLAG_REFCOUNTED = 0x08000000; ///< the word points to an ScrRefCounted
constexpr uint32_t SCRT_FLAG_NUMERIC = 0x04000000;    ///< integer or float
constexpr uint32_t SCRT_FLAG_DELEGABLE = 0x02000000;  ///< the word points to an ScrDelegable
constexpr uint32_t SCRT_FLAG_CANBEFALSE = 0x01000000; ///< some values of the type are false in a condition

/** A raw type bit with its flags. Precompiled scripts hold these codes. */
enum tagScrObjectType : uint32_t {
	SCRT_NULL = 0x01000001,
	SCRT_INTEGER = 0x05000002,
	SCRT_FLOAT = 0x05000004,
	SCRT_BOOL = 0x01000008,
	SCRT_STRING = 0x08000010,
	SCRT_TABLE = 0x0A000020,
	SCRT_ARRAY = 0x08000040,
	SCRT_USERDATA = 0x0A000080,
	SCRT_CLOSURE = 0x08000100,
	SCRT_NATIVECLOSURE = 0x08000200,
	SCRT_GENERATOR = 0x08000400,
	SCRT_USERPOINTER = 0x00000800,
	SCRT_THREAD = 0x08001000,
	SCRT_FUNCPROTO = 0x08002000,
	SCRT_CLASS = 0x08004000,
	SCRT_INSTANCE = 0x0A008000,
	SCRT_WEAKREF = 0x08010000,
};

/** A float as an integer: cut towards zero, clamped to 32 bits, 0 for not-a-number. The same on every machine. */
constexpr int32_t ScrTruncate(float number)
{
	if (number >= 2147483648.0f) return INT32_MAX;
	if (number < -2147483648.0f) return INT32_MIN;
	return number != number ? 0 : static_cast<int32_t>(number);
}

/** A value that owns nothing; what keeps its object alive lies elsewhere (ScrObjectPtr owns). */
struct tagScrObject {
	tagScrObjectType type = SCRT_NULL;
	uintptr_t word = 0;

	static constexpr tagScrObject Of(int32_t n) { return {SCRT_INTEGER, static_cast<uint32_t>(n)}; }
	static constexpr tagScrObject Of(float n) { return {SCRT_FLOAT, std::bit_cast<uint32_t>(n)}; }
	static constexpr tagScrObject Of(bool b) { return {SCRT_BOOL, b}; }
	static tagScrObject OfPointer(void *p) { return {SCRT_USERPOINTER, reinterpret_cast<uintptr_t>(p)}; }

	constexpr bool IsNull() const { return this->type == SCRT_NULL; }
	constexpr bool IsNumeric() const { return (this->type & SCRT_FLAG_NUMERIC) != 0; }
	constexpr bool IsRefCounted() const { return (this->type & SCRT_FLAG_REFCOUNTED) != 0; }
	constexpr bool IsDelegable() const { return (this->type & SCRT_FLAG_DELEGABLE) != 0; }

	/** The same type and the same word: what makes two values one key. */
	constexpr bool IsSame(const tagScrObject &other) const
	{
		return this->word == other.word && this->type == other.type;
	}

	/* The payload; the caller knows the type. */
	constexpr int32_t Integer() const { return static_cast<int32_t>(static_cast<uint32_t>(this->word)); }
	constexpr float Float() const { return std::bit_cast<float>(static_cast<uint32_t>(this->word)); }
	constexpr bool Bool() const { return this->word != 0; }
	void *UserPointer() const { return reinterpret_cast<void *>(this->word); }
	ScrRefCounted *RefCounted() const { return this->Object<ScrRefCounted>(); }
	ScrCollectable *Collectable() const { return this->Object<ScrCollectable>(); }
	ScrDelegable *Delegable() const { return this->Object<ScrDelegable>(); }
	ScrString *String() const { return this->Object<ScrString>(); }
	ScrTable *Table() const { return this->Object<ScrTable>(); }
	ScrArray *Array() const { return this->Object<ScrArray>(); }
	ScrUserData *UserData() const { return this->Object<ScrUserData>(); }
	ScrClosure *Closure() const { return this->Object<ScrClosure>(); }
	ScrNativeClosure *NativeClosure() const { return this->Object<ScrNativeClosure>(); }
	ScrGenerator *Generator() const { return this->Object<ScrGenerator>(); }
	ScrVM *Thread() const { return this->Object<ScrVM>(); }
	ScrFunctionProto *FunctionProto() const { return this->Object<ScrFunctionProto>(); }
	ScrClass *Class() const { return this->Object<ScrClass>(); }
	ScrInstance *Instance() const { return this->Object<ScrInstance>(); }
	ScrWeakRef *WeakRef() const { return this->Object<ScrWeakRef>(); }

	/* A number as the type that is wanted. */
	constexpr int32_t ToInteger() const
	{
		return this->type == SCRT_FLOAT ? ScrTruncate(this->Float()) : this->Integer();
	}
	constexpr float ToFloat() const
	{
		return this->type == SCRT_FLOAT ? this->Float() : static_cast<float>(this->Integer());
	}

private:
	/** All kinds derive singly from ScrRefCounted, so one address serves every class on the way. */
	template <class T>
	T *Object() const
	{
		return reinterpret_cast<T *>(this->word);
	}
};

/**
 * A function of the host that scripts call. It returns 1 when the value on top of the stack is its result, 0 for null,
 * a negative number to fail with the last error, or what scr_suspendvm returned.
 */
using ScrNativeFunction = int32_t (*)(ScrVM *v);

/**
 * A built-in function that needs no frame: it reads its arguments where they lie, `this` first, and neither calls
 * anything nor touches the stack. False after an error.
 */
using ScrBuiltIn = bool (*)(ScrVM *v, std::span<const ScrObjectPtr> arguments, ScrObjectPtr &result);

/** Called with the host's pointer when an object goes. It may throw, but must leave the machines' stacks alone. */
using ScrReleaseHook = int32_t (*)(void *pointer, int32_t size);

/** Takes what a script prints, in the manner of printf. */
using ScrPrintFunction = void (*)(ScrVM *v, const char *format, ...);

/** Hears of a compile error. */
using ScrCompilerErrorHandler = void (*)(
	ScrVM *v, const char *message, const char *source_name, int32_t line, int32_t column);

/** Tells the compiler of an error in a source text; it does not return. */
using ScrErrorCallback = void (*)(void *target, const char *message);

/** Returns the next character of a source text, 0 at its end. */
using ScrLexerFeed = int32_t (*)(void *pointer);

/* Return how many bytes they read or wrote. */
using ScrReadFunction = int32_t (*)(void *pointer, void *buffer, int32_t size);
using ScrWriteFunction = int32_t (*)(void *pointer, const void *data, int32_t size);

/** A row in a table of native functions; a row without a name ends the table. */
struct tagScrRegFunction {
	const char *name;
	ScrNativeFunction function;
	int32_t parameter_check; ///< n: exactly n arguments with `this`, -n: at least n, 0: any number
	const char *type_mask;   ///< what CompileTypemask reads, or null for no check
};
