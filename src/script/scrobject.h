/**
 * Values that own what they point to, and the base classes of everything on the heap.
 *
 * An object lives as long as values refer to it; cycles are broken by the collector, which runs when the host asks.
 * Nothing is ordered, hashed or shown by its address: each object has a running number for that, so that a script does
 * the same on every machine.
 *
 * The members of ScrVM with its frames and traps, and of ScrSharedState with its two tables, begin with an underscore,
 * and so does `_shared_state` everywhere; all others don't.
 */
#pragma once

#include <utility>

#include "script/scrtypes.h"

enum ScrMetaMethod : int32_t;

/** Base of everything that values can point to. */
class ScrRefCounted {
public:
	explicit ScrRefCounted(uint32_t number) : number(number) {}
	ScrRefCounted(const ScrRefCounted &) = delete;
	ScrRefCounted &operator=(const ScrRefCounted &) = delete;
	virtual inline ~ScrRefCounted();

	/** Destroys the object and gives its block back. Called through RemoveReference. */
	virtual void Release() = 0;

	/** The object's weak reference, created when it is first asked for. */
	ScrWeakRef *GetWeakRef(tagScrObjectType type);

	void AddReference() { this->ref_count++; }
	void RemoveReference()
	{
		if (--this->ref_count == 0) this->ReleaseUnreferenced();
	}

	/** Releases what long chains of objects have left waiting. */
	static void ReleaseWaiting();

	uint32_t ref_count = 0; ///< bit 31 marks a collectable object while a collection runs
	const uint32_t number;  ///< stands for the address in hashes, comparisons and texts
	union {
		ScrWeakRef *weak_ref = nullptr;
		ScrRefCounted *next_waiting; ///< once nothing refers to the object
	};

private:
	void ReleaseUnreferenced();
};

/** A value that owns one reference to its object. */
class ScrObjectPtr : public tagScrObject {
public:
	constexpr ScrObjectPtr() = default;
	constexpr ScrObjectPtr(int32_t n) : tagScrObject(Of(n)) {}
	constexpr ScrObjectPtr(float n) : tagScrObject(Of(n)) {}
	constexpr ScrObjectPtr(bool b) : tagScrObject(Of(b)) {}
	ScrObjectPtr(const tagScrObject &other) : tagScrObject(other) { this->AddReference(); }
	ScrObjectPtr(const ScrObjectPtr &other) : tagScrObject(other) { this->AddReference(); }
	ScrObjectPtr(ScrObjectPtr &&other) noexcept : tagScrObject(std::exchange<tagScrObject>(other, {})) {}

	/** Any kind of object; for a host's pointer use tagScrObject::OfPointer. */
	template <class T>
	ScrObjectPtr(T *object) : tagScrObject{T::TYPE, reinterpret_cast<uintptr_t>(object)}
	{
		object->AddReference();
	}

	constexpr ~ScrObjectPtr()
	{
		if (this->IsRefCounted()) this->RefCounted()->RemoveReference();
	}

	/* The new value is in place before the old one goes, for its release may look here. */
	ScrObjectPtr &operator=(const tagScrObject &other)
	{
		tagScrObject old = *this;
		this->type = other.type;
		this->word = other.word;
		this->AddReference();
		if (old.IsRefCounted()) old.RefCounted()->RemoveReference();
		return *this;
	}
	ScrObjectPtr &operator=(const ScrObjectPtr &other) { return *this = static_cast<const tagScrObject &>(other); }
	ScrObjectPtr &operator=(ScrObjectPtr &&other) noexcept
	{
		tagScrObject taken = std::exchange<tagScrObject>(other, {});
		tagScrObject old = *this;
		this->type = taken.type;
		this->word = taken.word;
		if (old.IsRefCounted()) old.RefCounted()->RemoveReference();
		return *this;
	}

	void Null() { *this = tagScrObject(); }

private:
	void AddReference()
	{
		if (this->IsRefCounted()) this->RefCounted()->AddReference();
	}
};

/** The value for an object that may be missing. */
template <class T>
ScrObjectPtr ScrObjectOrNull(T *object)
{
	return object != nullptr ? ScrObjectPtr(object) : ScrObjectPtr();
}

inline const ScrObjectPtr _null_;
inline const ScrObjectPtr _true_(true);
inline const ScrObjectPtr _false_(false);
inline const ScrObjectPtr _one_(int32_t{1});
inline const ScrObjectPtr _minusone_(int32_t{-1});

/** Where a collection puts what it has reached. */
struct ScrMarkChain {
	ScrCollectable *waiting = nullptr; ///< reached, but not yet what they refer to
	ScrCollectable *done = nullptr;
};

/** Base of the objects that can be part of a cycle. They are all linked into their shared state's chain. */
class ScrCollectable : public ScrRefCounted {
public:
	static constexpr uint32_t MARK_FLAG = 0x80000000;

	explicit ScrCollectable(ScrSharedState *shared_state);
	~ScrCollectable() override;

	/** Marks the object and queues it, unless a collection has reached it before. */
	void Mark(ScrMarkChain &chain);
	void UnMark() { this->ref_count &= ~MARK_FLAG; }
	bool IsMarked() const { return (this->ref_count & MARK_FLAG) != 0; }

	/** Marks everything that this object refers to. */
	virtual void MarkReferences(ScrMarkChain &chain) = 0;

	/** Drops the references that may close a cycle. */
	virtual void Finalize() = 0;

	static void AddToChain(ScrCollectable *&head, ScrCollectable *object);
	static void RemoveFromChain(ScrCollectable *&head, ScrCollectable *object);

	ScrCollectable *next = nullptr;
	ScrCollectable *previous = nullptr;
	ScrSharedState *const _shared_state;
};

/** Base of the objects that look up what they lack in a delegate table. */
class ScrDelegable : public ScrCollectable {
public:
	using ScrCollectable::ScrCollectable;

	/** Sets or clears the delegate; refuses one whose own delegates lead back to this object. */
	bool SetDelegate(ScrTable *delegate);

	virtual bool GetMetaMethod(ScrVM *v, ScrMetaMethod metamethod, ScrObjectPtr &result);

	ScrTable *delegate = nullptr; ///< one reference, except that an instance borrows its class's members
};

/** Knows an object without keeping it alive; null once the object is gone. */
class ScrWeakRef final : public ScrRefCounted {
public:
	static constexpr tagScrObjectType TYPE = SCRT_WEAKREF;

	ScrWeakRef(ScrRefCounted *target, tagScrObjectType type);
	void Release() override;

	tagScrObject target;
};

inline ScrRefCounted::~ScrRefCounted()
{
	if (this->weak_ref != nullptr) this->weak_ref->target = {};
}

/** What a stored value reads as: the target in place of a weak reference. */
inline const tagScrObject &ScrRealValue(const tagScrObject &value)
{
	return value.type == SCRT_WEAKREF ? value.WeakRef()->target : value;
}

/** The name of a type, chosen by its raw bit; null when no type has it. */
const char *IdType2Name(uint32_t type);
const char *GetTypeName(const tagScrObject &value);

/** An iteration position as an index: 0 for the null that starts an iteration. */
constexpr int32_t TranslateIndex(const tagScrObject &position)
{
	return position.type == SCRT_INTEGER ? position.Integer() : 0;
}

/** What stands for a value's address: the number of an object, the word of anything else. */
inline uintptr_t ScrOrderOf(const tagScrObject &value)
{
	return value.IsRefCounted() ? value.RefCounted()->number : value.word;
}
