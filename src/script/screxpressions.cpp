/**
 * Expressions, as the compiler reads them.
 */
#include <algorithm>
#include <iterator>

#include "script/scrcompiler.h"
#include "script/scrtable.h"

namespace {

struct BinaryOperator {
	int32_t token;
	int32_t binding; ///< the higher, the tighter
	ScrOpcode opcode;
	uint8_t code; ///< what the instruction carries in D
};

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

bool IsAssignment(int32_t token) { return token == '=' || token == TOK_NEW_SLOT || CompoundOperator(token) != 0; }

} // namespace

void ScrCompiler::CommaExpr()
{
	Expression();
	while (Accept(',')) {
		_function->PopTarget();
		Expression();
	}
}

void ScrCompiler::Expression()
{
	const NestingScope nesting(*this);
	_expression_infos.emplace_back();
	LogicalOrExp();
	if (IsAssignment(_token)) {
		Assignment();
	} else if (_token == '?') {
		Conditional();
	}
	_expression_infos.pop_back();
}

void ScrCompiler::Assignment()
{
	const ScrExprInfo place = _expression_infos.back();
	const int32_t token = _token;
	if (place.lvalue == LVALUE_NONE) Error("can't assign expression");
	Lex();
	Expression();

	if (const char op = CompoundOperator(token); op != 0) {
		const int32_t value = _function->PopTarget();
		const int32_t operand = _function->PopTarget();
		if (place.lvalue == LVALUE_FIELD) {
			const int32_t object = _function->PopTarget();
			Emit(OP_COMPOUND_ARITH, object << 16 | value, operand, op);
		} else {
			Emit(OP_COMPOUND_ARITH_LOCAL, operand, value, op);
		}
		return;
	}

	if (place.readonly) Error("free variables cannot be modified");
	if (place.lvalue == LVALUE_FIELD) return SetMember(token == '=' ? OP_SET : OP_NEW_SLOT);
	if (token == TOK_NEW_SLOT) Error("can't 'create' a local slot");
	const int32_t value = _function->PopTarget();
	_function->AddInstruction(OP_MOVE, _function->TopTarget(), value);
}

void ScrCompiler::Conditional()
{
	Lex();
	const int32_t otherwise = Jump(OP_JUMP_IF_FALSE, _function->PopTarget());
	const int32_t target = _function->PushTarget();
	Expression();
	MoveTo(target);
	const int32_t end = Jump(OP_JUMP);
	LandHere(otherwise);
	Expect(':');
	Expression();
	MoveTo(target);
	LandHere(end);
	_function->SnoozeOpt();
}

void ScrCompiler::LogicalOrExp()
{
	LogicalAndExp();
	if (_token == TOK_OR) ShortCircuit(OP_OR, &ScrCompiler::LogicalOrExp);
}

void ScrCompiler::LogicalAndExp()
{
	BinaryExp(0);
	if (_token == TOK_AND) ShortCircuit(OP_AND, &ScrCompiler::LogicalAndExp);
}

/** An operator that evaluates its right side only when the left one doesn't decide. */
void ScrCompiler::ShortCircuit(ScrOpcode opcode, void (ScrCompiler::*right_side)())
{
	const NestingScope nesting(*this);
	const int32_t left = _function->PopTarget();
	const int32_t target = _function->PushTarget();
	_function->AddInstruction(opcode, target, 0, left);
	const int32_t jump = _function->GetCurrentPos();
	if (left != target) _function->AddInstruction(OP_MOVE, target, left);

	Lex();
	(this->*right_side)();
	_function->SnoozeOpt();
	MoveTo(target);
	_function->SnoozeOpt();
	LandHere(jump);
}

/** A chain of operators that bind at least so tightly. */
void ScrCompiler::BinaryExp(int32_t loosest)
{
	PrefixedExpr();
	for (;;) {
		const BinaryOperator *op = FindBinaryOperator(_token);
		if (op == nullptr || op->binding < loosest) return;
		Lex();
		BinaryExp(op->binding + 1);
		const int32_t right = _function->PopTarget();
		const int32_t left = _function->PopTarget();
		Emit(op->opcode, right, left, op->code);
	}
}

