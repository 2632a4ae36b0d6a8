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
static_assert(sizeof(ScrLineInfo) == 8 && sizeof(ScrFunctionProto::Counts) == 32);

namespace {

constexpr uint32_t TAG_HEAD = 0x43535651;
constexpr uint32_t TAG_PART = 0x50415254;
constexpr uint32_t TAG_TAIL = 0x5441494C;
constexpr uint32_t CHARACTER_SIZE = 1;

constexpr const char *ERROR_CORRUPTED = "invalid or corrupted closure stream";

/** Writes to the host. Everything returns false after an error, which is then the machine's last error. */
class ClosureWriter {
public:
	ClosureWriter(ScrVM *v, void *pointer, ScrWriteFunction write) : _vm(v), _pointer(pointer), _write(write) {}

	bool WriteFunction(const ScrFunctionProto &function);

	bool WriteTag(uint32_t tag) { return WriteValue(tag); }

private:
	bool SafeWrite(const void *data, size_t size)
	{
		const int32_t bytes = static_cast<int32_t>(size);
		if (_write(_pointer, data, bytes) == bytes) return true;
		_vm->Raise_Error("io error (write function failure)");
		return false;
	}

	template <class T>
	bool WriteValue(const T &value)
	{
		return SafeWrite(&value, sizeof(value));
	}

	template <class T>
	bool WriteTable(std::span<T> table)
	{
		return SafeWrite(table.data(), table.size_bytes());
	}

	bool WriteObject(const tagScrObject &value);
	bool WriteObjects(std::span<ScrObjectPtr> values);

	ScrVM *const _vm;
	void *const _pointer;
	const ScrWriteFunction _write;
};

bool ClosureWriter::WriteObject(const tagScrObject &value)
{
	if (!WriteValue(value.type)) return false;
	switch (value.type) {
		case SCRT_NULL: return true;
		case SCRT_INTEGER:
		case SCRT_FLOAT: return WriteValue(static_cast<uint32_t>(value.word));
		case SCRT_STRING:
			return WriteValue(value.String()->_length) && SafeWrite(value.String()->Text(), value.String()->_length);
		default: _vm->Raise_Error("cannot serialize a %s", GetTypeName(value)); return false;
	}
}

bool ClosureWriter::WriteObjects(std::span<ScrObjectPtr> values)
{
	for (const ScrObjectPtr &value : values) {
		if (!WriteObject(value)) return false;
	}
	return true;
}

bool ClosureWriter::WriteFunction(const ScrFunctionProto &function)
{
	if (!WriteTag(TAG_PART) || !WriteObject(function._source_name) || !WriteObject(function._name)) return false;
	if (!WriteTag(TAG_PART) || !WriteValue(function.GetCounts())) return false;
	if (!WriteTag(TAG_PART) || !WriteObjects(function._literals)) return false;
	if (!WriteTag(TAG_PART) || !WriteObjects(function._parameters)) return false;
	if (!WriteTag(TAG_PART)) return false;
	for (const ScrOuterVar &outer : function._outer_values) {
		if (!WriteValue(outer.kind) || !WriteObject(outer.source) || !WriteObject(outer.name)) return false;
	}
	if (!WriteTag(TAG_PART)) return false;
	for (const ScrLocalVarInfo &variable : function._local_vars) {
		if (!WriteObject(variable.name) || !WriteValue(variable.position)) return false;
		if (!WriteValue(variable.start) || !WriteValue(variable.end)) return false;
	}
	if (!WriteTag(TAG_PART) || !WriteTable(function._lines)) return false;
	if (!WriteTag(TAG_PART) || !WriteTable(function._default_params)) return false;
	if (!WriteTag(TAG_PART) || !WriteTable(function._instructions)) return false;
	if (!WriteTag(TAG_PART)) return false;
	for (const ScrObjectPtr &nested : function._functions) {
		if (!WriteFunction(*nested.FunctionProto())) return false;
	}
	return WriteValue(function._stack_size) && WriteValue(function._is_generator) && WriteValue(function._has_varargs);
}

/** Reads from the host, and fails as the writer does. */
class ClosureReader {
public:
	ClosureReader(ScrVM *v, void *pointer, ScrReadFunction read) : _vm(v), _pointer(pointer), _read(read) {}

	bool ReadFunction(ScrObjectPtr &result);

	bool CheckTag(uint32_t expected)
	{
		uint32_t tag;
		return ReadValue(tag) && (tag == expected || Refuse(nullptr));
	}

private:
	/** Nothing is read for nothing. */
	bool SafeRead(void *buffer, size_t size)
	{
		const int32_t bytes = static_cast<int32_t>(size);
		if (bytes == 0 || _read(_pointer, buffer, bytes) == bytes) return true;
		_vm->Raise_Error("io error, read function failure, the origin stream could be corrupted/trucated");
		return false;
	}

	template <class T>
	bool ReadValue(T &value)
	{
		return SafeRead(&value, sizeof(value));
	}

	bool ReadFlag(bool &flag)
	{
		uint8_t byte;
		if (!ReadValue(byte)) return false;
		flag = byte != 0;
		return true;
	}

	template <class T>
	bool ReadTable(std::span<T> table)
	{
		return SafeRead(table.data(), table.size_bytes());
	}

