/**
 * What instructions do with values: slots, operators, conversions and iteration.
 *
 * An object's own storage is asked first, then its delegates, metamethods and the methods that all values of its type
 * have. Invariant: the caller keeps the operands alive, and a result is written last, so that it may replace one of
 * them.
 */
#include <charconv>
#include <cmath>
#include <cstdio>

#include "script/scrarray.h"
#include "script/scrclass.h"
#include "script/scrclosure.h"
#include "script/scrgenerator.h"
#include "script/scrtable.h"
#include "script/scrvm.h"

namespace {

bool HasDelegate(const tagScrObject &object) { return object.IsDelegable() && object.Delegable()->delegate != nullptr; }

/** Looks a key up in a table and its delegates. */
ScrTableNode *FindInChain(const ScrTable *table, const tagScrObject &key)
{
	// Null finds nothing, so the search ends before any table is asked and nothing is charged.
	if (key.IsNull()) return nullptr;
	ScrTableNode *node = table->Find(key);
	// Counts the delegates visited, the one with the hit included. A key in the table itself
	// charges nothing; one found in the second delegate makes links 2 and charges 4.
	size_t links = 0;
	for (const ScrTable *next = table->delegate; node == nullptr && next != nullptr; next = next->delegate, links++) {
		node = next->Find(key);
	}
	table->_shared_state->_account.Charge(2 * links);
	return node;
}

/** The tables on an object's chain of delegates, the object included, for which a metamethod is set. */
scrvector<ScrObjectPtr> FindMetaMethodOwners(ScrVM *v, ScrTable *table, ScrMetaMethod metamethod)
{
	scrvector<ScrObjectPtr> owners;
	size_t links = 0;
	const tagScrObject &name = v->_shared_state->_metamethod_names[metamethod];
	// The owner recorded is the table whose direct delegate holds the metamethod, not that
	// delegate. The list runs from the nearest table to the farthest and is complete before any
	// metamethod runs, so one that changes the chain does not disturb the callers' walk over it.
	for (; table->delegate != nullptr; table = table->delegate, links++) {
		if (table->delegate->Find(name) != nullptr) owners.push_back(table);
	}
	v->_shared_state->_account.Charge(2 * links);
	return owners;
}

/** The quotient cut towards zero, and its remainder; the smallest number divided by -1 wraps. */
int32_t Divide(int32_t left, int32_t right)
{
	// The right operand must not be 0; ARITH_OP checks that first. Dividing -2147483648 by -1
	// overflows, which is undefined for signed numbers in C++, so the negation is done unsigned
	// and yields -2147483648 again.
	return right == -1 ? static_cast<int32_t>(-static_cast<uint32_t>(left)) : left / right;
}

// Needs the same special case as Divide, because C++ leaves the remainder undefined when the
// quotient overflows. Otherwise the sign follows the left operand: -7 % 3 is -1.
int32_t Modulo(int32_t left, int32_t right) { return right == -1 ? 0 : left % right; }

// Has no result for equality, so callers must deal with equal values first.
int32_t Order(bool is_less) { return is_less ? -1 : 1; }

} // namespace

std::string_view ScrFormatFloat(char (&buffer)[64], float value, int32_t precision)
{
	// The view returned points into the caller's buffer or at a literal and has no terminating
	// zero to rely on; it must not outlive the buffer. With precision 6, 1234567 becomes
	// "1.23457e+06".
	if (std::isnan(value)) return "nan"; // its sign differs between machines
	const std::to_chars_result end = std::to_chars(
		buffer, buffer + sizeof(buffer), static_cast<double>(value), std::chars_format::general, precision);
	return {buffer, end.ptr};
}

/* ---- Slots ---- */

bool ScrVM::Get(tagScrObject object, tagScrObject key, ScrObjectPtr &result, bool raw, bool root_fallback)
{
	// False means that nothing was found, and this function raises no error for it itself; callers
	// such as DerefInc do. Object and key come by value, so writing the result into the register
	// they were read from does not change them during the lookup.
	switch (object.type) {
		case SCRT_TABLE:
			if (object.Table()->Get(key, result)) return true;
			break;
		case SCRT_INSTANCE:
			if (object.Instance()->Get(key, result)) return true;
			break;
		case SCRT_ARRAY: {
			// A key that is not a number may still name an array method, so it goes on to
			// FallBackGet. A number out of range ends the search at once and reaches neither the
			// methods nor the root table.
			if (!key.IsNumeric()) break;
			const int32_t index = key.ToInteger();
			if (index < 0 || index >= object.Array()->Size()) return false;
			result = ScrRealValue(object.Array()->values[index]);
			return true;
		}
		default: break;
	}
	if (this->FallBackGet(object, key, result, raw)) return true;
	// The root table answers only for the running function's `this`, which lets a bare name in a
	// script reach a global. On any other object a missing slot stays missing.
	return root_fallback && object.IsSame(this->Register(0)) && this->_root_table.type == SCRT_TABLE &&
		   this->_root_table.Table()->Get(key, result);
}

