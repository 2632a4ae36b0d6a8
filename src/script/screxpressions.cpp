/**
 * Expressions, as the compiler reads them.
 */
#include <algorithm>
#include <iterator>

#include "script/scrcompiler.h"
#include "script/scrtable.h"

namespace {

// Turns expressions into instructions in a single pass, without a syntax tree: the parsing methods
// emit code as they read tokens. Values travel as register numbers on the function's target stack,
// where an operator pops its operands and pushes its result, so a finished Expression leaves one
// register behind. Control descends from Expression through LogicalOrExp, LogicalAndExp and
// BinaryExp to PrefixedExpr and Factor, which start over for brackets, indexes and arguments. The
// top of expression_infos tells what was read last, so that an assignment, call or step knows
// whether a single register or an object and a key are waiting.
struct BinaryOperator {
	int32_t token;
	int32_t binding; ///< the higher, the tighter
	ScrOpcode opcode;
	uint8_t code; ///< what the instruction carries in D
};

// Equality and ordering share level 4, so a == b < c groups as (a == b) < c, while a & b == c
// groups as a & (b == c). The tokens for "and" and "or" are absent on purpose: BinaryExp stops at
// them and leaves them to the methods that can jump over the right side.
constexpr BinaryOperator BINARY_OPERATORS[] = {
	// token, binding, opcode, code
	{TOK_IN, 0, OP_EXISTS, 0},
	{TOK_INSTANCEOF, 0, OP_INSTANCEOF, 0},
	{'|', 1, OP_BITWISE, BW_OR},
	{'^', 2, OP_BITWISE, BW_XOR},
	{'&', 3, OP_BITWISE, BW_AND},
	{TOK_EQUAL, 4, OP_EQ, 0},
	{TOK_NOT_EQUAL, 4, OP_NE, 0},
	{'<', 4, OP_COMPARE, CMP_LESS},
	{TOK_LESS_EQUAL, 4, OP_COMPARE, CMP_LESS_EQUAL},
	{'>', 4, OP_COMPARE, CMP_GREATER},
	{TOK_GREATER_EQUAL, 4, OP_COMPARE, CMP_GREATER_EQUAL},
	{TOK_SHIFT_LEFT, 5, OP_BITWISE, BW_SHIFT_LEFT},
	{TOK_SHIFT_RIGHT, 5, OP_BITWISE, BW_SHIFT_RIGHT},
	{TOK_USHIFT_RIGHT, 5, OP_BITWISE, BW_USHIFT_RIGHT},
	{'+', 6, OP_ARITH, '+'},
	{'-', 6, OP_ARITH, '-'},
	{'*', 7, OP_ARITH, '*'},
	{'/', 7, OP_ARITH, '/'},
	{'%', 7, OP_ARITH, '%'},
};

// The pointer leads into the constant table, so it stays valid and must not be freed. Null means
// that the token ends a chain of binary operators.
const BinaryOperator *FindBinaryOperator(int32_t token)
{
	const BinaryOperator *found = std::ranges::find(BINARY_OPERATORS, token, &BinaryOperator::token);
	return found == std::end(BINARY_OPERATORS) ? nullptr : found;
}

/** The operator that an assignment such as += applies first; 0 for any other token. */
char CompoundOperator(int32_t token)
{
	switch (token) {
		case TOK_PLUS_ASSIGN: return '+';
		case TOK_MINUS_ASSIGN: return '-';
		case TOK_MUL_ASSIGN: return '*';
		case TOK_DIV_ASSIGN: return '/';
		case TOK_MOD_ASSIGN: return '%';
		default: return 0;
	}
}

// Expression and NeedGet both ask this and have to agree: NeedGet leaves a member unread because
// Expression is about to assign to it. A token known to one alone would leave an object and a key
// where a value is expected, or the reverse.
bool IsAssignment(int32_t token) { return token == '=' || token == TOK_NEW_SLOT || CompoundOperator(token) != 0; }

} // namespace

