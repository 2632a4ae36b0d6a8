/**
 * Precompiled scripts: functions written to a stream of bytes, and read back.
 *
 * All numbers are little-endian and lie side by side. Tags between the parts show where a stream is broken; what is
 * whole may still be wrong, so every function is checked before anybody can call it.
 */
#include <bit>

#include "script/scrclosure.h"
#include "script/scrverify.h"
#include "script/scrvm.h"

/* Numbers and tables are written as they lie in memory. */
static_assert(std::endian::native == std::endian::little);
// Line entries and the counts go into the stream as whole structs, so their sizes are part of the
// format. A new field or other padding would shift everything behind them, and this stops the
// build before that can happen.
static_assert(sizeof(ScrLineInfo) == 8 && sizeof(ScrFunctionProto::Counts) == 32);

namespace {

// A closure stream begins with TAG_HEAD and ends with TAG_TAIL, while TAG_PART stands before each
// part of a function. A function that is saved alone has neither head nor tail.
constexpr uint32_t TAG_HEAD = 0x43535651;
constexpr uint32_t TAG_PART = 0x50415254;
constexpr uint32_t TAG_TAIL = 0x5441494C;
// Goes through WriteTag and CheckTag like a tag, right behind the head, so a stream with another
// value is refused before its function is read.
constexpr uint32_t CHARACTER_SIZE = 1;

constexpr const char *ERROR_CORRUPTED = "invalid or corrupted closure stream";

/** Writes to the host. Everything returns false after an error, which is then the machine's last error. */
class ClosureWriter {
public:
	ClosureWriter(ScrVM *v, void *pointer, ScrWriteFunction write) : vm(v), pointer(pointer), write(write) {}

	bool WriteFunction(const ScrFunctionProto &function);

	bool WriteTag(uint32_t tag) { return this->WriteValue(tag); }

private:
	// The host has to take all bytes in one call: a smaller result counts as a failure, and the
	// rest isn't offered again. An empty table still leads to a call with 0 bytes, which must
	// return 0.
	bool SafeWrite(const void *data, size_t size)
	{
		const int32_t bytes = static_cast<int32_t>(size);
		if (this->write(this->pointer, data, bytes) == bytes) return true;
		this->vm->Raise_Error("io error (write function failure)");
		return false;
	}

	// The type of the field decides how many bytes it takes in the stream. Changing the declared
	// type of a field that is written here therefore changes the format.
	template <class T>
	bool WriteValue(const T &value)
	{
		return this->SafeWrite(&value, sizeof(value));
	}

	template <class T>
	bool WriteTable(std::span<T> table)
	{
		return this->SafeWrite(table.data(), table.size_bytes());
	}

	bool WriteObject(const tagScrObject &value);
	bool WriteObjects(std::span<ScrObjectPtr> values);

	ScrVM *const vm;
	void *const pointer;
	const ScrWriteFunction write;
};

// The type comes first and tells the reader what follows: nothing for null, four bytes for a
// number, the length and then the characters for a text. "abc" becomes its type, the length 3 and
// three bytes, without a terminator.
bool ClosureWriter::WriteObject(const tagScrObject &value)
{
	if (!this->WriteValue(value.type)) return false;
	switch (value.type) {
		case SCRT_NULL: return true;
		case SCRT_INTEGER:
		case SCRT_FLOAT: return this->WriteValue(static_cast<uint32_t>(value.word));
		case SCRT_STRING:
			return this->WriteValue(value.String()->length) &&
				   this->SafeWrite(value.String()->Text(), value.String()->length);
		// The host already has the bytes before this value, so a failed save leaves it with the
		// beginning of a stream.
		default: this->vm->Raise_Error("cannot serialize a %s", GetTypeName(value)); return false;
	}
}

bool ClosureWriter::WriteObjects(std::span<ScrObjectPtr> values)
{
	for (const ScrObjectPtr &value : values) {
		if (!this->WriteObject(value)) return false;
	}
	return true;
}

// ReadFunction and ReadTables expect exactly this order, so a change here needs the same change
// there. The stack size and the two flags come last, behind the nested functions and without a tag
// of their own.
bool ClosureWriter::WriteFunction(const ScrFunctionProto &function)
{
	if (!this->WriteTag(TAG_PART) || !this->WriteObject(function.source_name) || !this->WriteObject(function.name))
		return false;
	// The reader needs the counts before it can create the prototype. The tables carry no lengths,
	// so these counts are the only place that tells where each one ends.
	if (!this->WriteTag(TAG_PART) || !this->WriteValue(function.GetCounts())) return false;
	if (!this->WriteTag(TAG_PART) || !this->WriteObjects(function.literals)) return false;
	if (!this->WriteTag(TAG_PART) || !this->WriteObjects(function.parameters)) return false;
	if (!this->WriteTag(TAG_PART)) return false;
	for (const ScrOuterVar &outer : function.outer_values) {
		if (!this->WriteValue(outer.kind) || !this->WriteObject(outer.source) || !this->WriteObject(outer.name))
			return false;
	}
	if (!this->WriteTag(TAG_PART)) return false;
	for (const ScrLocalVarInfo &variable : function.local_vars) {
		if (!this->WriteObject(variable.name) || !this->WriteValue(variable.position)) return false;
		if (!this->WriteValue(variable.start) || !this->WriteValue(variable.end)) return false;
	}
	if (!this->WriteTag(TAG_PART) || !this->WriteTable(function.lines)) return false;
	if (!this->WriteTag(TAG_PART) || !this->WriteTable(function.default_params)) return false;
	if (!this->WriteTag(TAG_PART) || !this->WriteTable(function.instructions)) return false;
	if (!this->WriteTag(TAG_PART)) return false;
	// Nested functions are written whole. With f and g inside, the stream holds the outer tables,
	// all of f, all of g, and then the outer stack size and flags.
	for (const ScrObjectPtr &nested : function.functions) {
		if (!this->WriteFunction(*nested.FunctionProto())) return false;
	}
	return this->WriteValue(function.stack_size) && this->WriteValue(function.is_generator) &&
		   this->WriteValue(function.has_varargs);
}

/** Reads from the host, and fails as the writer does. */
class ClosureReader {
public:
	ClosureReader(ScrVM *v, void *pointer, ScrReadFunction read) : vm(v), pointer(pointer), read(read) {}