bool ScrVM::FallBackGet(tagScrObject object, tagScrObject key, ScrObjectPtr &result, bool raw)
{
	// Each case either answers by itself or picks the method table that the last line searches.
	// Raw leaves out metamethods and these method tables, but string indices, class members and
	// delegates are still looked up.
	const ScrObjectPtr *methods = nullptr;
	switch (object.type) {
		case SCRT_BOOL:
		case SCRT_INTEGER:
		case SCRT_FLOAT: methods = &this->_shared_state->_number_default_delegate; break;
		case SCRT_ARRAY: methods = &this->_shared_state->_array_default_delegate; break;
		case SCRT_CLOSURE:
		case SCRT_NATIVECLOSURE: methods = &this->_shared_state->_closure_default_delegate; break;
		case SCRT_GENERATOR: methods = &this->_shared_state->_generator_default_delegate; break;
		case SCRT_THREAD: methods = &this->_shared_state->_thread_default_delegate; break;
		case SCRT_WEAKREF: methods = &this->_shared_state->_weakref_default_delegate; break;

		case SCRT_STRING:
			if (key.IsNumeric()) {
				const std::string_view text = object.String()->View();
				// 64 bits keep std::abs defined for the smallest 32-bit number. Negative indices
				// count from the end: in a text of 5 bytes, -1 becomes 4, the last one.
				const int64_t index = key.ToInteger();
				const int64_t length = static_cast<int64_t>(text.size());
				if (std::abs(index) >= length) return false;
				// A string element is a signed byte value, not a text of one character: the byte
				// 0xE9 gives -23.
				result = int32_t{static_cast<signed char>(text[index < 0 ? index + length : index])};
				return true;
			}
			methods = &this->_shared_state->_string_default_delegate;
			break;

		case SCRT_CLASS: return object.Class()->Get(key, result);

		case SCRT_INSTANCE:
			// The metamethod comes before the default methods, so it also sees the names of those
			// methods and can replace them.
			if (!raw && this->CallMetaMethod(object.Delegable(), SCR_MT_GET, {object, key}, result)) return true;
			methods = &this->_shared_state->_instance_default_delegate;
			break;

		case SCRT_TABLE:
		case SCRT_USERDATA: {
			/* All delegates, then the methods of tables, then the metamethods from the last delegate back. */
			if (const ScrTable *delegate = object.Delegable()->delegate) {
				const ScrTableNode *node = FindInChain(delegate, key);
				if (node != nullptr) {
					result = ScrRealValue(node->value);
					return true;
				}
			}
			if (raw) return false;
			// A userdata has the methods of tables only while it has a delegate; a table has them
			// in either case.
			if (object.type == SCRT_TABLE || HasDelegate(object)) {
				if (this->_shared_state->_table_default_delegate.Table()->Get(key, result)) return true;
			}
			if (!HasDelegate(object)) return false;
			// The search starts at the first delegate, so the object itself is not in the list and
			// gets its own call after the loop. With object -> A -> B and the metamethod in B, the
			// list holds A: the call is made with A as its first argument, and if that fails, the
			// object is tried.
			const scrvector<ScrObjectPtr> owners = FindMetaMethodOwners(this, object.Delegable()->delegate, SCR_MT_GET);
			for (size_t n = owners.size(); n > 0; n--) {
				const ScrObjectPtr &owner = owners[n - 1];
				if (this->CallMetaMethod(owner.Delegable(), SCR_MT_GET, {owner, key}, result)) return true;
			}
			return this->CallMetaMethod(object.Delegable(), SCR_MT_GET, {object, key}, result);
		}

		default: return false;
	}
	return !raw && methods->Table()->Get(key, result);
}

