/*
 * Carries values between the script's stack and C++. Position 1 holds `this`, so the first
 * parameter is at 2; the push functions leave one value and return 1 to say so. Copying texts and
 * arrays is charged to the script's account. An object belongs to the script from Attach until the
 * release hook drops its reference.
 */
#include "ai/script_convert.h"

#include "ai/script_engine.h"
#include "base/math_func.h"
#include "script/scrarray.h"
#include "script/scrstack.h"

namespace ScrConvert {

int32_t GetInteger(ScrVM *v, int32_t idx)
{
	int32_t value = 0;
	scr_getinteger(v, idx, &value);
	return value;
}

bool GetBool(ScrVM *v, int32_t idx)
{
	int32_t value = 0;
	scr_getbool(v, idx, &value);
	return value != 0;
}

std::string GetText(ScrVM *v, int32_t idx, StringValidation settings)
{
	scr_tostring(v, idx);
	// This only views the string that scr_tostring has pushed, so the pop has to wait until the
	// result is copied.
	const std::string_view text = ScrValueAt(v, -1).String()->View();
	ScrAccount &account = v->_shared_state->_account;
	account.ChargeText(text.size());
	if (!account.CanTake(2 * text.size())) throw ScriptError{SCR_ERROR_MEMORY};
	std::string result = str_validate(text, settings);
	scr_poptop(v);
	return result;
}

std::vector<int32_t> GetArray(ScrVM *v, int32_t idx)
{
	const scrvector<ScrObjectPtr> &members = ScrValueAt(v, idx).Array()->values;
	ScrAccount &account = v->_shared_state->_account;
	account.Charge(members.size());
	// Asked before the memory is reserved: 1000 members need room for 4000 bytes.
	if (!account.CanTake(members.size() * sizeof(int32_t))) throw ScriptError{SCR_ERROR_MEMORY};

	std::vector<int32_t> result;
	result.reserve(members.size());
	for (const ScrObjectPtr &member : members) {
		const tagScrObject &value = ScrRealValue(member);
		if (!value.IsNumeric()) {
			throw ScriptError{"a member of an array used as parameter to a function is not numeric"};
		}
		result.push_back(value.ToInteger());
	}
	return result;
}

AIObject *GetObject(ScrVM *v, int32_t idx)
{
	void *object = nullptr;
	// No type tag is given, so the class isn't checked here. The cast relies on the pointer being
	// one that Attach has set.
	scr_getinstanceup(v, idx, &object, nullptr);
	return static_cast<AIObject *>(object);
}

void ThrowWrongClass(ScrVM *v, int32_t idx)
{
	// Scripts count parameters without `this`, so position 3 is reported as parameter 2.
	if (idx != 1) throw ScriptError{str_fmt("parameter %d is an object of the wrong class", idx - 1)};
	throw ScriptError{GetObject(v, idx) != nullptr ? "class method is non-static"
												   : "couldn't detect real instance of class for non-static call"};
}

int32_t PushInteger(ScrVM *v, int32_t value)
{
	scr_pushinteger(v, value);
	return 1;
}

int32_t PushBool(ScrVM *v, bool value)
{
	scr_pushbool(v, value);
	return 1;
}

int32_t PushMoney(ScrVM *v, Money value)
{
	// Money is wider than a script's integer: 3000000000 becomes 2147483647 instead of wrapping
	// round to a negative number.
	return PushInteger(v, static_cast<int32_t>(Clamp<int64_t>(value, INT32_MIN, INT32_MAX)));
}

int32_t PushText(ScrVM *v, const std::string &text)
{
	constexpr int FORMATTING_DELAY = 10;
	_scr_account->Delay(FORMATTING_DELAY);
	scr_pushstring(v, text.data(), static_cast<int32_t>(text.size()));
	return 1;
}

int32_t PushNull(ScrVM *v)
{
	scr_pushnull(v);
	return 1;
}

int32_t PushObject(ScrVM *v, const ScriptClass &script_class, std::unique_ptr<AIObject> object)
{
	ScriptEngine::Of(v).PushInstance(script_class);
	Attach(v, -1, std::move(object));
	return 1;
}

void Attach(ScrVM *v, int32_t idx, std::unique_ptr<AIObject> object)
{
	/* The old object may be at work further out. */
	if (GetObject(v, idx) != nullptr) throw ScriptError{"the object is constructed already"};
	// This reference is the script's own, and the Release in the hook is its counterpart.
	object->AddRef();
	scr_setinstanceup(v, idx, object.release());
	scr_setreleasehook(v, idx, DefScrDestructorCallback);
}

int32_t DefScrDestructorCallback(void *pointer, int32_t)
{
	AIObject *object = static_cast<AIObject *>(pointer);
	if (object == nullptr) return 0;
	// Asked before Release, which may delete the object, and thrown after it, so that the
	// reference is dropped in either case.
	const char *why_needed = object->WhyNeeded();
	object->Release();
	if (why_needed != nullptr) throw AI_FatalError{why_needed};
	return 0;
}

int32_t Fail(ScrVM *v, const ScriptError &error)
{
	constexpr int EXCEPTION_DELAY = 150;
	_scr_account->Delay(EXCEPTION_DELAY);
	return scr_throwerror(v, error.text.c_str());
}

} // namespace ScrConvert
