/**
 * What the news tell of a company. Its name is kept with the news, since the company may be gone when they are read.
 */
#pragma once

#include <string>

#include "command/news.h"
#include "company/company_type.h"

struct Company;

struct CompanyNewsInformation {
	std::string company_name;
	std::string other_company_name; ///< the buyer's; empty without one
	std::string president_name;     ///< of the buyer, or without one of the company, as the next two
	CompanyManagerFace face = 0;
	Colours colour = COLOUR_DARK_BLUE;

	void FillData(const Company *company, const Company *other = nullptr);
};

/** Text parameter 2 becomes the company's name, and 3 its buyer's, if it has one; the caller sets those behind them. */
void AddCompanyNews(NewsSubtype subtype, StringID title, StringID text, const Company *company,
	const Company *other = nullptr, NewsReference place = {});