bool ScrVM::Set(tagScrObject object, tagScrObject key, tagScrObject value, bool root_fallback)
{
	// False comes in two kinds: a wrong key type on an array and a type without slots raise an
	// error here, while an array index out of range or a slot not found is left for the caller to
	// report.
	ScrObjectPtr ignored;
	switch (object.type) {
		case SCRT_ARRAY: {
			if (!key.IsNumeric()) {
				this->Raise_Error("indexing %s with %s", GetTypeName(object), GetTypeName(key));
				return false;
			}
			const int32_t index = key.ToInteger();
			if (index < 0 || index >= object.Array()->Size()) return false;
			object.Array()->values[index] = value;
			return true;
		}
		case SCRT_TABLE: {
			// The value is written where the key was found, which may be a delegate: assigning to
			// an inherited slot changes it for all tables that share that delegate. A missing key
			// is not created here; that is the work of NewSlot.
			if (ScrTableNode *node = FindInChain(object.Table(), key)) {
				node->value = value;
				return true;
			}
			// Here the list starts with the table itself, so no further call is needed after the
			// loop, unlike in FallBackGet.
			const scrvector<ScrObjectPtr> owners = FindMetaMethodOwners(this, object.Table(), SCR_MT_SET);
			for (size_t n = owners.size(); n > 0; n--) {
				const ScrObjectPtr &owner = owners[n - 1];
				if (this->CallMetaMethod(owner.Delegable(), SCR_MT_SET, {owner, key, value}, ignored)) return true;
			}
			break;
		}
		case SCRT_INSTANCE:
			// A member that the instance knows is written directly; the metamethod hears only of
			// the others.
			if (object.Instance()->Set(key, value)) return true;
			[[fallthrough]];
		case SCRT_USERDATA:
			if (this->CallMetaMethod(object.Delegable(), SCR_MT_SET, {object, key, value}, ignored)) return true;
			break;
		default: this->Raise_Error("trying to set '%s'", GetTypeName(object)); return false;
	}
	return root_fallback && !key.IsNull() && object.IsSame(this->Register(0)) && this->_root_table.type == SCRT_TABLE &&
		   this->_root_table.Table()->Set(key, value);
}

bool ScrVM::NewSlot(tagScrObject object, tagScrObject key, tagScrObject value, bool is_static)
{
	if (key.IsNull()) {
		this->Raise_Error("null cannot be used as index");
		return false;
	}
	ScrObjectPtr ignored;
	switch (object.type) {
		case SCRT_TABLE: {
			ScrTable *table = object.Table();
			// The metamethod is asked only about keys that the table itself lacks. A key present
			// in a delegate alone still counts as new, while an existing one is overwritten
			// without a call.
			if (table->delegate != nullptr && table->Find(key) == nullptr &&
				this->CallMetaMethod(table, SCR_MT_NEWSLOT, {object, key, value}, ignored)) {
				return true;
			}
			if (table->NewSlot(key, value)) return true;
			this->Raise_GrowthError(table->CountUsed());
			return false;
		}
		case SCRT_INSTANCE:
			// An instance has no way to take new members by itself, so without a metamethod that
			// accepts the slot this is an error.
			if (this->CallMetaMethod(object.Delegable(), SCR_MT_NEWSLOT, {object, key, value}, ignored)) return true;
			this->Raise_Error("class instances do not support the new slot operator");
			return false;
		case SCRT_CLASS:
			if (object.Class()->NewSlot(this->_shared_state, key, value, is_static)) return true;
			// The class refuses for two reasons with one result, so the lock is looked at
			// afterwards to choose the message.
			if (object.Class()->locked) {
				this->Raise_Error("trying to modify a class that has already been instantiated");
			} else {
				const ScrObjectPtr text = this->PrintObjVal(key);
				this->Raise_Error("the property '%s' already exists", text.String()->Text());
			}
			return false;
		default: this->Raise_Error("indexing %s with %s", GetTypeName(object), GetTypeName(key)); return false;
	}
}

bool ScrVM::DeleteSlot(tagScrObject object, tagScrObject key, ScrObjectPtr &result)
{
	if (!object.IsDelegable()) {
		this->Raise_Error("attempt to delete a slot from a %s", GetTypeName(object));
		return false;
	}
	// The metamethod goes first even for a table that has the key. When it succeeds, its return
	// value is the result and the slot is not removed here.
	if (this->CallMetaMethod(object.Delegable(), SCR_MT_DELSLOT, {object, key}, result)) return true;
	if (object.type != SCRT_TABLE) {
		this->Raise_Error("cannot delete a slot from %s", GetTypeName(object));
		return false;
	}
	// The value is fetched before Remove takes the slot away, and held here so that the
	// instruction can still return it.
	ScrObjectPtr value;
	if (!object.Table()->Get(key, value)) {
		this->Raise_IdxError(key);
		return false;
	}
	object.Table()->Remove(key);
	result = std::move(value);
	return true;
}

bool ScrVM::GETPARENT_OP(tagScrObject object, ScrObjectPtr &result)
{
	if (object.type == SCRT_CLASS) {
		result = ScrObjectOrNull(object.Class()->base);
		return true;
	}
	if (object.type == SCRT_TABLE) {
		result = ScrObjectOrNull(object.Table()->delegate);
		return true;
	}
	this->Raise_Error("the %s type doesn't have a parent slot", GetTypeName(object));
	return false;
}