// The register of each expression before a comma is dropped, so a, b leaves the value of b alone.
void ScrCompiler::CommaExpr()
{
	this->Expression();
	while (this->Accept(',')) {
		this->function->PopTarget();
		this->Expression();
	}
}

void ScrCompiler::Expression()
{
	const NestingScope nesting(*this);
	// A fresh entry keeps an inner expression, such as an index or an argument, from overwriting
	// what the outer one knows about its own place.
	this->expression_infos.emplace_back();
	this->LogicalOrExp();
	if (IsAssignment(this->token)) {
		this->Assignment();
	} else if (this->token == '?') {
		this->Conditional();
	}
	this->expression_infos.pop_back();
}

void ScrCompiler::Assignment()
{
	// A copy, since the right side pushes entries of its own on the same stack. The token is saved
	// too, because Lex replaces it.
	const ScrExprInfo place = this->expression_infos.back();
	const int32_t token = this->token;
	if (place.lvalue == LVALUE_NONE) this->Error("can't assign expression");
	this->Lex();
	// The right side is a whole Expression, which makes assignment group to the right: a = b = 3
	// stores 3 in b first, then b in a.
	this->Expression();

	if (const char op = CompoundOperator(token); op != 0) {
		const int32_t value = this->function->PopTarget();
		const int32_t operand = this->function->PopTarget();
		if (place.lvalue == LVALUE_FIELD) {
			const int32_t object = this->function->PopTarget();
			// Four values have to fit beside the result, so object and value share one operand:
			// object 2 and value 5 give 0x20005. The value must therefore fit in the low 16 bits.
			this->Emit(OP_COMPOUND_ARITH, object << 16 | value, operand, op);
		} else {
			this->Emit(OP_COMPOUND_ARITH_LOCAL, operand, value, op);
		}
		return;
	}

	if (place.readonly) this->Error("free variables cannot be modified");
	if (place.lvalue == LVALUE_FIELD) return this->SetMember(token == '=' ? OP_SET : OP_NEW_SLOT);
	if (token == TOK_NEW_SLOT) this->Error("can't 'create' a local slot");
	const int32_t value = this->function->PopTarget();
	// Only the value has been popped. The variable's own register stays on top, both as
	// destination and as the result of the whole assignment.
	this->function->AddInstruction(OP_MOVE, this->function->TopTarget(), value);
}

void ScrCompiler::Conditional()
{
	this->Lex();
	const int32_t otherwise = this->Jump(OP_JUMP_IF_FALSE, this->function->PopTarget());
	// Both branches must deliver into the same register, as the code after them can't tell which
	// one ran. It is reserved before either is compiled, and each MoveTo brings that branch's
	// result into it.
	const int32_t target = this->function->PushTarget();
	this->Expression();
	this->MoveTo(target);
	const int32_t end = this->Jump(OP_JUMP);
	// The false jump lands behind the jump that ends the first branch; landing before it would
	// skip the second branch in both cases.
	this->LandHere(otherwise);
	this->Expect(':');
	this->Expression();
	this->MoveTo(target);
	this->LandHere(end);
	this->function->SnoozeOpt();
}

void ScrCompiler::LogicalOrExp()
{
	this->LogicalAndExp();
	if (this->token == TOK_OR) this->ShortCircuit(OP_OR, &ScrCompiler::LogicalOrExp);
}

void ScrCompiler::LogicalAndExp()
{
	this->BinaryExp(0);
	if (this->token == TOK_AND) this->ShortCircuit(OP_AND, &ScrCompiler::LogicalAndExp);
}

