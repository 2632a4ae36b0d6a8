/** Writing dumps: each structure in braces, indented below the one that holds it. */
#include "base/dump_target.h"

#include <cstdarg>
#include <cstdio>

uint32_t &DumpTarget::LastTypeId()
{
	// One counter for the whole program; the reference lets callers advance it.
	static uint32_t last_type_id = 0;
	return last_type_id;
}

void DumpTarget::WriteIndent() { this->text.append(2 * this->indent_level, ' '); }

void DumpTarget::WriteLine(const char *format, ...)
{
	va_list arguments, again;
	va_start(arguments, format);
	va_copy(again, arguments);
	// The first call only measures and uses up its arguments, hence the copy for the second. The
	// extra character takes the closing zero, which the line break then replaces.
	std::string line(std::vsnprintf(nullptr, 0, format, arguments) + 1, '\0');
	std::vsnprintf(line.data(), line.size(), format, again);
	va_end(again);
	va_end(arguments);
	line.back() = '\n';

	this->WriteIndent();
	this->text += line;
}

void DumpTarget::WriteValue(const char *name, const std::string &value)
{
	this->WriteLine("%s = %s", name, value.c_str());
}

void DumpTarget::BeginStruct(uint32_t type_id, const char *name, const void *ptr)
{
	std::string path = this->GetCurrentStructName();
	if (!path.empty()) path += '.';
	path += name;
	// Noted before the contents are written, so a structure that leads back to itself is already
	// known. The first path stays when the same one comes again. The type is part of the key
	// because a structure and its first member can share an address.
	this->known_structs.emplace(KnownStructKey(ptr, type_id), path);
	this->struct_path_stack.push_back(std::move(path));

	this->WriteLine("%s = {", name);
	this->indent_level++;
}

void DumpTarget::EndStruct()
{
	// Before the brace, which so lines up with the line that opened it.
	this->indent_level--;
	this->WriteLine("}");
	this->struct_path_stack.pop_back();
}

const std::string *DumpTarget::FindKnownName(uint32_t type_id, const void *ptr) const
{
	const auto known = this->known_structs.find({ptr, type_id});
	return known == this->known_structs.end() ? nullptr : &known->second;
}

std::string DumpTarget::GetCurrentStructName() const
{
	return this->struct_path_stack.empty() ? "" : this->struct_path_stack.back();
}