	bool ReadFunction(ScrObjectPtr &result);

	bool CheckTag(uint32_t expected)
	{
		uint32_t tag;
		// A failed read has already raised its own error. Refuse is only for a tag that could be
		// read but is another one.
		return this->ReadValue(tag) && (tag == expected || this->Refuse(nullptr));
	}

private:
	/** Nothing is read for nothing. */
	bool SafeRead(void *buffer, size_t size)
	{
		const int32_t bytes = static_cast<int32_t>(size);
		if (bytes == 0 || this->read(this->pointer, buffer, bytes) == bytes) return true;
		this->vm->Raise_Error("io error, read function failure, the origin stream could be corrupted/trucated");
		return false;
	}

	template <class T>
	bool ReadValue(T &value)
	{
		return this->SafeRead(&value, sizeof(value));
	}

	// A bool that holds anything but 0 or 1 is undefined behaviour in C++, so the byte is read as
	// a number first. A 2 in the stream becomes true.
	bool ReadFlag(bool &flag)
	{
		uint8_t byte;
		if (!this->ReadValue(byte)) return false;
		flag = byte != 0;
		return true;
	}

	// The table already has its final length from the counts, so its size alone decides how much
	// is read.
	template <class T>
	bool ReadTable(std::span<T> table)
	{
		return this->SafeRead(table.data(), table.size_bytes());
	}

	bool ReadString(ScrObjectPtr &value);
	bool ReadObject(ScrObjectPtr &value);
	bool ReadObjects(std::span<ScrObjectPtr> values);
	bool ReadTables(ScrFunctionProto &function);

	/** Returns false. */
	bool Refuse(const char *reason)
	{
		if (reason == nullptr) {
			this->vm->Raise_Error("%s", ERROR_CORRUPTED);
		} else {
			this->vm->Raise_Error("%s: %s", ERROR_CORRUPTED, reason);
		}
		return false;
	}