/** An operator that evaluates its right side only when the left one doesn't decide. */
void ScrCompiler::ShortCircuit(ScrOpcode opcode, void (ScrCompiler::*right_side)())
{
	const NestingScope nesting(*this);
	const int32_t left = this->function->PopTarget();
	const int32_t target = this->function->PushTarget();
	// The third argument is a placeholder for the jump, settled by LandHere once the length of the
	// right side is known.
	this->function->AddInstruction(opcode, target, 0, left);
	const int32_t jump = this->function->GetCurrentPos();
	// A temporary gets its own register back from PushTarget, but a local variable's register
	// differs from the target and its value has to be copied.
	if (left != target) this->function->AddInstruction(OP_MOVE, target, left);

	this->Lex();
	(this->*right_side)();
	this->function->SnoozeOpt();
	this->MoveTo(target);
	this->function->SnoozeOpt();
	this->LandHere(jump);
}

/** A chain of operators that bind at least so tightly. */
void ScrCompiler::BinaryExp(int32_t loosest)
{
	this->PrefixedExpr();
	for (;;) {
		const BinaryOperator *op = FindBinaryOperator(this->token);
		if (op == nullptr || op->binding < loosest) return;
		this->Lex();
		// The + 1 makes equal operators group to the left: in a - b - c the right side of the
		// first - needs 7, stops at the second - with its 6, and a - b is emitted before c is
		// read.
		this->BinaryExp(op->binding + 1);
		const int32_t right = this->function->PopTarget();
		const int32_t left = this->function->PopTarget();
		// The right operand goes first and the left one second, for every operator in the table.
		this->Emit(op->opcode, right, left, op->code);
	}
}

/** A factor with all that is applied to it: members, indexes, calls and a final ++ or --. */
void ScrCompiler::PrefixedExpr()
{
	this->Factor();
	for (;;) {
		switch (this->token) {
			case '.': this->MemberAccess(); break;
			case '[': this->IndexAccess(); break;
			case '(': this->Call(); break;
			case TOK_INCREMENT:
			case TOK_DECREMENT: {
				const ScrExprInfo place = this->expression_infos.back();
				/* At the start of a line it belongs to what follows. */
				if (place.lvalue == LVALUE_NONE || this->IsAfterNewline()) return;
				const int32_t token = this->token;
				this->Lex();
				this->EmitStep(token, place, OP_POST_INC, OP_POST_INC_LOCAL);
				// The result is a value and no longer a place, so a++ = 1 is refused.
				this->expression_infos.back().lvalue = LVALUE_NONE;
				return;
			}
			default: return;
		}
	}
}

// Reads the operand of delete or of a leading ++ or --. With no_get set, a final member stays on
// the target stack as object and key instead of being replaced by its value; the caller has to pop
// both when the returned lvalue is LVALUE_FIELD.
ScrExprInfo ScrCompiler::PlaceExpr()
{
	const NestingScope nesting(*this);
	this->expression_infos.push_back({.no_get = true});
	this->PrefixedExpr();
	const ScrExprInfo place = this->expression_infos.back();
	this->expression_infos.pop_back();
	return place;
}

/* ---- Members and calls ---- */

/** Whether the member just named is to be read: it isn't when it is assigned to, called or changed. */
bool ScrCompiler::NeedGet() const
{
	if (this->token == '(' || IsAssignment(this->token)) return false;
	// The newline test mirrors the one in PrefixedExpr: a step on the next line isn't applied to
	// this member, so it is no reason to leave it unread.
	if ((this->token == TOK_INCREMENT || this->token == TOK_DECREMENT) && !this->IsAfterNewline()) return false;
	// Even under no_get the members along the way are read. In delete a.b.c both a and b are
	// followed by a dot and fetched, and only c stays unread.
	return !this->expression_infos.back().no_get || this->token == '.' || this->token == '[';
}

/** Replaces an object and a key by the value. */
void ScrCompiler::GetMember()
{
	const int32_t key = this->function->PopTarget();
	const int32_t object = this->function->PopTarget();
	this->Emit(OP_GET, object, key);
}