bool ScrVM::DELEGATE_OP(ScrObjectPtr &result, tagScrObject table, tagScrObject delegate)
{
	if (table.type != SCRT_TABLE) {
		this->Raise_Error("delegating a '%s'", GetTypeName(table));
		return false;
	}
	if (!delegate.IsNull() && delegate.type != SCRT_TABLE) {
		this->Raise_Error("using '%s' as delegate", GetTypeName(delegate));
		return false;
	}
	// Null takes the delegate off. Cycles have to be refused because FindInChain and
	// FindMetaMethodOwners follow the chain until it ends and would otherwise loop for ever.
	if (!table.Table()->SetDelegate(delegate.IsNull() ? nullptr : delegate.Table())) {
		this->Raise_Error("delegate cycle detected");
		return false;
	}
	result = table;
	return true;
}

bool ScrVM::GETVARGV_OP(ScrObjectPtr &result, tagScrObject index, const CallInfo &frame)
{
	// A function called without extra arguments also ends here, so the range check below deals
	// with a count of at least 1.
	if (frame._varargs.count == 0) {
		this->Raise_Error("the function doesn't have var args");
		return false;
	}
	if (!index.IsNumeric()) {
		this->Raise_Error("indexing 'vargv' with %s", GetTypeName(index));
		return false;
	}
	const int32_t n = index.ToInteger();
	if (n < 0 || n >= frame._varargs.count) {
		this->Raise_Error("vargv index out of range");
		return false;
	}
	// The extra arguments of the frames share one stack, and base is where this frame's begin:
	// with base 4, index 1 reads element 5.
	result = this->_vararg_stack[frame._varargs.base + n];
	return true;
}

/* ---- Copies, names and texts ---- */

bool ScrVM::Clone(tagScrObject object, ScrObjectPtr &result)
{
	switch (object.type) {
		case SCRT_ARRAY: {
			ScrArray *copy = ScrArray::Create(this->_shared_state);
			result = copy;
			this->_shared_state->_account.Charge(object.Array()->Size());
			this->_shared_state->_account.Delay(object.Array()->Size()); // the elements may lie far apart
			// The copy is shallow: tables or arrays among the elements are shared with the
			// original. For types that cannot be cloned the function returns false without raising
			// an error.
			copy->values = object.Array()->values;
			return true;
		}
		case SCRT_TABLE:
		case SCRT_INSTANCE: {
			ScrObjectPtr copy, ignored;
			if (object.type == SCRT_TABLE) {
				copy = object.Table()->Clone();
			} else {
				copy = object.Instance()->Clone();
			}
			// The copy is the first argument and the original the second, so the metamethod can
			// adjust the copy. Its outcome is not used: a type without the metamethod is cloned
			// just the same.
			this->CallMetaMethod(copy.Delegable(), SCR_MT_CLONED, {copy, object}, ignored);
			result = std::move(copy);
			return true;
		}
		default: return false;
	}
}

bool ScrVM::TypeOf(tagScrObject object, ScrObjectPtr &result)
{
	// Whatever the metamethod returns is the result, even if it is not a string.
	if (object.IsDelegable() && this->CallMetaMethod(object.Delegable(), SCR_MT_TYPEOF, {object}, result)) return true;
	result = ScrString::Create(this->_shared_state, GetTypeName(object));
	return true;
}

/** A value as a text, which lies in a string (`told` then keeps the one that an object gave) or in the buffer. */
std::string_view ScrVM::TextOf(const tagScrObject &value, char (&buffer)[64], ScrObjectPtr &told)
{
	// Depending on the type, the view lies in the value's own string, in `told`, in the buffer or
	// in a literal. The caller must keep value, told and buffer alive and unchanged for as long as
	// it uses the view.
	switch (value.type) {
		case SCRT_STRING: return value.String()->View();
		case SCRT_BOOL: return value.Bool() ? "true" : "false";
		case SCRT_INTEGER: return {buffer, std::to_chars(buffer, std::end(buffer), value.Integer()).ptr};
		case SCRT_FLOAT: return ScrFormatFloat(buffer, value.Float(), 6);
		default: break;
	}
	// A metamethod that fails or returns something other than a string is passed over, and the
	// text is made from the type name and a number. That number comes from ScrOrderOf, by which
	// ObjCmp also orders such objects.
	if (value.IsDelegable() && this->CallMetaMethod(value.Delegable(), SCR_MT_TOSTRING, {value}, told) &&
		told.type == SCRT_STRING) {
		return told.String()->View();
	}
	const int32_t length = std::snprintf(buffer, sizeof(buffer), "(%s : 0x%08llx)", GetTypeName(value),
		static_cast<unsigned long long>(ScrOrderOf(value)));
	return {buffer, static_cast<size_t>(length)};
}