/** A factor with all that is applied to it: members, indexes, calls and a final ++ or --. */
void ScrCompiler::PrefixedExpr()
{
	Factor();
	for (;;) {
		switch (_token) {
			case '.': MemberAccess(); break;
			case '[': IndexAccess(); break;
			case '(': Call(); break;
			case TOK_INCREMENT:
			case TOK_DECREMENT: {
				const ScrExprInfo place = _expression_infos.back();
				/* At the start of a line it belongs to what follows. */
				if (place.lvalue == LVALUE_NONE || IsAfterNewline()) return;
				const int32_t token = _token;
				Lex();
				EmitStep(token, place, OP_POST_INC, OP_POST_INC_LOCAL);
				_expression_infos.back().lvalue = LVALUE_NONE;
				return;
			}
			default: return;
		}
	}
}

ScrExprInfo ScrCompiler::PlaceExpr()
{
	const NestingScope nesting(*this);
	_expression_infos.push_back({.no_get = true});
	PrefixedExpr();
	const ScrExprInfo place = _expression_infos.back();
	_expression_infos.pop_back();
	return place;
}

/* ---- Members and calls ---- */

/** Whether the member just named is to be read: it isn't when it is assigned to, called or changed. */
bool ScrCompiler::NeedGet() const
{
	if (_token == '(' || IsAssignment(_token)) return false;
	if ((_token == TOK_INCREMENT || _token == TOK_DECREMENT) && !IsAfterNewline()) return false;
	return !_expression_infos.back().no_get || _token == '.' || _token == '[';
}

/** Replaces an object and a key by the value. */
void ScrCompiler::GetMember()
{
	const int32_t key = _function->PopTarget();
	const int32_t object = _function->PopTarget();
	Emit(OP_GET, object, key);
}

/** Replaces an object, a key and a value by the value, once it is stored. */
void ScrCompiler::SetMember(ScrOpcode opcode)
{
	const int32_t value = _function->PopTarget();
	const int32_t key = _function->PopTarget();
	const int32_t object = _function->PopTarget();
	Emit(opcode, object, key, value);
}

/** Object and key lie on the target stack: reads the member or leaves it as a place. */
void ScrCompiler::FinishMember()
{
	if (NeedGet()) GetMember();
	_expression_infos.back().lvalue = LVALUE_FIELD;
	_expression_infos.back().readonly = false;
}

void ScrCompiler::MemberAccess()
{
	Lex();
	if (Accept(TOK_PARENT)) {
		if (!NeedGet()) Error("parent cannot be set");
		Emit(OP_GET_PARENT, _function->PopTarget());
		_expression_infos.back().lvalue = LVALUE_NONE;
		return;
	}
	LoadConstant(Expect(TOK_IDENTIFIER));
	FinishMember();
}

void ScrCompiler::IndexAccess()
{
	if (IsAfterNewline()) Error("cannot brake deref/or comma needed after [exp]=exp slot declaration");
	Lex();
	Expression();
	Expect(']');
	FinishMember();
}

void ScrCompiler::Call()
{
	if (_expression_infos.back().lvalue == LVALUE_FIELD) {
		const int32_t key = _function->PopTarget();
		const int32_t object = _function->PopTarget();
		const int32_t function = _function->PushTarget();
		const int32_t self = _function->PushTarget();
		_function->AddInstruction(OP_PREP_CALL, function, key, object, self);
	} else {
		Emit(OP_MOVE, 0);
	}
	_expression_infos.back().lvalue = LVALUE_NONE;
	Lex();
	FunctionCallArgs();
}

/** The function and its `this` lie on the target stack. */
void ScrCompiler::FunctionCallArgs()
{
	int32_t count = 1;
	for (; _token != ')'; count++) {
		Expression();
		MoveLocalToTemporary();
		if (Accept(',') && _token == ')') Error("expression expected, found ')'");
	}
	Lex();

	for (int32_t i = 1; i < count; i++) _function->PopTarget();
	const int32_t self = _function->PopTarget();
	const int32_t function = _function->PopTarget();
	Emit(OP_CALL, function, self, count);
}

/* ---- Factors ---- */