/** Replaces an object, a key and a value by the value, once it is stored. */
void ScrCompiler::SetMember(ScrOpcode opcode)
{
	const int32_t value = this->function->PopTarget();
	const int32_t key = this->function->PopTarget();
	const int32_t object = this->function->PopTarget();
	this->Emit(opcode, object, key, value);
}

/** Object and key lie on the target stack: reads the member or leaves it as a place. */
void ScrCompiler::FinishMember()
{
	if (this->NeedGet()) this->GetMember();
	// Set even when the member was read. That does no harm in a chain, as a call or an assignment
	// looks at this mark only after tokens for which NeedGet has left object and key in place.
	this->expression_infos.back().lvalue = LVALUE_FIELD;
	// A captured variable can't be assigned, but its members can: the mark from x must not carry
	// over to x.y = 1.
	this->expression_infos.back().readonly = false;
}

void ScrCompiler::MemberAccess()
{
	this->Lex();
	if (this->Accept(TOK_PARENT)) {
		// NeedGet also says no before a call and under delete or a step, so those end in this
		// error as well.
		if (!this->NeedGet()) this->Error("parent cannot be set");
		this->Emit(OP_GET_PARENT, this->function->PopTarget());
		this->expression_infos.back().lvalue = LVALUE_NONE;
		return;
	}
	// The name must be consumed before FinishMember, since NeedGet decides by the token after it.
	// IndexAccess takes its closing bracket first for the same reason.
	this->LoadConstant(this->Expect(TOK_IDENTIFIER));
	this->FinishMember();
}

void ScrCompiler::IndexAccess()
{
	// In a table, a line that starts with [key] = would otherwise be read as an index into the
	// value on the line before.
	if (this->IsAfterNewline()) this->Error("cannot brake deref/or comma needed after [exp]=exp slot declaration");
	this->Lex();
	this->Expression();
	this->Expect(']');
	this->FinishMember();
}

void ScrCompiler::Call()
{
	// A member is called with its object as `this`; the key and object make way for function and
	// self. Any other callee is already on the stack and gets the caller's own `this`, copied from
	// register 0.
	if (this->expression_infos.back().lvalue == LVALUE_FIELD) {
		const int32_t key = this->function->PopTarget();
		const int32_t object = this->function->PopTarget();
		const int32_t function = this->function->PushTarget();
		const int32_t self = this->function->PushTarget();
		this->function->AddInstruction(OP_PREP_CALL, function, key, object, self);
	} else {
		this->Emit(OP_MOVE, 0);
	}
	this->expression_infos.back().lvalue = LVALUE_NONE;
	this->Lex();
	this->FunctionCallArgs();
}

/** The function and its `this` lie on the target stack. */
void ScrCompiler::FunctionCallArgs()
{
	// Starts at 1 because `this` counts as an argument: f(a, b) is emitted with a count of 3.
	int32_t count = 1;
	for (; this->token != ')'; count++) {
		this->Expression();
		// The call names only the register of `this` and a count, so the arguments must sit in the
		// registers right after it. A local variable stands on the stack under its own register
		// and has to be copied into line.
		this->MoveLocalToTemporary();
		if (this->Accept(',') && this->token == ')') this->Error("expression expected, found ')'");
	}
	this->Lex();

	for (int32_t i = 1; i < count; i++) this->function->PopTarget();
	const int32_t self = this->function->PopTarget();
	const int32_t function = this->function->PopTarget();
	this->Emit(OP_CALL, function, self, count);
}

/* ---- Factors ---- */

