/** Whoever makes a window adds a row here, and the robot tries it. */
#include "gui/openers.h"

#include "catalogue/texts.h"
#include "window/error.h"
#include "window/query.h"
#include "window/tooltip.h"

namespace {

constexpr Opener _openers[] = {
	{"ErrorMessage", [] { ShowErrorMessage(TXT_SCREENSHOT_FAILED, TXT_ERROR_SITE_UNSUITABLE, 0, 0, true); },
		WCL_ERRMSG},
	{"TextQuery",
		[] {
			ShowQueryString(
				TXT_COMMON_EMPTY, TXT_COMMON_FILTER_CAPTION, 20, 0, nullptr, CS_ALPHANUMERAL, QUERY_SHOW_DEFAULT);
		},
		WCL_QUERY_STRING},
	{"Query", [] { ShowQuery(TXT_COMMON_QUERY_YES, TXT_COMMON_TIP_SORT_ORDER, nullptr, nullptr); }, WCL_CONFIRM_QUERY},
};

} // namespace

std::span<const Opener> GetOpeners() { return _openers; }
