/** The pool of signs, and what they are called. */
#include "company/sign.h"

#include "catalogue/texts/sign.h"
#include "text/names.h"

SignPool _sign_pool("Sign");

Naming GetSignNaming(uint32_t sign)
{
	const Sign *si = Sign::GetIfValid(sign);
	if (si == nullptr) return {};
	return {.given = si->name, .text = TXT_SIGN_DEFAULT_NAME};
}