void ScrCompiler::Factor()
{
	// Brackets leave this as it is, because the expression inside them works on its own entry. So
	// (a) = 1 is refused, and (a.b)() is called without a as its `this`.
	this->expression_infos.back().lvalue = LVALUE_NONE;
	switch (this->token) {
		case TOK_STRING_LITERAL:
		case TOK_INTEGER:
		case TOK_FLOAT: this->LoadConstant(this->Expect(this->token)); break;
		case TOK_TRUE:
		case TOK_FALSE:
			this->Emit(OP_LOAD_BOOL, this->token == TOK_TRUE);
			this->Lex();
			break;
		case TOK_NULL:
			this->Emit(OP_LOAD_NULLS, 1);
			this->Lex();
			break;
		case TOK_VARGC:
			this->Emit(OP_VARARG_COUNT);
			this->Lex();
			break;
		case TOK_VARGV:
			this->Lex();
			this->Expect('[');
			this->Expression();
			this->Expect(']');
			this->Emit(OP_GET_VARARG, this->function->PopTarget());
			break;
		case TOK_PARENT:
			this->Emit(OP_GET_PARENT, 0);
			this->Lex();
			break;
		case TOK_DOUBLE_COLON:
			this->Emit(OP_LOAD_ROOT);
			// Nothing is lexed here: the loop in PrefixedExpr sees a dot, and MemberAccess then
			// reads the name that follows the colons.
			this->token = '.'; // a member of the root table follows
			break;
		case TOK_IDENTIFIER:
		case TOK_THIS:
		case TOK_CONSTRUCTOR: this->NameExp(); break;
		case '[': this->ArrayExp(); break;
		case '{': this->TableExp('}'); break;
		case TOK_FUNCTION:
			this->Lex();
			this->Expect('(');
			this->FunctionExp({});
			break;
		case TOK_CLASS:
			this->Lex();
			this->ClassExp();
			break;
		case TOK_DELEGATE: this->DelegateExp(); break;
		case TOK_DELETE: this->DeleteExp(); break;
		case '-': this->UnaryOP(OP_NEG); break;
		case '!': this->UnaryOP(OP_NOT); break;
		case '~': this->UnaryOP(OP_BITWISE_NOT); break;
		case TOK_TYPEOF: this->UnaryOP(OP_TYPEOF); break;
		case TOK_CLONE: this->UnaryOP(OP_CLONE); break;
		case TOK_RESUME: this->UnaryOP(OP_RESUME); break;
		case TOK_INCREMENT:
		case TOK_DECREMENT: this->StepExp(); break;
		case '(':
			this->Lex();
			this->CommaExpr();
			this->Expect(')');
			break;
		default: this->Error("expression expected");
	}
}

/** A name is a variable, a captured value, a constant, or else a member of `this`. */
void ScrCompiler::NameExp()
{
	// The name is taken before Lex moves on to the next token.
	const ScrObjectPtr name = this->CreateString(this->token == TOK_THIS ? "this" : this->lexer.string_value);
	ScrExprInfo &info = this->expression_infos.back();
	info.readonly = false;
	this->Lex();

	if (const int32_t local = this->function->GetLocalVariable(name); local != -1) {
		// No instruction is emitted: the variable's own register goes on the stack, and whoever
		// needs a separate copy makes one.
		info.lvalue = this->function->PushTarget(local);
		return;
	}
	if (const int32_t outer = this->function->GetOuterVariable(name); outer != -1) {
		this->Emit(OP_LOAD_OUTER, outer);
		info.lvalue = this->function->TopTarget();
		// The register holds a loaded copy, so a plain assignment would change the copy and not
		// the captured variable.
		info.readonly = true;
		return;
	}
	if (ScrObjectPtr value; this->function->IsConstant(name, value)) {
		this->ConstantExp(name, value);
		info.lvalue = this->function->TopTarget();
		info.readonly = true;
		return;
	}
	// Register 0 holds `this`. An unknown name is thus not an error here but a member looked up
	// when the script runs.
	this->function->PushTarget(0);
	this->LoadConstant(name);
	this->FinishMember();
}

