/** Asks the player whether to buy a company in trouble. */
#include "catalogue/sprites.h"
#include "catalogue/texts/common.h"
#include "catalogue/texts/company.h"
#include "catalogue/texts/error.h"
#include "command/clicked.h"
#include "command/command_func.h"
#include "company/company_base.h"
#include "company/company_commands.h"
#include "gfx/gfx_func.h"
#include "gui/company/manager_face_gui.h"
#include "text/strings_func.h"
#include "window/window.h"

using namespace widgets;

namespace {

enum BuyCompanyWidgets {
	W_CAPTION,
	W_FACE,
	W_QUESTION,
	W_NO,
	W_YES,
};

constexpr Widgets _nested_buy_company_widgets{
	COLOUR_LIGHT_BLUE,
	Row{CloseBox{}, Caption{W_CAPTION, TXT_COMMON_NAME_OF_COMPANY}},
	Panel{
		Spacing{8, 8, 8},
		Row{
			Spacing{8, 10, 8},
			Empty{W_FACE, Fill{0, 1}},
			Empty{W_QUESTION, MinSize{240, 0}, Fill{1, 1}},
		},
		Row{
			NCF_EQUAL_SIZE,
			Spacing{100, 10, 100},
			TextButton{W_NO, TXT_COMMON_QUERY_NO, MinSize{60, 12}, Fill{1, 0}},
			TextButton{W_YES, TXT_COMMON_QUERY_YES, MinSize{60, 12}, Fill{1, 0}},
		},
	},
};

constexpr WindowDesc _buy_company_desc{
	.cls = WCL_BUY_COMPANY,
	.flags = WDFL_CONSTRUCTION,
	.nwid_parts = _nested_buy_company_widgets,
};

// The window number is the company's index: the caption, the portrait, the question and the
// purchase command all take the company from it.
struct BuyCompanyWindow : Window {
	BuyCompanyWindow(const WindowDesc &desc, int company) { this->InitNested(desc, company); }

	void SetStringParameters(int widget) const override
	{
		if (widget == W_CAPTION) SetDParam(0, this->window_number);
	}

	void UpdateWidgetSize(int widget, Dimension *size, const Dimension &, Dimension *, Dimension *) override
	{
		if (widget == W_FACE) *size = GetSpriteSize(SPR_PORTRAIT_BACKGROUND);
		// The question wraps, so its height follows from the width that the widget has at this
		// point.
		if (widget == W_QUESTION) size->height = GetStringHeight(this->PrepareQuestion(), size->width);
	}

	void DrawWidget(const Rect &r, int widget) const override
	{
		// The company is read without a check for null, so the window must not outlive it.
		const Company *c = Company::Get(this->window_number);
		if (widget == W_FACE) DrawCompanyManagerFace(c->manager_face, c->colour, r.left, r.top);
		if (widget == W_QUESTION) {
			DrawStringMultiLine(r.left, r.right, r.top, r.bottom, this->PrepareQuestion(), TC_KEEP, ALIGN_CENTRE);
		}
	}

	void OnClick(Point, int widget, int) override
	{
		if (widget == W_NO) this->Close();
		if (widget == W_YES) {
			// Only the command goes out here; unlike W_NO, this branch does not close the window.
			DoCommandP(0, OneCompany{static_cast<uint32_t>(this->window_number)},
				CMD_BUY_COMPANY | CMD_MSG(TXT_ERROR_CANT_BUY_COMPANY));
		}
	}

private:
	// Leaves the company and its price in string parameters 0 and 1 and returns the text that
	// reads them. The result must be measured or drawn before anything else sets these parameters.
	// Sizing and drawing both come through here, so they work on the same text, and the price is
	// read anew on each call.
	StringID PrepareQuestion() const
	{
		SetDParam(0, this->window_number);
		SetDParam(1, Company::Get(this->window_number)->offer_value);
		return TXT_COMPANY_BUY_QUESTION;
	}
};

} // namespace

void ShowBuyCompanyDialog(CompanyID company) { AllocateWindowDescFront<BuyCompanyWindow>(_buy_company_desc, company); }