void ScrVM::ToString(tagScrObject object, ScrObjectPtr &result)
{
	if (object.type == SCRT_STRING) {
		result = object;
		return;
	}
	char buffer[64];
	ScrObjectPtr told;
	result = ScrString::Create(this->_shared_state, this->TextOf(object, buffer, told));
}

/** The text of two pieces. */
inline bool ScrVM::Join(std::string_view first, std::string_view second, ScrObjectPtr &result)
{
	// Both limits are tested before anything is built, so a refused text costs no memory and
	// leaves the result as it was. The length limit decides the message when both are exceeded.
	const size_t length = first.size() + second.size();
	if (length > SCR_MAX_STRING_LENGTH || !this->_shared_state->_account.CanTake(length)) {
		this->Raise_Error(length > SCR_MAX_STRING_LENGTH ? SCR_ERROR_STRING_LENGTH : SCR_ERROR_MEMORY);
		return false;
	}
	result = this->_shared_state->_string_table.Add(this->_shared_state, first, second);
	return true;
}

bool ScrVM::StringCat(tagScrObject left, tagScrObject right, ScrObjectPtr &result)
{
	if (left.type == SCRT_STRING && right.type == SCRT_STRING) {
		return this->Join(left.String()->View(), right.String()->View(), result);
	}
	char buffers[2][64];
	// The two short cuts cover pairs that need no metamethod, and spare the setup for the general
	// case.
	if (left.type == SCRT_STRING && right.type == SCRT_INTEGER) {
		const char *end = std::to_chars(buffers[0], std::end(buffers[0]), right.Integer()).ptr;
		return this->Join(left.String()->View(), {buffers[0], end}, result);
	}
	// Two buffers and two holders are needed because both views must last until Join has read
	// them. The left text is made in a statement of its own, so a metamethod of the left operand
	// runs before one of the right.
	ScrObjectPtr told[2];
	const std::string_view first = this->TextOf(left, buffers[0], told[0]);
	return this->Join(first, this->TextOf(right, buffers[1], told[1]), result);
}

/* ---- Comparison ---- */

bool ScrVM::ObjCmp(tagScrObject left, tagScrObject right, int32_t &result)
{
	// Only the sign of the result counts: a string comparison or a metamethod may give any
	// integer. False means that an error has been raised and the result is not set.
	if (left.type == right.type) {
		if (left.word == right.word) {
			result = 0;
			return true;
		}
		switch (left.type) {
			case SCRT_INTEGER: result = Order(left.Integer() < right.Integer()); return true;
			case SCRT_FLOAT: result = Order(left.Float() < right.Float()); return true;
			case SCRT_STRING:
				this->_shared_state->_account.Charge(left.String()->length / 16);
				result = left.String()->View().compare(right.String()->View());
				return true;
			case SCRT_TABLE:
			case SCRT_USERDATA:
			case SCRT_INSTANCE: {
				ScrObjectPtr order;
				// Without a usable metamethod the case is left, and the objects are ordered by
				// ScrOrderOf below, so comparing two tables is not an error.
				if (!this->CallMetaMethod(left.Delegable(), SCR_MT_CMP, {left, right}, order)) break;
				if (order.type != SCRT_INTEGER) {
					this->Raise_CompareError(left, right);
					return false;
				}
				result = order.Integer();
				return true;
			}
			default: break;
		}
		result = Order(ScrOrderOf(left) < ScrOrderOf(right));
		return true;
	}
	if (left.IsNumeric() && right.IsNumeric()) {
		// Mixed numbers are compared as floats, whose 24 bits of precision can make different
		// values equal: the integer 16777217 equals the float 16777216.0.
		const float a = left.ToFloat(), b = right.ToFloat();
		result = a == b ? 0 : Order(a < b);
		return true;
	}
	// Null is less than any value of another type. Two nulls have the same type and were settled
	// above.
	if (left.IsNull() || right.IsNull()) {
		result = Order(left.IsNull());
		return true;
	}
	this->Raise_CompareError(left, right);
	return false;
}

bool ScrVM::IsEqual(tagScrObject left, tagScrObject right, bool &result)
{
	// Unlike ObjCmp, this asks no metamethod and raises no error: two instances whose metamethod
	// would compare as 0 are still unequal here. Values of different types are equal only if both
	// are numbers, as 1 and 1.0 are.
	if (left.type == right.type) {
		result = left.word == right.word;
	} else {
		result = left.IsNumeric() && right.IsNumeric() && left.ToFloat() == right.ToFloat();
	}
	return true;
}