void ScrCompiler::ConstantExp(const ScrObjectPtr &name, const ScrObjectPtr &value)
{
	// A constant that is a table can't be used as a value: a member has to follow, and it is
	// resolved now, so the script loads the member's value directly.
	if (value.type != SCRT_TABLE) return this->LoadConstant(value);

	this->Expect('.');
	const ScrObjectPtr member = this->Expect(TOK_IDENTIFIER);
	ScrObjectPtr member_value;
	if (!value.Table()->Get(member, member_value)) {
		this->Error("invalid constant [%s.%s]", name.String()->Text(), member.String()->Text());
	}
	this->LoadConstant(member_value);
}

void ScrCompiler::LoadConstant(const ScrObjectPtr &value)
{
	if (value.IsNull()) return this->Emit(OP_LOAD_NULLS, 1);
	if (value.type == SCRT_FLOAT || (value.type == SCRT_INTEGER && value.Integer() >= 0)) {
		/* The word holds the float's bits. */
		return this->Emit(value.type == SCRT_FLOAT ? OP_LOAD_FLOAT : OP_LOAD_INT, value.Integer());
	}
	// Strings, negative integers and other values go through the function's constants: 7 travels
	// in the instruction itself, -7 by its index.
	this->Emit(OP_LOAD, this->function->GetConstant(value));
}

void ScrCompiler::UnaryOP(ScrOpcode opcode)
{
	const NestingScope nesting(*this);
	this->Lex();
	// The operand takes its members and calls but no binary operator: !a == b means (!a) == b.
	this->PrefixedExpr();
	this->Emit(opcode, this->function->PopTarget());
}

/** ++ or -- before its operand. */
void ScrCompiler::StepExp()
{
	const int32_t token = this->token;
	this->Lex();
	const ScrExprInfo place = this->PlaceExpr();
	this->EmitStep(token, place, OP_INC, OP_INC_LOCAL);
}

// The place must describe what is on top of the target stack now: key above object for a member,
// otherwise one register.
void ScrCompiler::EmitStep(int32_t token, const ScrExprInfo &place, ScrOpcode member_opcode, ScrOpcode local_opcode)
{
	const int32_t step = token == TOK_INCREMENT ? 1 : -1;
	const int32_t operand = this->function->PopTarget();
	if (place.lvalue == LVALUE_FIELD) {
		const int32_t object = this->function->PopTarget();
		this->Emit(member_opcode, object, operand, step);
	} else {
		this->Emit(local_opcode, operand, 0, step);
	}
}

void ScrCompiler::DeleteExp()
{
	this->Lex();
	const ScrExprInfo place = this->PlaceExpr();
	if (place.lvalue == LVALUE_NONE) this->Error("can't delete an expression");
	// Past both checks an object and a key are certain to be on the stack, which the two pops rely
	// on.
	if (place.lvalue != LVALUE_FIELD) this->Error("cannot delete a local");
	const int32_t key = this->function->PopTarget();
	const int32_t object = this->function->PopTarget();
	this->Emit(OP_DELETE, object, key);
}

void ScrCompiler::DelegateExp()
{
	this->Lex();
	this->CommaExpr();
	this->Expect(':');
	this->CommaExpr();
	// The delegate is written first, before the colon, so it lies below the table.
	const int32_t table = this->function->PopTarget();
	const int32_t delegate = this->function->PopTarget();
	this->Emit(OP_DELEGATE, table, delegate);
}

void ScrCompiler::ArrayExp()
{
	this->Emit(OP_NEW_ARRAY);
	// Noted before the elements emit anything, so that their number can be written into this
	// instruction afterwards.
	const int32_t creation = this->function->GetCurrentPos();
	this->Lex();
	int32_t count = 0;
	for (; this->token != ']'; count++) {
		this->Expression();
		// Commas are optional, but what can continue an element does: [1 -2] has one element, 1 -
		// 2.
		this->Accept(',');
		const int32_t value = this->function->PopTarget();
		this->function->AddInstruction(OP_APPEND, this->function->TopTarget(), value);
	}
	this->function->SetIntructionParam(creation, OPERAND_B, count);
	this->Lex();
}

