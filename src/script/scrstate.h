/**
 * What one engine and all its virtual machines share: strings, default delegates, the host's references and hooks, and
 * the chain of all objects that the collector works on.
 *
 * One state is one engine, and is used by one thread. Every way into the engine books its memory with an
 * ScrAccountScope on `_account`, and ends with ThrowKept where it may have dropped an object.
 */
#pragma once

#include <exception>

#include "script/scrmem.h"
#include "script/scrobject.h"
#include "script/scrstring.h"

/** By their place in the list of names, which classes keep their metamethods in too. */
enum ScrMetaMethod : int32_t {
	SCR_MT_ADD,
	SCR_MT_SUB,
	SCR_MT_MUL,
	SCR_MT_DIV,
	SCR_MT_UNM,
	SCR_MT_MODULO,
	SCR_MT_SET,
	SCR_MT_GET,
	SCR_MT_TYPEOF,
	SCR_MT_NEXTI,
	SCR_MT_CMP,
	SCR_MT_CALL,
	SCR_MT_CLONED,
	SCR_MT_NEWSLOT,
	SCR_MT_DELSLOT,
	SCR_MT_TOSTRING,
	SCR_MT_NEWMEMBER,
	SCR_MT_INHERITED,
	SCR_MT_COUNT,
};

/** The objects that the host keeps alive, each with the number of times that the host asked for it. */
class RefTable {
public:
	struct RefNode {
		ScrObjectPtr value; ///< null while the node is free
		uint32_t count = 0;
		RefNode *next = nullptr; ///< in the bucket, or among the free nodes
	};

	RefTable() { this->AllocNodes(4); }
	RefTable(const RefTable &) = delete;
	RefTable &operator=(const RefTable &) = delete;

	void AddRef(const tagScrObject &value);
	/** True when the last reference went. */
	bool Release(const tagScrObject &value);
	RefNode *Get(const tagScrObject &value, RefNode **&bucket, RefNode *&previous, bool add);
	void Mark(ScrMarkChain &chain);
	void Finalize();

	uint32_t _ref_used_count = 0;
	scrvector<RefNode> _ref_nodes; ///< a power of two of them
	RefNode *_ref_free_list = nullptr;
	scrvector<RefNode *> _ref_buckets; ///< as many as nodes

private:
	void AllocNodes(size_t count);
	void Resize(size_t count);
	RefNode **Bucket(const tagScrObject &value);
	RefNode *Insert(const tagScrObject &value);
};

class ScrSharedState {
public:
	ScrSharedState() = default;
	/** Frees every object of the engine. Opens its own ScrAccountScope: none may be open on this engine. */
	~ScrSharedState();
	ScrSharedState(const ScrSharedState &) = delete;
	ScrSharedState &operator=(const ScrSharedState &) = delete;

	/** Fills the state; the root virtual machine comes after it. */
	void Init();

	/** A buffer for building texts, good until the next call. */
	char *GetScratchPad(int32_t size);

	/** The number of a metamethod, or -1 when the value is no metamethod's name. */
	int32_t GetMetaMethodIdxByName(const tagScrObject &name) const;

	/** Frees the objects that nothing can reach; returns how many it found. Never from inside a running script. */
	int32_t CollectGarbage(ScrVM *v);
	static void MarkObject(const tagScrObject &value, ScrMarkChain &chain);

	/** The number of the next object. */
	uint32_t NextNumber() { return ++this->_last_number; }

	/** Calls a hook, which may throw: the first exception is kept until no object is half released any more. */
	void CallReleaseHook(ScrReleaseHook hook, void *pointer, int32_t size);
	bool HasKept() const { return this->_kept_exception != nullptr; }
	/** Throws the kept exception, if there is one. */
	void ThrowKept()
	{
		if (this->HasKept()) this->RethrowKept();
	}

	/* Members that others need to the end stand first: they go last. */
	ScrAccount _account;
	StringTable _string_table;

	scrvector<ScrObjectPtr> _metamethod_names; ///< by ScrMetaMethod
	ScrObjectPtr _metamethod_map;              ///< table: name to ScrMetaMethod
	scrvector<ScrObjectPtr> _type_names;       ///< keeps these strings interned
	RefTable _ref_table;
	ScrObjectPtr _registry;    ///< table of the host
	ScrObjectPtr _const_table; ///< constants and enums of scripts
	ScrObjectPtr _constructor_name;
	ScrCollectable *_chain_head = nullptr;
	ScrObjectPtr _root_vm;

	/* Tables of methods that values have without being given them. */
	ScrObjectPtr _table_default_delegate;
	ScrObjectPtr _array_default_delegate;
	ScrObjectPtr _string_default_delegate;
	ScrObjectPtr _number_default_delegate;
	ScrObjectPtr _generator_default_delegate;
	ScrObjectPtr _closure_default_delegate;
	ScrObjectPtr _thread_default_delegate;
	ScrObjectPtr _class_default_delegate;
	ScrObjectPtr _instance_default_delegate;
	ScrObjectPtr _weakref_default_delegate;
	static const tagScrRegFunction _table_default_delegate_funcz[];
	static const tagScrRegFunction _array_default_delegate_funcz[];
	static const tagScrRegFunction _string_default_delegate_funcz[];
	static const tagScrRegFunction _number_default_delegate_funcz[];
	static const tagScrRegFunction _generator_default_delegate_funcz[];
	static const tagScrRegFunction _closure_default_delegate_funcz[];
	static const tagScrRegFunction _thread_default_delegate_funcz[];
	static const tagScrRegFunction _class_default_delegate_funcz[];
	static const tagScrRegFunction _instance_default_delegate_funcz[];
	static const tagScrRegFunction _weakref_default_delegate_funcz[];

	ScrCompilerErrorHandler _compiler_error_handler = nullptr;
	ScrPrintFunction _print_func = nullptr;
	bool _debug_info = false;            ///< compile with line instructions
	bool _notify_all_exceptions = false; ///< the error handler also hears of errors that a script catches
	bool _closing = false;               ///< release hooks run once more and no further

private:
	void ReleaseEverything();
	[[noreturn]] void RethrowKept();

	scrvector<char> _scratch_pad;
	uint32_t _last_number = 0;
	std::exception_ptr _kept_exception;
};
