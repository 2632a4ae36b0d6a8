/**
 * Classes and their instances.
 *
 * A class maps member names to places in two lists: default values of fields, which every instance copies, and methods,
 * which all share. It is open for changes until its first instance is made, and a derived class starts as a copy.
 */
#pragma once

#include "script/scrmem.h"
#include "script/scrobject.h"

struct ScrClassMember {
	ScrObjectPtr value;
	ScrObjectPtr attributes;
};

/** Where a member lies, as the members table stores it. */
class ScrMemberIndex {
public:
	static constexpr int32_t METHOD = 0x01000000;
	static constexpr int32_t FIELD = 0x02000000;
	static constexpr int32_t POSITION = 0x00FFFFFF;

	explicit constexpr ScrMemberIndex(const tagScrObject &stored) : stored(stored.Integer()) {}
	constexpr bool IsField() const { return (this->stored & FIELD) != 0; }
	constexpr int32_t Position() const { return this->stored & POSITION; }

private:
	int32_t stored;
};

class ScrClass final : public ScrCollectable {
public:
	static constexpr tagScrObjectType TYPE = SCRT_CLASS;

	static ScrClass *Create(ScrSharedState *shared_state, ScrClass *base = nullptr);
	ScrClass(ScrSharedState *shared_state, ScrClass *base);
	~ScrClass() override { this->Finalize(); }
	void Release() override;
	void MarkReferences(ScrMarkChain &chain) override;
	void Finalize() override;

	/**
	 * Adds or changes a member; a function with a metamethod's name becomes that metamethod.
	 * False when the class is locked, or full.
	 */
	bool NewSlot(ScrSharedState *shared_state, const ScrObjectPtr &key, const ScrObjectPtr &value, bool is_static);

	/** Reads a member: a field as what a weak reference leads to, a method or static member as it is. */
	bool Get(const tagScrObject &key, ScrObjectPtr &value) const;
	int32_t Next(const tagScrObject &position, ScrObjectPtr &key, ScrObjectPtr &value) const;
	bool SetAttributes(const tagScrObject &key, const tagScrObject &value);
	bool GetAttributes(const tagScrObject &key, ScrObjectPtr &value) const;

	/** Locks the class with all its bases. No constructor is called. */
	ScrInstance *CreateInstance();

	/** A member's record, or null when the class has no member of that name. */
	const ScrClassMember *FindMember(const tagScrObject &key) const;

	ScrTable *members = nullptr; ///< name to ScrMemberIndex; one reference
	ScrClass *base = nullptr;    ///< one reference
	scrvector<ScrClassMember> default_values;
	scrvector<ScrClassMember> methods;
	scrvector<ScrObjectPtr> metamethods; ///< by ScrMetaMethod
	ScrObjectPtr attributes;
	void *type_tag = nullptr;
	ScrReleaseHook release_hook = nullptr;
	bool locked = false;
	int32_t user_data_size = 0; ///< bytes for the host in every instance
};

/** The values and the host's bytes lie behind the object, in the same block. */
class alignas(8) ScrInstance final : public ScrDelegable {
public:
	static constexpr tagScrObjectType TYPE = SCRT_INSTANCE;

	/** With the default values of its class. */
	static ScrInstance *Create(ScrSharedState *shared_state, ScrClass *instance_class);
	ScrInstance *Clone();
	~ScrInstance() override;
	void Release() override;
	void MarkReferences(ScrMarkChain &chain) override;
	void Finalize() override;

	bool InstanceOf(const ScrClass *wanted) const;

	/** Instances find their metamethods in their class. */
	bool GetMetaMethod(ScrVM *v, ScrMetaMethod metamethod, ScrObjectPtr &result) override;

	/** Reads a member: the instance's own value of a field, or the class's method. */
	bool Get(const tagScrObject &key, ScrObjectPtr &value) const;
	/** Changes a field; false for a method and for what is no member. */
	bool Set(const tagScrObject &key, const tagScrObject &value);

	ScrObjectPtr *Values() { return reinterpret_cast<ScrObjectPtr *>(this + 1); }
	const ScrObjectPtr *Values() const { return reinterpret_cast<const ScrObjectPtr *>(this + 1); }

	ScrClass *instance_class;     ///< one reference; null once finalized
	void *user_pointer = nullptr; ///< the host's bytes in this block, or what the host has set
	ScrReleaseHook release_hook = nullptr;
	const int32_t value_count;
	const int32_t block_size; ///< bytes behind the object

private:
	template <class T, class... Args>
	friend T *ScrNew(size_t extra, Args &&...args);

	ScrInstance(ScrSharedState *shared_state, ScrClass *instance_class, int32_t block_size);
};