/** A table, or the attributes of a class or of a member; the current token opens it. */
void ScrCompiler::TableExp(int32_t terminator)
{
	this->Emit(OP_NEW_TABLE);
	const int32_t creation = this->function->GetCurrentPos();
	this->Lex();
	const int32_t count = this->ParseTableOrClass(',', terminator);
	this->function->SetIntructionParam(creation, OPERAND_B, count);
}

/** Fills the table or class on top of the target stack; returns the number of entries. */
int32_t ScrCompiler::ParseTableOrClass(int32_t separator, int32_t terminator)
{
	// The separator doubles as the mark of a class; only there are attributes and `static`
	// recognised, in that order.
	const bool is_class = separator == ';';
	int32_t count = 0;
	for (; this->token != terminator; count++) {
		const bool has_attributes = is_class && this->token == TOK_ATTR_OPEN;
		if (has_attributes) this->TableExp(TOK_ATTR_CLOSE);
		const bool is_static = is_class && this->Accept(TOK_STATIC);

		this->TableEntry(has_attributes);
		this->Accept(separator);
		const int32_t value = this->function->PopTarget();
		const int32_t key = this->function->PopTarget();
		// The attributes were pushed before the key, so they come off last. The instruction
		// doesn't name their register, only a flag: with the class in 3 and attributes in 4, the
		// key has to be in 5.
		if (has_attributes) this->function->PopTarget();
		const int32_t flags = (has_attributes ? NEW_MEMBER_ATTRIBUTES : 0) | (is_static ? NEW_MEMBER_STATIC : 0);
		this->function->AddInstruction(OP_NEW_MEMBER, flags, this->function->TopTarget(), key, value);
	}
	this->Lex();
	return count;
}

/** Leaves a key and its value on the target stack. */
void ScrCompiler::TableEntry(bool has_attributes)
{
	switch (this->token) {
		case TOK_FUNCTION:
		case TOK_CONSTRUCTOR: {
			// `constructor` is itself the name of the member, so it isn't skipped as `function`
			// is.
			if (this->token == TOK_FUNCTION) this->Lex();
			const ScrObjectPtr name = this->Expect(TOK_IDENTIFIER);
			this->Expect('(');
			// The key goes on the stack before the closure, in the order in which
			// ParseTableOrClass pops them.
			this->LoadConstant(name);
			this->FunctionExp(name);
			return;
		}
		case '[':
			this->Lex();
			this->CommaExpr();
			/* The attributes are looked for below the key. */
			if (has_attributes) this->MoveLocalToTemporary();
			this->Expect(']');
			break;
		default: this->LoadConstant(this->Expect(TOK_IDENTIFIER)); break;
	}
	this->Expect('=');
	this->Expression();
}

/** What follows the keyword, or the name in a class statement. */
void ScrCompiler::ClassExp()
{
	const bool has_base = this->Accept(TOK_EXTENDS);
	if (has_base) this->Expression();
	const bool has_attributes = this->token == TOK_ATTR_OPEN;
	if (has_attributes) this->TableExp(TOK_ATTR_CLOSE);
	this->Expect('{');
	// Popped in reverse, as the base is evaluated before the attributes. The two operands mark
	// absence differently: SCR_NO_REGISTER for attributes, -1 for the base.
	const int32_t attributes = has_attributes ? this->function->PopTarget() : SCR_NO_REGISTER;
	const int32_t base = has_base ? this->function->PopTarget() : -1;
	this->Emit(OP_CLASS, base, attributes);
	this->ParseTableOrClass(';', '}');
}

/** What follows the opening parenthesis of the parameters. */
void ScrCompiler::FunctionExp(const ScrObjectPtr &name)
{
	this->CreateFunction(name);
	// The index is that of the last function in the list, so nothing may add another one between
	// these two lines.
	this->Emit(OP_CLOSURE, static_cast<int32_t>(this->function->functions.size()) - 1);
}