void ScrCompiler::Factor()
{
	_expression_infos.back().lvalue = LVALUE_NONE;
	switch (_token) {
		case TOK_STRING_LITERAL:
		case TOK_INTEGER:
		case TOK_FLOAT: LoadConstant(Expect(_token)); break;
		case TOK_TRUE:
		case TOK_FALSE:
			Emit(OP_LOAD_BOOL, _token == TOK_TRUE);
			Lex();
			break;
		case TOK_NULL:
			Emit(OP_LOAD_NULLS, 1);
			Lex();
			break;
		case TOK_VARGC:
			Emit(OP_VARARG_COUNT);
			Lex();
			break;
		case TOK_VARGV:
			Lex();
			Expect('[');
			Expression();
			Expect(']');
			Emit(OP_GET_VARARG, _function->PopTarget());
			break;
		case TOK_PARENT:
			Emit(OP_GET_PARENT, 0);
			Lex();
			break;
		case TOK_DOUBLE_COLON:
			Emit(OP_LOAD_ROOT);
			_token = '.'; // a member of the root table follows
			break;
		case TOK_IDENTIFIER:
		case TOK_THIS:
		case TOK_CONSTRUCTOR: NameExp(); break;
		case '[': ArrayExp(); break;
		case '{': TableExp('}'); break;
		case TOK_FUNCTION:
			Lex();
			Expect('(');
			FunctionExp({});
			break;
		case TOK_CLASS:
			Lex();
			ClassExp();
			break;
		case TOK_DELEGATE: DelegateExp(); break;
		case TOK_DELETE: DeleteExp(); break;
		case '-': UnaryOP(OP_NEG); break;
		case '!': UnaryOP(OP_NOT); break;
		case '~': UnaryOP(OP_BITWISE_NOT); break;
		case TOK_TYPEOF: UnaryOP(OP_TYPEOF); break;
		case TOK_CLONE: UnaryOP(OP_CLONE); break;
		case TOK_RESUME: UnaryOP(OP_RESUME); break;
		case TOK_INCREMENT:
		case TOK_DECREMENT: StepExp(); break;
		case '(':
			Lex();
			CommaExpr();
			Expect(')');
			break;
		default: Error("expression expected");
	}
}

/** A name is a variable, a captured value, a constant, or else a member of `this`. */
void ScrCompiler::NameExp()
{
	const ScrObjectPtr name = CreateString(_token == TOK_THIS ? "this" : _lexer._string_value);
	ScrExprInfo &info = _expression_infos.back();
	info.readonly = false;
	Lex();

	if (const int32_t local = _function->GetLocalVariable(name); local != -1) {
		info.lvalue = _function->PushTarget(local);
		return;
	}
	if (const int32_t outer = _function->GetOuterVariable(name); outer != -1) {
		Emit(OP_LOAD_OUTER, outer);
		info.lvalue = _function->TopTarget();
		info.readonly = true;
		return;
	}
	if (ScrObjectPtr value; _function->IsConstant(name, value)) {
		ConstantExp(name, value);
		info.lvalue = _function->TopTarget();
		info.readonly = true;
		return;
	}
	_function->PushTarget(0);
	LoadConstant(name);
	FinishMember();
}

void ScrCompiler::ConstantExp(const ScrObjectPtr &name, const ScrObjectPtr &value)
{
	if (value.type != SCRT_TABLE) return LoadConstant(value);

	Expect('.');
	const ScrObjectPtr member = Expect(TOK_IDENTIFIER);
	ScrObjectPtr member_value;
	if (!value.Table()->Get(member, member_value)) {
		Error("invalid constant [%s.%s]", name.String()->Text(), member.String()->Text());
	}
	LoadConstant(member_value);
}

void ScrCompiler::LoadConstant(const ScrObjectPtr &value)
{
	if (value.IsNull()) return Emit(OP_LOAD_NULLS, 1);
	if (value.type == SCRT_FLOAT || (value.type == SCRT_INTEGER && value.Integer() >= 0)) {
		/* The word holds the float's bits. */
		return Emit(value.type == SCRT_FLOAT ? OP_LOAD_FLOAT : OP_LOAD_INT, value.Integer());
	}
	Emit(OP_LOAD, _function->GetConstant(value));
}

void ScrCompiler::UnaryOP(ScrOpcode opcode)
{
	const NestingScope nesting(*this);
	Lex();
	PrefixedExpr();
	Emit(opcode, _function->PopTarget());
}

/** ++ or -- before its operand. */
void ScrCompiler::StepExp()
{
	const int32_t token = _token;
	Lex();
	const ScrExprInfo place = PlaceExpr();
	EmitStep(token, place, OP_INC, OP_INC_LOCAL);
}

void ScrCompiler::EmitStep(int32_t token, const ScrExprInfo &place, ScrOpcode member_opcode, ScrOpcode local_opcode)
{
	const int32_t step = token == TOK_INCREMENT ? 1 : -1;
	const int32_t operand = _function->PopTarget();
	if (place.lvalue == LVALUE_FIELD) {
		const int32_t object = _function->PopTarget();
		Emit(member_opcode, object, operand, step);
	} else {
		Emit(local_opcode, operand, 0, step);
	}
}

