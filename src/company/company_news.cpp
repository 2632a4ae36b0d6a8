/** News of companies. */
#include "company/company_news.h"

#include "base/string_func.h"
#include "catalogue/texts/common.h"
#include "catalogue/texts/news.h"
#include "company/company_base.h"
#include "text/strings_func.h"

// With a buyer, `company` gives only its name; president, face and colour are then the buyer's.
// Everything is copied, so nothing here refers to either company later.
void CompanyNewsInformation::FillData(const Company *company, const Company *other)
{
	constexpr size_t MAX_NAME_BYTES = 64; ///< with the ending zero
	const auto tell = [](StringID text, const Company *c) {
		std::string name = GetString(text, {c->index});
		// At most 63 bytes of text remain; cutting by UTF-8 characters leaves no half of one at
		// the end.
		Utf8TrimString(name, MAX_NAME_BYTES);
		return name;
	};

	this->company_name = tell(TXT_COMMON_NAME_OF_COMPANY, company);
	this->other_company_name = other != nullptr ? tell(TXT_COMMON_NAME_OF_COMPANY, other) : "";

	const Company *shown = other != nullptr ? other : company;
	this->president_name = tell(TXT_NEWS_COMPANY_MANAGER, shown);
	this->face = shown->manager_face;
	this->colour = shown->colour;
}

void AddCompanyNews(NewsSubtype subtype, StringID title, StringID text, const Company *company, const Company *other,
	NewsReference place)
{
	auto news = std::make_shared<CompanyNewsInformation>();
	news->FillData(company, other);
	SetDParam(0, title);
	SetDParam(1, text);
	SetDParamStr(2, news->company_name);
	// Without a buyer parameter 3 is left as it was, so the text must not use it then.
	if (other != nullptr) SetDParamStr(3, news->other_company_name);
	// The move empties `news`, so the names have to be read from it before this.
	AddNewsItem(TXT_NEWS_COMPANY_ONE_LINE, subtype, place, {}, std::move(news));
}