bool ScrVM::CMP_OP(CmpOP code, tagScrObject left, tagScrObject right, ScrObjectPtr &result)
{
	// Has no value until ObjCmp succeeds, so it must not be read before that check. The operators
	// then test its sign alone.
	int32_t order;
	if (!this->ObjCmp(left, right, order)) return false;
	switch (code) {
		case CMP_GREATER: result = order > 0; return true;
		case CMP_GREATER_EQUAL: result = order >= 0; return true;
		case CMP_LESS: result = order < 0; return true;
		case CMP_LESS_EQUAL: result = order <= 0; return true;
	}
	return false;
}

/* ---- Arithmetic ---- */

bool ScrVM::ARITH_OP(char op, ScrObjectPtr &result, tagScrObject left, tagScrObject right)
{
	if (left.type == SCRT_INTEGER && right.type == SCRT_INTEGER) {
		const int32_t a = left.Integer(), b = right.Integer();
		switch (op) {
			// Signed overflow is undefined in C++, so these three operators work on unsigned
			// numbers and wrap: 2147483647 + 1 gives -2147483648.
			case '+': result = static_cast<int32_t>(static_cast<uint32_t>(a) + static_cast<uint32_t>(b)); return true;
			case '-': result = static_cast<int32_t>(static_cast<uint32_t>(a) - static_cast<uint32_t>(b)); return true;
			case '*': result = static_cast<int32_t>(static_cast<uint32_t>(a) * static_cast<uint32_t>(b)); return true;
			case '/':
			case '%':
				// Integer division by zero would be undefined and has to be stopped here. The
				// float branch needs no such check, since there the result is an infinity or nan.
				if (b == 0) {
					this->Raise_Error(op == '/' ? "division by zero" : "modulo by zero");
					return false;
				}
				result = op == '/' ? Divide(a, b) : Modulo(a, b);
				return true;
			default: break;
		}
	} else if (left.IsNumeric() && right.IsNumeric()) {
		const float a = left.ToFloat(), b = right.ToFloat();
		switch (op) {
			case '+': result = a + b; return true;
			case '-': result = a - b; return true;
			case '*': result = a * b; return true;
			case '/': result = a / b; return true;
			case '%':
				result = static_cast<float>(std::fmod(static_cast<double>(a), static_cast<double>(b)));
				return true;
			default: break;
		}
	} else if (op == '+' && (left.type == SCRT_STRING || right.type == SCRT_STRING)) {
		// A string on either side turns `+` into joining, before any metamethod for addition is
		// considered: "a" + 1 gives "a1", and a table plus a string joins the table's text.
		return this->StringCat(left, right, result);
	} else if (this->ArithMetaMethod(op, left, right, result)) {
		return true;
	}
	this->Raise_Error("arith op %c on between '%s' and '%s'", op, GetTypeName(left), GetTypeName(right));
	return false;
}

bool ScrVM::ArithMetaMethod(char op, tagScrObject left, tagScrObject right, ScrObjectPtr &result)
{
	// Only the left operand is asked, so an object on the right of a number does not get a say and
	// ARITH_OP raises its error. The operands are passed in their written order, which matters for
	// `-`, `/` and `%`.
	if (!left.IsDelegable()) return false;
	ScrMetaMethod metamethod;
	switch (op) {
		case '+': metamethod = SCR_MT_ADD; break;
		case '-': metamethod = SCR_MT_SUB; break;
		case '*': metamethod = SCR_MT_MUL; break;
		case '/': metamethod = SCR_MT_DIV; break;
		case '%': metamethod = SCR_MT_MODULO; break;
		default: return false;
	}
	return this->CallMetaMethod(left.Delegable(), metamethod, {left, right}, result);
}

bool ScrVM::BW_OP(ScrBitwiseOp op, ScrObjectPtr &result, tagScrObject left, tagScrObject right)
{
	if (left.type != SCRT_INTEGER || right.type != SCRT_INTEGER) {
		this->Raise_Error("bitwise op between '%s' and '%s'", GetTypeName(left), GetTypeName(right));
		return false;
	}
	const int32_t a = left.Integer(), b = right.Integer();
	const uint32_t bits = static_cast<uint32_t>(a);
	// Keeps the count within 0 to 31, as C++ leaves larger or negative shifts of 32-bit numbers
	// undefined: 33 shifts by 1, and -1 by 31.
	const int32_t shift = b & 31;
	switch (op) {
		case BW_AND: result = a & b; return true;
		case BW_OR: result = a | b; return true;
		case BW_XOR: result = a ^ b; return true;
		case BW_SHIFT_LEFT: result = static_cast<int32_t>(bits << shift); return true;
		// This shift keeps the sign and the unsigned one below fills with zeros: -8 >> 1 is -4,
		// while -8 >>> 1 is 2147483644.
		case BW_SHIFT_RIGHT: result = a >> shift; return true;
		case BW_USHIFT_RIGHT: result = static_cast<int32_t>(bits >> shift); return true;
	}
	this->Raise_Error("internal vm error bitwise op failed");
	return false;
}

