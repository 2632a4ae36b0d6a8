/** What companies and their presidents are called. */
#include "catalogue/texts/company.h"
#include "company/company_base.h"
#include "text/names.h"

// For a number without a company the naming stays empty; otherwise the seed goes along as the
// parameter of the text.
Naming GetCompanyNaming(uint32_t company)
{
	const Company *c = Company::GetIfValid(company);
	if (c == nullptr) return {};
	return {.given = c->custom_name, .text = c->name_id, .parameters = {c->name_seed}};
}

Naming GetPresidentNaming(uint32_t company)
{
	const Company *c = Company::GetIfValid(company);
	if (c == nullptr) return {};
	return {.given = c->custom_president_name, .text = c->president_name_id, .parameters = {c->president_name_seed}};
}

// Computer players get an empty naming, like numbers without a company. Players count from one, so
// company 0 is shown as 1.
Naming GetCompanyNumberNaming(uint32_t company)
{
	const Company *c = Company::GetIfValid(company);
	if (c == nullptr || c->is_ai) return {};
	return {.text = TXT_COMPANY_NUMBER, .parameters = {company + 1}};
}