	ScrVM *const vm;
	void *const pointer;
	const ScrReadFunction read;
	// Counts the ReadFunction calls in progress. It stays raised after a failure, which has no
	// effect because Load makes a new reader for each stream.
	int32_t nesting = 0;
};

bool ClosureReader::ReadString(ScrObjectPtr &value)
{
	int32_t length;
	if (!this->ReadValue(length)) return false;
	// The length comes from the stream and is checked before any memory is asked for. A negative
	// one is sorted out first, so the account isn't asked about it.
	if (length < 0 || length > SCR_MAX_STRING_LENGTH || !this->vm->_shared_state->_account.CanTake(length)) {
		return this->Refuse("a text is too long");
	}
	char *text = this->vm->_shared_state->GetScratchPad(length);
	if (!this->SafeRead(text, length)) return false;
	value = ScrString::Create(this->vm->_shared_state, text, length);
	return true;
}

// The value is assigned only when all of it has been read, so a failure leaves the old one in
// place.
bool ClosureReader::ReadObject(ScrObjectPtr &value)
{
	tagScrObject read;
	if (!this->ReadValue(read.type)) return false;
	switch (read.type) {
		case SCRT_STRING: return this->ReadString(value);
		case SCRT_INTEGER:
		case SCRT_FLOAT: {
			uint32_t word;
			if (!this->ReadValue(word)) return false;
			read.word = word;
			break;
		}
		case SCRT_NULL: break;
		default: {
			// A type that exists but can't be in a stream gets the writer's message; a number that
			// is no type at all has no name to show.
			const char *name = IdType2Name(read.type);
			if (name == nullptr) return this->Refuse("a value has no type");
			this->vm->Raise_Error("cannot serialize a %s", name);
			return false;
		}
	}
	value = read;
	return true;
}

bool ClosureReader::ReadObjects(std::span<ScrObjectPtr> values)
{
	for (ScrObjectPtr &value : values) {
		if (!this->ReadObject(value)) return false;
	}
	return true;
}

// Creates the prototype from the counts, lets ReadTables fill it and hands it out once FindFault
// has nothing to say. Nested functions come through here too, so each has passed its own check
// before the one around it is looked at.
bool ClosureReader::ReadFunction(ScrObjectPtr &result)
{
	// ReadFunction and ReadTables call each other, so without a limit a stream could use up the
	// C++ stack. The outermost function sees 0, which allows SCR_MAX_SOURCE_NESTING levels.
	if (this->nesting >= SCR_MAX_SOURCE_NESTING) return this->Refuse("functions are nested too deeply");
	ScrObjectPtr source_name, name;
	if (!this->CheckTag(TAG_PART) || !this->ReadObject(source_name) || !this->ReadObject(name)) return false;

	ScrFunctionProto::Counts counts;
	if (!this->CheckTag(TAG_PART) || !this->ReadValue(counts)) return false;
	// The counts are only numbers from the stream, so their total is compared with the limits
	// before Create allocates anything.
	const uint64_t size = ScrFunctionProto::TableBytes(counts);
	if (size > static_cast<uint64_t>(SCR_MAX_MEMORY) || !this->vm->_shared_state->_account.CanTake(size)) {
		return this->Refuse("a function is too large");
	}
	ScrFunctionProto &function = *ScrFunctionProto::Create(this->vm->_shared_state, counts);
	// Owns a reference from here on, so that each early return below releases the half-filled
	// function.
	const ScrObjectPtr held = &function;
	function.source_name = source_name;
	function.name = name;

	this->nesting++;
	if (!this->ReadTables(function)) return false;
	this->nesting--;
	if (const char *fault = FindFault(function); fault != nullptr) return this->Refuse(fault);
	result = held;
	return true;
}

bool ClosureReader::ReadTables(ScrFunctionProto &function)
{
	if (!this->CheckTag(TAG_PART) || !this->ReadObjects(function.literals)) return false;
	if (!this->CheckTag(TAG_PART) || !this->ReadObjects(function.parameters)) return false;
	if (!this->CheckTag(TAG_PART)) return false;
	for (ScrOuterVar &outer : function.outer_values) {
		if (!this->ReadValue(outer.kind) || !this->ReadObject(outer.source) || !this->ReadObject(outer.name))
			return false;
	}
	if (!this->CheckTag(TAG_PART)) return false;
	for (ScrLocalVarInfo &variable : function.local_vars) {
		if (!this->ReadObject(variable.name) || !this->ReadValue(variable.position)) return false;
		if (!this->ReadValue(variable.start) || !this->ReadValue(variable.end)) return false;
	}
	if (!this->CheckTag(TAG_PART) || !this->ReadTable(function.lines)) return false;
	if (!this->CheckTag(TAG_PART) || !this->ReadTable(function.default_params)) return false;
	if (!this->CheckTag(TAG_PART) || !this->ReadTable(function.instructions)) return false;
	if (!this->CheckTag(TAG_PART)) return false;
	for (ScrObjectPtr &nested : function.functions) {
		if (!this->ReadFunction(nested)) return false;
	}
	return this->ReadValue(function.stack_size) && this->ReadFlag(function.is_generator) &&
		   this->ReadFlag(function.has_varargs);
}

} // namespace

// Writes the bare function, without head and tail. Only ScrFunctionProto::Load can read that,
// since ScrClosure::Load looks for the head first.
bool ScrFunctionProto::Save(ScrVM *v, void *pointer, ScrWriteFunction write) const
{
	return ClosureWriter(v, pointer, write).WriteFunction(*this);
}

bool ScrFunctionProto::Load(ScrVM *v, void *pointer, ScrReadFunction read, ScrObjectPtr &result)
{
	return ClosureReader(v, pointer, read).ReadFunction(result);
}

// Saves what the prototype holds. Captured values, evaluated default values and the environment
// belong to the closure and aren't written.
bool ScrClosure::Save(ScrVM *v, void *pointer, ScrWriteFunction write) const
{
	ClosureWriter writer(v, pointer, write);
	return writer.WriteTag(TAG_HEAD) && writer.WriteTag(CHARACTER_SIZE) && writer.WriteFunction(*this->Proto()) &&
		   writer.WriteTag(TAG_TAIL);
}

// The tail has to match before the closure is made, so a stream that is cut off leaves `result` as
// it was.
bool ScrClosure::Load(ScrVM *v, void *pointer, ScrReadFunction read, ScrObjectPtr &result)
{
	ClosureReader reader(v, pointer, read);
	ScrObjectPtr function;
	if (!reader.CheckTag(TAG_HEAD) || !reader.CheckTag(CHARACTER_SIZE) || !reader.ReadFunction(function) ||
		!reader.CheckTag(TAG_TAIL)) {
		return false;
	}
	result = ScrClosure::Create(v->_shared_state, function.FunctionProto());
	return true;
}
