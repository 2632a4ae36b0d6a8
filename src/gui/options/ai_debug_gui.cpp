/**
 * What the scripts of computer players have to say, and a button that lets one begin again.
 *
 * The newest lines are always seen, unless the player has scrolled up.
 */
#include "ai/ai.h"
#include "ai/ai_instance.h"
#include "catalogue/texts/ai.h"
#include "catalogue/texts/common.h"
#include "command/command_func.h"
#include "command/outside.h"
#include "company/company_base.h"
#include "company/company_commands.h"
#include "gfx/gfx_func.h"
#include "gui/company/company_buttons.h"
#include "gui/options/ai_gui.h"
#include "text/strings_func.h"
#include "window/draw.h"
#include "window/error.h"
#include "window/window.h"
#include "worldgen/reset.h"

using namespace widgets;

namespace {

// The first company must stay the last name: company 3 has the button W_FIRST_COMPANY + 3, and
// every number from there on is taken for a company.
enum AIDebugWidgets {
	W_LOG,
	W_SCROLLBAR,
	W_SCRIPT,
	W_SETTINGS,
	W_RELOAD,
	W_FIRST_COMPANY, ///< and one for each company
};

std::unique_ptr<NWidgetBase> MakeCompanyButtonRows(int *biggest_index)
{
	return MakeCompanyButtons(W_FIRST_COMPANY, TXT_AI_DEBUG_TIP_COMPANY, biggest_index);
}

constexpr MinSize BUTTON{100, 20};

constexpr Widgets _nested_ai_debug_widgets{
	COLOUR_GREY,
	Row{CloseBox{}, Caption{TXT_AI_DEBUG_CAPTION}, ShadeBox{}, StickyBox{}},
	Panel{Subtree{MakeCompanyButtonRows, Padding{0, 1, 1, 2}}},
	Row{
		Panel{Label{W_SCRIPT, TXT_AI_DEBUG_NAME, Fill{1, 1}, Resize{1, 0}}},
		PushTextButton{W_SETTINGS, TXT_AI_DEBUG_BUTTON_SETTINGS, TXT_AI_TIP_CONFIGURE, BUTTON},
		PushTextButton{W_RELOAD, TXT_AI_DEBUG_BUTTON_RELOAD, TXT_AI_DEBUG_TIP_RELOAD, BUTTON},
	},
	Row{Panel{W_LOG, Rows{14}, MinSize{287, 0}}, Column{VScrollbar{W_SCROLLBAR}, ResizeBox{}}},
};

constexpr WindowDesc _ai_debug_desc{
	.default_width = 600,
	.default_height = 450,
	.cls = WCL_AI_DEBUG,
	.flags = WDFL_AUTO_RAISE,
	.nwid_parts = _nested_ai_debug_widgets,
};

// False for a company that is gone as well as for one that a human plays.
bool IsComputerPlayer(CompanyID company)
{
	const Company *c = Company::GetIfValid(company);
	return c != nullptr && c->is_ai;
}

// A company without a script counts as alive, so its button doesn't turn red.
bool HasDied(CompanyID company)
{
	const AIInstance *script = AI::GetInstance(company);
	return script != nullptr && script->HasDied();
}

TextColour GetLineColour(AILogType type)
{
	switch (type) {
		case AILogType::ENGINE:
		case AILogType::ERROR: return TC_RED;
		case AILogType::WARNING: return TC_YELLOW;
		default: return TC_BLACK;
	}
}

// Whenever it is painted, the window looks anew at which companies exist and how long the log is,
// so both may change between two paintings. The company shown is static and outlives the window;
// the place in the log belongs to the window.
struct AIDebugWindow : Window {
	AIDebugWindow(const WindowDesc &desc, int number) { this->InitNested(desc, number); }

	static inline CompanyID ai_debug_company = INVALID_COMPANY; ///< shown by the next window, too

	void ChangeToAI(CompanyID company)
	{
		ai_debug_company = company;
		// The log of another script is shown from its end, wherever the player had scrolled in the
		// former one.
		this->follows_log = true;
		DeleteWindowByClass(WCL_AI_SETTINGS); // those of another one
		this->SetDirty();
	}

	void OnPaint() override
	{
		// The order matters: this may choose another company, whose log is then counted, and only
		// then may rows be drawn from it.
		this->ShowCompanies();
		this->ShowEndOfLog();
		this->DrawWidgets();
	}

	void SetStringParameters(int widget) const override
	{
		if (widget != W_SCRIPT) return;
		const AIInstance *script = AI::GetInstance(ai_debug_company);
		SetDParamStr(0, script != nullptr ? script->GetInfo().name : "");
		SetDParam(1, script != nullptr ? script->GetInfo().version : 0);
	}

	void UpdateWidgetSize(int widget, Dimension *size, const Dimension &, Dimension *, Dimension *) override
	{
		constexpr uint32_t WIDEST_NAME = 380; // scripts may be called anything
		// Only limits the width: 500 becomes 380, while 200 stays.
		if (widget == W_SCRIPT) size->width = std::min(size->width, WIDEST_NAME);
	}