bool ScrVM::NEG_OP(ScrObjectPtr &result, tagScrObject operand)
{
	switch (operand.type) {
		// Negating the unsigned form avoids overflow; -2147483648 stays as it is.
		case SCRT_INTEGER: result = static_cast<int32_t>(-static_cast<uint32_t>(operand.Integer())); return true;
		case SCRT_FLOAT: result = -operand.Float(); return true;
		default: break;
	}
	if (operand.IsDelegable() && this->CallMetaMethod(operand.Delegable(), SCR_MT_UNM, {operand}, result)) return true;
	this->Raise_Error("attempt to negate a %s", GetTypeName(operand));
	return false;
}

bool ScrVM::LOCAL_INC(char op, int32_t target, int32_t local, tagScrObject increment)
{
	// The sum goes into a local first, so a failure leaves both registers unchanged. The registers
	// are then looked up again by number, so no reference to them has to survive a metamethod.
	ScrObjectPtr value;
	if (!this->ARITH_OP(op, value, this->Register(local), increment)) return false;
	this->Register(target) = value;
	this->Register(local) = std::move(value);
	return true;
}

bool ScrVM::PLOCAL_INC(char op, int32_t target, int32_t local, tagScrObject increment)
{
	ScrObjectPtr value;
	if (!this->ARITH_OP(op, value, this->Register(local), increment)) return false;
	// With 5 in the local and an increment of 1, the local becomes 6 and the target 5. If both are
	// the same register, it ends with the old value, 5.
	ScrObjectPtr old = std::exchange(this->Register(local), std::move(value));
	this->Register(target) = std::move(old); // the last to be written, for it may be the same register
	return true;
}

bool ScrVM::DerefInc(
	char op, ScrObjectPtr &target, tagScrObject object, tagScrObject key, tagScrObject increment, bool postfix)
{
	// The slot is read and written through Get and Set, both with the root fallback, so delegates,
	// metamethods and globals work as in plain access. With a slot of 5 and an increment of 2, the
	// slot is given 7, and the target gets 5 for postfix or 7 otherwise.
	ScrObjectPtr old, value;
	if (!this->Get(object, key, old, false, true)) {
		this->Raise_IdxError(key);
		return false;
	}
	if (!this->ARITH_OP(op, value, old, increment)) return false;
	this->Set(object, key, value, true);
	target = std::move(postfix ? old : value);
	return true;
}

/* ---- Functions and classes ---- */

bool ScrVM::CLOSURE_OP(ScrObjectPtr &target, ScrFunctionProto *function)
{
	ScrClosure *closure = ScrClosure::Create(this->_shared_state, function);
	// Holds the closure while lookups below may run script code. The target is set at the very
	// end, so a failed lookup leaves it untouched.
	const ScrObjectPtr held = closure;
	this->_shared_state->_account.Charge(function->outer_values.size());
	closure->outer_values.reserve(function->outer_values.size());
	for (const ScrOuterVar &outer : function->outer_values) {
		ScrObjectPtr value;
		switch (outer.kind) {
			// Outer values are copied when the closure is made; a later assignment to the local
			// does not reach the closure.
			case OUTER_FROM_LOCAL: value = this->Register(outer.source.Integer()); break;
			case OUTER_BY_NAME:
				// The name is looked up in the current `this`, then among the globals. A name that
				// is not found by now is an error, even if the closure would never be called.
				if (!this->Get(this->Register(0), outer.source, value, false, true)) {
					this->Raise_IdxError(outer.source);
					return false;
				}
				break;
			case OUTER_FROM_OUTER: {
				const scrvector<ScrObjectPtr> &values = this->_current_frame->_closure.Closure()->outer_values;
				const size_t index = static_cast<size_t>(outer.source.Integer());
				// An index beyond the list leaves null, which is still appended below, so that the
				// values after it keep the positions by which OP_LOAD_OUTER finds them.
				if (index < values.size()) value = values[index];
				break;
			}
		}
		closure->outer_values.push_back(std::move(value));
	}
	closure->default_params.reserve(function->default_params.size());
	// The defaults were computed into registers before this instruction, so they are fixed once
	// per closure and not evaluated again at each call.
	for (const int32_t position : function->default_params) closure->default_params.push_back(this->Register(position));
	target = held;
	return true;
}