	bool ReadString(ScrObjectPtr &value);
	bool ReadObject(ScrObjectPtr &value);
	bool ReadObjects(std::span<ScrObjectPtr> values);
	bool ReadTables(ScrFunctionProto &function);

	/** Returns false. */
	bool Refuse(const char *reason)
	{
		if (reason == nullptr) {
			_vm->Raise_Error("%s", ERROR_CORRUPTED);
		} else {
			_vm->Raise_Error("%s: %s", ERROR_CORRUPTED, reason);
		}
		return false;
	}

	ScrVM *const _vm;
	void *const _pointer;
	const ScrReadFunction _read;
	int32_t _nesting = 0;
};

bool ClosureReader::ReadString(ScrObjectPtr &value)
{
	int32_t length;
	if (!ReadValue(length)) return false;
	if (length < 0 || length > SCR_MAX_STRING_LENGTH || !_vm->_shared_state->_account.CanTake(length)) {
		return Refuse("a text is too long");
	}
	char *text = _vm->_shared_state->GetScratchPad(length);
	if (!SafeRead(text, length)) return false;
	value = ScrString::Create(_vm->_shared_state, text, length);
	return true;
}

bool ClosureReader::ReadObject(ScrObjectPtr &value)
{
	tagScrObject read;
	if (!ReadValue(read.type)) return false;
	switch (read.type) {
		case SCRT_STRING: return ReadString(value);
		case SCRT_INTEGER:
		case SCRT_FLOAT: {
			uint32_t word;
			if (!ReadValue(word)) return false;
			read.word = word;
			break;
		}
		case SCRT_NULL: break;
		default: {
			const char *name = IdType2Name(read.type);
			if (name == nullptr) return Refuse("a value has no type");
			_vm->Raise_Error("cannot serialize a %s", name);
			return false;
		}
	}
	value = read;
	return true;
}

bool ClosureReader::ReadObjects(std::span<ScrObjectPtr> values)
{
	for (ScrObjectPtr &value : values) {
		if (!ReadObject(value)) return false;
	}
	return true;
}

bool ClosureReader::ReadFunction(ScrObjectPtr &result)
{
	if (_nesting >= SCR_MAX_SOURCE_NESTING) return Refuse("functions are nested too deeply");
	ScrObjectPtr source_name, name;
	if (!CheckTag(TAG_PART) || !ReadObject(source_name) || !ReadObject(name)) return false;

	ScrFunctionProto::Counts counts;
	if (!CheckTag(TAG_PART) || !ReadValue(counts)) return false;
	const uint64_t size = ScrFunctionProto::TableBytes(counts);
	if (size > static_cast<uint64_t>(SCR_MAX_MEMORY) || !_vm->_shared_state->_account.CanTake(size)) {
		return Refuse("a function is too large");
	}
	ScrFunctionProto &function = *ScrFunctionProto::Create(_vm->_shared_state, counts);
	const ScrObjectPtr held = &function;
	function._source_name = source_name;
	function._name = name;

	_nesting++;
	if (!ReadTables(function)) return false;
	_nesting--;
	if (const char *fault = FindFault(function); fault != nullptr) return Refuse(fault);
	result = held;
	return true;
}

bool ClosureReader::ReadTables(ScrFunctionProto &function)
{
	if (!CheckTag(TAG_PART) || !ReadObjects(function._literals)) return false;
	if (!CheckTag(TAG_PART) || !ReadObjects(function._parameters)) return false;
	if (!CheckTag(TAG_PART)) return false;
	for (ScrOuterVar &outer : function._outer_values) {
		if (!ReadValue(outer.kind) || !ReadObject(outer.source) || !ReadObject(outer.name)) return false;
	}
	if (!CheckTag(TAG_PART)) return false;
	for (ScrLocalVarInfo &variable : function._local_vars) {
		if (!ReadObject(variable.name) || !ReadValue(variable.position)) return false;
		if (!ReadValue(variable.start) || !ReadValue(variable.end)) return false;
	}
	if (!CheckTag(TAG_PART) || !ReadTable(function._lines)) return false;
	if (!CheckTag(TAG_PART) || !ReadTable(function._default_params)) return false;
	if (!CheckTag(TAG_PART) || !ReadTable(function._instructions)) return false;
	if (!CheckTag(TAG_PART)) return false;
	for (ScrObjectPtr &nested : function._functions) {
		if (!ReadFunction(nested)) return false;
	}
	return ReadValue(function._stack_size) && ReadFlag(function._is_generator) && ReadFlag(function._has_varargs);
}

} // namespace

bool ScrFunctionProto::Save(ScrVM *v, void *pointer, ScrWriteFunction write) const
{
	return ClosureWriter(v, pointer, write).WriteFunction(*this);
}

bool ScrFunctionProto::Load(ScrVM *v, void *pointer, ScrReadFunction read, ScrObjectPtr &result)
{
	return ClosureReader(v, pointer, read).ReadFunction(result);
}

bool ScrClosure::Save(ScrVM *v, void *pointer, ScrWriteFunction write) const
{
	ClosureWriter writer(v, pointer, write);
	return writer.WriteTag(TAG_HEAD) && writer.WriteTag(CHARACTER_SIZE) && writer.WriteFunction(*Proto()) &&
		   writer.WriteTag(TAG_TAIL);
}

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