void ScrCompiler::DeleteExp()
{
	Lex();
	const ScrExprInfo place = PlaceExpr();
	if (place.lvalue == LVALUE_NONE) Error("can't delete an expression");
	if (place.lvalue != LVALUE_FIELD) Error("cannot delete a local");
	const int32_t key = _function->PopTarget();
	const int32_t object = _function->PopTarget();
	Emit(OP_DELETE, object, key);
}

void ScrCompiler::DelegateExp()
{
	Lex();
	CommaExpr();
	Expect(':');
	CommaExpr();
	const int32_t table = _function->PopTarget();
	const int32_t delegate = _function->PopTarget();
	Emit(OP_DELEGATE, table, delegate);
}

void ScrCompiler::ArrayExp()
{
	Emit(OP_NEW_ARRAY);
	const int32_t creation = _function->GetCurrentPos();
	Lex();
	int32_t count = 0;
	for (; _token != ']'; count++) {
		Expression();
		Accept(',');
		const int32_t value = _function->PopTarget();
		_function->AddInstruction(OP_APPEND, _function->TopTarget(), value);
	}
	_function->SetIntructionParam(creation, OPERAND_B, count);
	Lex();
}

/** A table, or the attributes of a class or of a member; the current token opens it. */
void ScrCompiler::TableExp(int32_t terminator)
{
	Emit(OP_NEW_TABLE);
	const int32_t creation = _function->GetCurrentPos();
	Lex();
	const int32_t count = ParseTableOrClass(',', terminator);
	_function->SetIntructionParam(creation, OPERAND_B, count);
}

/** Fills the table or class on top of the target stack; returns the number of entries. */
int32_t ScrCompiler::ParseTableOrClass(int32_t separator, int32_t terminator)
{
	const bool is_class = separator == ';';
	int32_t count = 0;
	for (; _token != terminator; count++) {
		const bool has_attributes = is_class && _token == TOK_ATTR_OPEN;
		if (has_attributes) TableExp(TOK_ATTR_CLOSE);
		const bool is_static = is_class && Accept(TOK_STATIC);

		TableEntry(has_attributes);
		Accept(separator);
		const int32_t value = _function->PopTarget();
		const int32_t key = _function->PopTarget();
		if (has_attributes) _function->PopTarget();
		const int32_t flags = (has_attributes ? NEW_MEMBER_ATTRIBUTES : 0) | (is_static ? NEW_MEMBER_STATIC : 0);
		_function->AddInstruction(OP_NEW_MEMBER, flags, _function->TopTarget(), key, value);
	}
	Lex();
	return count;
}

/** Leaves a key and its value on the target stack. */
void ScrCompiler::TableEntry(bool has_attributes)
{
	switch (_token) {
		case TOK_FUNCTION:
		case TOK_CONSTRUCTOR: {
			if (_token == TOK_FUNCTION) Lex();
			const ScrObjectPtr name = Expect(TOK_IDENTIFIER);
			Expect('(');
			LoadConstant(name);
			FunctionExp(name);
			return;
		}
		case '[':
			Lex();
			CommaExpr();
			/* The attributes are looked for below the key. */
			if (has_attributes) MoveLocalToTemporary();
			Expect(']');
			break;
		default: LoadConstant(Expect(TOK_IDENTIFIER)); break;
	}
	Expect('=');
	Expression();
}

/** What follows the keyword, or the name in a class statement. */
void ScrCompiler::ClassExp()
{
	const bool has_base = Accept(TOK_EXTENDS);
	if (has_base) Expression();
	const bool has_attributes = _token == TOK_ATTR_OPEN;
	if (has_attributes) TableExp(TOK_ATTR_CLOSE);
	Expect('{');
	const int32_t attributes = has_attributes ? _function->PopTarget() : SCR_NO_REGISTER;
	const int32_t base = has_base ? _function->PopTarget() : -1;
	Emit(OP_CLASS, base, attributes);
	ParseTableOrClass(';', '}');
}

/** What follows the opening parenthesis of the parameters. */
void ScrCompiler::FunctionExp(const ScrObjectPtr &name)
{
	CreateFunction(name);
	Emit(OP_CLOSURE, static_cast<int32_t>(_function->_functions.size()) - 1);
}
