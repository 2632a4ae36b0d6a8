/**
 * The engine's error texts.
 *
 * Every failing operation of the virtual machine leaves an error value, mostly one of these texts, as its last error.
 */
#include <charconv>
#include <cstdarg>
#include <cstdio>

#include "script/scrvm.h"

// Formats twice: once without a buffer to learn the length, then into a scratch pad of that size.
// The first pass uses up its argument list, so the second one needs the copy.
void ScrVM::Raise_Error(const char *format, ...)
{
	va_list arguments, again;
	va_start(arguments, format);
	va_copy(again, arguments);
	const int32_t length = std::vsnprintf(nullptr, 0, format, arguments);
	char *text = this->_shared_state->GetScratchPad(length + 1);
	std::vsnprintf(text, length + 1, format, again);
	va_end(again);
	va_end(arguments);
	this->_last_error = ScrString::Create(this->_shared_state, text, length);
}

void ScrVM::Raise_Error(const tagScrObject &error_value) { this->_last_error = error_value; }

// Gives a text for any value without calling a script: strings as they are, numbers formatted, the
// rest by the name of their type.
ScrObjectPtr ScrVM::PrintObjVal(const tagScrObject &value)
{
	char text[64];
	switch (value.type) {
		case SCRT_STRING: return value;
		case SCRT_INTEGER:
			return ScrString::Create(this->_shared_state, text, std::snprintf(text, 64, "%d", value.Integer()));
		case SCRT_FLOAT: return ScrString::Create(this->_shared_state, ScrFormatFloat(text, value.Float(), 14));
		default: return ScrString::Create(this->_shared_state, GetTypeName(value));
	}
}

void ScrVM::Raise_IdxError(const tagScrObject &key)
{
	// Kept in a variable so that the characters live until the message is formatted, which shows
	// at most 50 of them.
	const ScrObjectPtr text = this->PrintObjVal(key);
	this->Raise_Error("the index '%.50s' does not exist", text.String()->Text());
}

void ScrVM::Raise_CompareError(const tagScrObject &left, const tagScrObject &right)
{
	const ScrObjectPtr left_text = this->PrintObjVal(left);
	const ScrObjectPtr right_text = this->PrintObjVal(right);
	this->Raise_Error(
		"comparsion between '%.50s' and '%.50s'", left_text.String()->Text(), right_text.String()->Text());
}

void ScrVM::Raise_ParamTypeError(int32_t parameter, int32_t type_mask, uint32_t type)
{
	char expected[256] = "";
	int32_t length = 0;
	// Each set bit of the mask stands for a type. With bits 1 and 4 set, the names of types 2 and
	// 16 are joined by a bar.
	for (int32_t bit = 0; bit < 16; bit++) {
		if ((type_mask & 1 << bit) == 0) continue;
		length += std::snprintf(
			expected + length, sizeof(expected) - length, "%s%s", length == 0 ? "" : "|", IdType2Name(1 << bit));
	}
	this->Raise_Error("parameter %d has an invalid type '%s' ; expected: '%s'", parameter, IdType2Name(type), expected);
}

void ScrVM::Raise_GrowthError(int32_t elements)
{
	// Growing fails either at the limit of elements or for want of memory, and the count tells
	// which.
	this->Raise_Error(elements >= SCR_MAX_ELEMENTS ? SCR_ERROR_ELEMENTS : SCR_ERROR_MEMORY);
}
