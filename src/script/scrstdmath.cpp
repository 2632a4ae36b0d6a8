/*
 * Gives scripts their mathematical functions. The templates wrap functions of the C++ library:
 * they charge the cost, read the arguments from the stack, compute, and push the result as a
 * float. The table at the end ties each script name to its wrapper, and registration adds it to
 * the host's table.
 */
#include "script/scrstdmath.h"

#include <cmath>
#include <numbers>

#include "script/scrbaselib.h"
#include "script/scrstack.h"

namespace {

constexpr int32_t COST_TRANSCENDENTAL = 100;
constexpr int32_t COST_ROUNDING = 1;

double Argument(ScrVM *v, int32_t idx) { return ScrValueAt(v, idx).ToFloat(); }

/** A function of one number; the machine computes in double precision. */
template <double (*FUNCTION)(double), int32_t COST>
int32_t Unary(ScrVM *v)
{
	// Charged first, before any of the work is done.
	scr_decreaseops(v, COST);
	scr_pushfloat(v, static_cast<float>(FUNCTION(Argument(v, 2))));
	return 1;
}

template <double (*FUNCTION)(double, double), int32_t COST>
int32_t Binary(ScrVM *v)
{
	scr_decreaseops(v, COST);
	scr_pushfloat(v, static_cast<float>(FUNCTION(Argument(v, 2), Argument(v, 3))));
	return 1;
}

/** The smallest integer has no positive counterpart and stays. */
int32_t math_abs(ScrVM *v)
{
	const int32_t n = ScrValueAt(v, 2).ToInteger();
	// Negated as unsigned, because negating -2147483648 as a signed number would overflow. It
	// comes out as -2147483648 again.
	scr_pushinteger(v, n < 0 ? static_cast<int32_t>(-static_cast<uint32_t>(n)) : n);
	return 1;
}

// The number of arguments includes `this`, so a function of one number has 2 and reads it at index
// 2. The empty entry ends the list.
constexpr tagScrRegFunction mathlib_funcs[] = {
	/* name, function, arguments, type mask */
	{"sqrt", Unary<std::sqrt, COST_TRANSCENDENTAL>, 2, ".n"},
	{"sin", Unary<std::sin, COST_TRANSCENDENTAL>, 2, ".n"},
	{"cos", Unary<std::cos, COST_TRANSCENDENTAL>, 2, ".n"},
	{"asin", Unary<std::asin, COST_TRANSCENDENTAL>, 2, ".n"},
	{"acos", Unary<std::acos, COST_TRANSCENDENTAL>, 2, ".n"},
	{"log", Unary<std::log, COST_TRANSCENDENTAL>, 2, ".n"},
	{"log10", Unary<std::log10, COST_TRANSCENDENTAL>, 2, ".n"},
	{"tan", Unary<std::tan, COST_TRANSCENDENTAL>, 2, ".n"},
	{"atan", Unary<std::atan, COST_TRANSCENDENTAL>, 2, ".n"},
	{"atan2", Binary<std::atan2, COST_TRANSCENDENTAL>, 3, ".nn"},
	{"pow", Binary<std::pow, COST_TRANSCENDENTAL>, 3, ".nn"},
	{"floor", Unary<std::floor, COST_ROUNDING>, 2, ".n"},
	{"ceil", Unary<std::ceil, COST_ROUNDING>, 2, ".n"},
	{"exp", Unary<std::exp, COST_TRANSCENDENTAL>, 2, ".n"},
	{"fabs", Unary<std::fabs, COST_ROUNDING>, 2, ".n"},
	{"abs", math_abs, 2, ".n"},
	{},
};

} // namespace

int32_t scrstd_register_mathlib(ScrVM *v)
{
	const ScrAccountScope scope(v->_shared_state->_account);
	RegisterFunctions(v, mathlib_funcs);
	scr_pushstring(v, "PI");
	// With the name and the value pushed, the table lies third from the top, hence the -3 below.
	scr_pushfloat(v, std::numbers::pi_v<float>);
	return scr_newslot(v, -3, false);
}