	void DrawWidget(const Rect &r, int widget) const override
	{
		if (widget >= W_FIRST_COMPANY) DrawCompanyButton(this, r, W_FIRST_COMPANY, widget);
	}

	/** Scripts are written from the left in all languages. */
	void DrawRow(RowRect r, int, int row) const override
	{
		// Needs no check for a missing storage or row, as ShowEndOfLog has just set the number of
		// rows from this same log, and to 0 without one.
		const AILogLine &line = AIStorage::Find(ai_debug_company)->log[row];
		SetDParamStr(0, line.text);
		DrawString(r, TXT_COMMON_RAW_TEXT, GetLineColour(line.type), ALIGN_LEFT | ALIGN_FORCE);
	}

	void OnClick(Point, int widget, int) override
	{
		switch (widget) {
			case W_SETTINGS: ShowAISettingsWindow(ai_debug_company); break;
			case W_RELOAD:
				// First the old company goes, then a new one is founded under the same number,
				// which must be free by then.
				DoCommandP(0, CompanyControl{CCM_DELETE, ai_debug_company}, CMD_COMPANY_CTRL);
				DoCommandP(0, CompanyControl{CCM_FOUND_FOR_AI, ai_debug_company}, CMD_COMPANY_CTRL);
				break;
			default:
				if (widget >= W_FIRST_COMPANY) this->ChangeToAI(static_cast<CompanyID>(widget - W_FIRST_COMPANY));
				break;
		}
	}

private:
	/** When the company shown is gone, the first computer player takes its place. */
	void ShowCompanies()
	{
		if (!IsComputerPlayer(ai_debug_company)) {
			ai_debug_company = INVALID_COMPANY;
			for (const Company *c : Company::Iterate()) {
				// The lowest number wins, in whatever order the companies come. This needs
				// INVALID_COMPANY to be greater than all real numbers; it remains when no computer
				// plays.
				if (c->is_ai) ai_debug_company = std::min(ai_debug_company, c->index);
			}
		}
		for (CompanyID company = COMPANY_FIRST; company < MAX_COMPANIES; ++company) {
			const int button = W_FIRST_COMPANY + company;
			this->SetWidgetDisabledState(button, !IsComputerPlayer(company));
			this->SetWidgetLoweredState(button, company == ai_debug_company);
			// Each dead script is marked, not only that of the company shown.
			this->GetWidget<NWidgetCore>(button)->colour = HasDied(company) ? COLOUR_RED : COLOUR_GREY;
		}
		const bool has_script = AI::GetInstance(ai_debug_company) != nullptr;
		this->GetWidget<NWidgetCore>(W_SCRIPT)->data = has_script ? TXT_AI_DEBUG_NAME : TXT_AI_DEBUG_NO_COMPANY;
		// Depends on the company and not on its script, so a computer player without a running
		// script can still be started again.
		this->SetWidgetsDisabledState(ai_debug_company == INVALID_COMPANY, W_SETTINGS, W_RELOAD);
	}

	void ShowEndOfLog()
	{
		const AIStorage *storage = AIStorage::Find(ai_debug_company);
		const int lines = storage != nullptr ? static_cast<int>(storage->log.size()) : 0;
		// Another position than at the last painting means that the player has scrolled. Whether
		// he reached the end is judged by the old count, so this must come before SetCount. With
		// 50 lines and room for 14, position 36 follows the log, as 36 + 14 = 50, and position 30
		// doesn't.
		if (this->vscroll.position != this->last_position) {
			this->follows_log = this->vscroll.position + this->vscroll.capacity >= this->vscroll.count;
		}
		this->vscroll.SetCount(lines);
		// Asks for a place behind the last line and relies on SetPosition to stop at the last full
		// page.
		if (this->follows_log) this->vscroll.SetPosition(lines);
		// Taken after the window's own scrolling, which would otherwise look like the player's at
		// the next painting.
		this->last_position = this->vscroll.position;
	}

	bool follows_log = true;
	uint16_t last_position = 0; ///< of the scrollbar, when the window was drawn
};

} // namespace

// The choice is static, so closing the window doesn't clear it.
void InitializeAIGui() { AIDebugWindow::ai_debug_company = INVALID_COMPANY; }

void ShowAIDebugWindow(CompanyID company)
{
	if (FollowsServer()) return ShowErrorMessage(TXT_AI_DEBUG_SERVER_ONLY, INVALID_STRING_ID, 0, 0);
	AllocateWindowDescFront<AIDebugWindow>(_ai_debug_desc, 0);
	// Without a given company the window keeps the one it showed last; ShowCompanies replaces it
	// if it is gone.
	if (company == INVALID_COMPANY) return;
	// Looked up by its class, as the window may have been open before.
	static_cast<AIDebugWindow *>(FindWindowById(WCL_AI_DEBUG, 0))->ChangeToAI(company);
}

void ShowAIDebugWindowIfAIError()
{
	if (FollowsServer()) return;
	for (CompanyID company = COMPANY_FIRST; company < MAX_COMPANIES; ++company) {
		// Stops at the first dead script, the one with the lowest company number; the red buttons
		// tell of the others.
		if (IsComputerPlayer(company) && HasDied(company)) return ShowAIDebugWindow(company);
	}
}