bool ScrVM::CLASS_OP(ScrObjectPtr &target, int32_t base_register, int32_t attributes_register)
{
	ScrClass *base = nullptr;
	// The two operands mark absence differently: -1 for the base, 255 for the attributes.
	if (base_register != -1) {
		const ScrObjectPtr &value = this->Register(base_register);
		if (value.type != SCRT_CLASS) {
			this->Raise_Error("trying to inherit from a %s", GetTypeName(value));
			return false;
		}
		base = value.Class();
	}
	const ScrObjectPtr attributes =
		attributes_register == SCR_NO_REGISTER ? _null_ : this->Register(attributes_register);
	ScrClass *new_class = ScrClass::Create(this->_shared_state, base);
	const ScrObjectPtr held = new_class;

	// Nothing but the base has contributed to the new class at this point, so a metamethod found
	// here is an inherited one. It runs before the class body adds members.
	const ScrObjectPtr inherited = new_class->metamethods[SCR_MT_INHERITED];
	if (!inherited.IsNull()) {
		ScrObjectPtr ignored;
		this->Push(held);
		this->Push(attributes);
		// The class is passed as `this` and the attributes as the one argument. With the top at 10
		// they lie at 10 and 11, the top becomes 12, and the call starts at 12 - 2 = 10. The
		// return value is dropped.
		this->Call(inherited, 2, this->_stack_top - 2, ignored, false, false);
		this->Pop(2);
	}
	new_class->attributes = attributes;
	target = held;
	return true;
}

/* ---- Iteration ---- */

bool ScrVM::FOREACH_OP(tagScrObject container, ScrObjectPtr &key, ScrObjectPtr &value, ScrObjectPtr &state,
	int32_t key_register, int32_t exit, int32_t &jump)
{
	// The jump tells the loop what happened: 1 skips the check that follows and enters the body,
	// exit leaves the loop, and 0 runs OP_FOREACH_CHECK. That check jumps by B - 1 because it
	// stands one instruction later: from 10 with B = 5 the target is 16, and from 11 with 4 it is
	// 16 too.
	int32_t next;
	switch (container.type) {
		case SCRT_STRING: next = container.String()->Next(state, key, value); break;
		case SCRT_TABLE: next = container.Table()->Next(false, state, key, value); break;
		case SCRT_CLASS: next = container.Class()->Next(state, key, value); break;
		case SCRT_ARRAY: {
			const int32_t index = TranslateIndex(state);
			next = -1;
			// The size is read anew at each step, so elements appended during the loop are visited
			// too, and an array that shrinks ends it early.
			if (index < 0 || index >= container.Array()->Size()) break;
			key = index;
			value = ScrRealValue(container.Array()->values[index]);
			next = index + 1;
			break;
		}
		case SCRT_GENERATOR: {
			ScrGenerator *generator = container.Generator();
			if (generator->state == GENERATOR_DEAD) {
				jump = exit;
				return true;
			}
			if (generator->state == GENERATOR_RUNNING) {
				this->Raise_Error("cannot iterate %s", GetTypeName(container));
				return false;
			}
			// For a generator the state is the position last given out, not the next one as for
			// arrays. It is no integer at first, which gives 0, then 1, 2 and so on; the position
			// serves as the key.
			const int32_t position = state.type == SCRT_INTEGER ? state.Integer() + 1 : 0;
			key = position;
			state = position;
			// Whether the generator yields another value or ends is known only after it has run,
			// so the next instruction must be the check for a dead one.
			jump = 0;
			// The value goes straight to the register after the key, where the loop expects it.
			// Key, state and jump are set before this, so that nothing here touches the registers
			// once the generator has run.
			return generator->Resume(this, key_register + 1);
		}
		case SCRT_USERDATA:
		case SCRT_INSTANCE: {
			if (!HasDelegate(container)) {
				this->Raise_Error("cannot iterate %s", GetTypeName(container));
				return false;
			}
			ScrObjectPtr index;
			// The metamethod gets the state, which is the index it returned last time, and returns
			// the next one. Null ends the loop, so null cannot serve as an index.
			if (!this->CallMetaMethod(container.Delegable(), SCR_MT_NEXTI, {container, state}, index)) {
				this->Raise_Error("_nexti failed");
				return false;
			}
			key = index;
			state = index;
			jump = exit;
			if (index.IsNull()) return true;
			// The root table is left out, so an index unknown to the container is reported and not
			// answered by a global of that name.
			if (!this->Get(container, index, value, false, false)) {
				this->Raise_Error("_nexti returned an invalid idx");
				return false;
			}
			jump = 1;
			return true;
		}
		default: this->Raise_Error("cannot iterate %s", GetTypeName(container)); return false;
	}
	// At the end the state is left as it was. -1 stands for "no more elements", while any other
	// number is where the next step goes on.
	if (next != -1) state = next;
	jump = next != -1 ? 1 : exit;
	return true;
}
