/**
 * Puts together the face of a company's manager: at random, or part by part. Nothing changes before the player accepts
 * it. Invariant: every part of the face exists.
 */
#include "gui/company/manager_face_gui.h"

#include <algorithm>
#include <cstdlib>
#include <limits>

#include "base/random_func.h"
#include "catalogue/sprites.h"
#include "catalogue/texts/common.h"
#include "catalogue/texts/face.h"
#include "catalogue/texts/saveload.h"
#include "command/command_func.h"
#include "company/company_base.h"
#include "company/company_commands.h"
#include "company/manager_face.h"
#include "gfx/gfx_func.h"
#include "gui/map/place_window.h"
#include "settings/misc_settings.h"
#include "text/strings_func.h"
#include "window/draw.h"
#include "window/error.h"
#include "window/query.h"
#include "window/window.h"

using namespace widgets;

namespace {

/** What the player chooses one by one, in the order of the window. */
enum FaceRow {
	// The values index _rows, so a new row needs an entry there at the same position, besides its
	// MakeRow() in the widget tree.
	ROW_HAIR,
	ROW_EYEBROWS,
	ROW_EYE_COLOUR,
	ROW_GLASSES,
	ROW_NOSE,
	ROW_LIPS, ///< or the moustache
	ROW_CHIN,
	ROW_JACKET,
	ROW_COLLAR,
	ROW_TIE_EARRING,
	ROW_END,
};

/** The widgets of a row. */
enum RowWidget {
	// MakeRow() adds these to the index of a row's first widget and GetRowWidget() gets them back
	// as a remainder, so they have to count up from 0 without gaps.
	RW_LABEL,
	RW_LESS,
	RW_VALUE,
	RW_MORE,
	RW_END,
};

// Man and woman have a button in the simple plane and another in the advanced one. W_ROWS has to
// stay behind the single widgets, because the handlers take whatever isn't below it for a part of
// a row.
enum ManagerFaceWidgets {
	W_CAPTION,
	W_TOGGLE_SIZE,
	W_CANCEL,
	W_ACCEPT,
	W_MALE,
	W_FEMALE,
	W_MALE_ADVANCED,
	W_FEMALE_ADVANCED,
	W_PLANES_FILE,
	W_PLANES_SIMPLE,
	W_PLANES_ADVANCED,
	W_RANDOM,
	W_TOGGLE_MODE,
	W_FACE,
	W_LOAD,
	W_NUMBER,
	W_SAVE,
	W_GROUP_1,
	W_GROUP_2,
	W_LABEL_HAS_MOUSTACHE_EARRING,
	W_HAS_MOUSTACHE_EARRING,
	W_LABEL_HAS_GLASSES,
	W_HAS_GLASSES,
	W_ROWS, ///< RW_END widgets for each row
	// With 10 rows of 4 widgets this is W_ROWS + 40, one past the last arrow.
	W_ROWS_END = W_ROWS + ROW_END * RW_END,
};

constexpr Fill WIDE{1, 0};
constexpr Fill HIGH{0, 1};

// Rows are laid out by index: ROW_EYEBROWS is 1, so its widgets run from W_ROWS + 4 for the label
// to W_ROWS + 7 for the right arrow. Label and number stay empty here, because both depend on the
// face and are drawn in DrawWidget().
constexpr auto MakeRow(FaceRow row, StringID tip)
{
	const int first = W_ROWS + row * RW_END;
	return Row{
		Empty{Index{first + RW_LABEL}, WIDE},
		ArrowButton{Index{first + RW_LESS}, ARROW_DECREASE, Tip{tip}},
		PushTextButton{Index{first + RW_VALUE}, TXT_COMMON_EMPTY, tip},
		ArrowButton{Index{first + RW_MORE}, ARROW_INCREASE, Tip{tip}},
	};
}

// Each Planes holds a single plane, which SelectDisplayPlanes() shows as plane 0 or hides with
// PLANE_NONE. In the right column the simple and the advanced plane take turns; the one on the
// left appears together with the advanced one. The texts given here for W_RANDOM and W_TOGGLE_MODE
// are replaced there as well.
constexpr Widgets _nested_select_company_manager_face_widgets{
	COLOUR_GREY,
	Row{
		CloseBox{},
		Caption{W_CAPTION, TXT_FACE_WINDOW_CAPTION},
		ImageButton{W_TOGGLE_SIZE, SPR_ICON_WINDOW_SIZE, TXT_FACE_WINDOW_TIP_SIZE},
	},
	Panel{
		Spacer{MinSize{0, 2}},
		Row{
			Spacing{2, 2, 2},
			Column{
				Row{Spacer{WIDE}, Empty{W_FACE, MinSize{92, 119}}, Spacer{WIDE}},
				Spacer{MinSize{0, 2}},
				PushTextButton{W_RANDOM, TXT_FACE_WINDOW_BUTTON_NEW, TXT_FACE_WINDOW_TIP_RANDOM, WIDE},
				Planes{
					W_PLANES_FILE,
					Column{
						Spacer{MinSize{0, 5}, HIGH},
						PushTextButton{W_LOAD, TXT_FACE_WINDOW_BUTTON_LOAD, TXT_FACE_WINDOW_TIP_LOAD, WIDE},
						PushTextButton{W_NUMBER, TXT_FACE_WINDOW_BUTTON_NUMBER, TXT_FACE_WINDOW_TIP_NUMBER, WIDE},
						PushTextButton{W_SAVE, TXT_SAVELOAD_SAVE, TXT_FACE_WINDOW_TIP_SAVE, WIDE},
						Spacer{MinSize{0, 5}, HIGH},
					},
				},
			},
			Column{
				PushTextButton{W_TOGGLE_MODE, TXT_FACE_WINDOW_BUTTON_ADVANCED, TXT_FACE_WINDOW_TIP_ADVANCED, WIDE},
				Spacer{MinSize{0, 2}},
				Planes{
					W_PLANES_SIMPLE,
					Column{
						Spacer{HIGH},
						TextButton{W_MALE, TXT_FACE_WINDOW_BUTTON_MALE, TXT_FACE_WINDOW_TIP_MALE, WIDE},
						TextButton{W_FEMALE, TXT_FACE_WINDOW_BUTTON_FEMALE, TXT_FACE_WINDOW_TIP_FEMALE, WIDE},
						Spacer{HIGH},
					},
				},
				Planes{
					W_PLANES_ADVANCED,
					Column{
						Spacer{MinSize{0, 2}},
						Row{
							NCF_EQUAL_SIZE,
							TextButton{W_MALE_ADVANCED, TXT_FACE_WINDOW_BUTTON_MALE, TXT_FACE_WINDOW_TIP_MALE, WIDE},
							TextButton{
								W_FEMALE_ADVANCED, TXT_FACE_WINDOW_BUTTON_FEMALE, TXT_FACE_WINDOW_TIP_FEMALE, WIDE},
						},
						Spacer{MinSize{0, 2}},
						Row{
							NCF_EQUAL_SIZE,
							TextButton{W_GROUP_1, TXT_FACE_WINDOW_BUTTON_GROUP_1, TXT_FACE_WINDOW_TIP_GROUP_1, WIDE},
							TextButton{W_GROUP_2, TXT_FACE_WINDOW_BUTTON_GROUP_2, TXT_FACE_WINDOW_TIP_GROUP_2, WIDE},
						},
						Spacer{MinSize{0, 4}},
						Row{
							Empty{W_LABEL_HAS_MOUSTACHE_EARRING, WIDE},
							PushTextButton{W_HAS_MOUSTACHE_EARRING, TXT_COMMON_EMPTY,
								TXT_FACE_WINDOW_TIP_HAS_MOUSTACHE_OR_EARRING},
						},
						Row{
							Empty{W_LABEL_HAS_GLASSES, WIDE},
							PushTextButton{W_HAS_GLASSES, TXT_COMMON_EMPTY, TXT_FACE_WINDOW_TIP_HAS_GLASSES},
						},
						Spacer{MinSize{0, 2}},
						MakeRow(ROW_HAIR, TXT_FACE_WINDOW_TIP_HAIR),
						MakeRow(ROW_EYEBROWS, TXT_FACE_WINDOW_TIP_EYEBROWS),
						MakeRow(ROW_EYE_COLOUR, TXT_FACE_WINDOW_TIP_EYE_COLOUR),
						MakeRow(ROW_GLASSES, TXT_FACE_WINDOW_TIP_GLASSES),
						MakeRow(ROW_NOSE, TXT_FACE_WINDOW_TIP_NOSE),
						MakeRow(ROW_LIPS, TXT_FACE_WINDOW_TIP_LIPS_OR_MOUSTACHE),
						MakeRow(ROW_CHIN, TXT_FACE_WINDOW_TIP_CHIN),
						MakeRow(ROW_JACKET, TXT_FACE_WINDOW_TIP_JACKET),
						MakeRow(ROW_COLLAR, TXT_FACE_WINDOW_TIP_COLLAR),
						MakeRow(ROW_TIE_EARRING, TXT_FACE_WINDOW_TIP_TIE_OR_EARRING),
						Spacer{HIGH},
					},
				},
			},
		},
		Spacer{MinSize{0, 2}},
	},
	Row{
		NCF_EQUAL_SIZE,
		PushTextButton{W_CANCEL, TXT_COMMON_CANCEL, TXT_FACE_WINDOW_TIP_CANCEL, WIDE},
		PushTextButton{W_ACCEPT, TXT_COMMON_OK, TXT_FACE_WINDOW_TIP_OK, WIDE},
	},
};

constexpr WindowDesc _select_company_manager_face_desc{
	.cls = WCL_COMPANY_MANAGER_FACE,
	.flags = WDFL_CONSTRUCTION | WDFL_AUTO_RAISE,
	.nwid_parts = _nested_select_company_manager_face_widgets,
};

/** What a row changes, and its label. */
struct RowInfo {
	// For the row of the lips this is CMFV_LIPS; GetPart() turns it into the moustache when the
	// face has one.
	CompanyManagerFaceVariable part;
	StringID label;
	StringID other_label; ///< of men with a moustache, or of women
};

// In the order of FaceRow, as GetRow() relies on it. Rows whose name doesn't depend on the face
// carry the same label twice, so GetRowLabel() needs no special case for them.
constexpr RowInfo _rows[ROW_END] = {
	{CMFV_HAIR, TXT_FACE_LABEL_HAIR, TXT_FACE_LABEL_HAIR},
	{CMFV_EYEBROWS, TXT_FACE_LABEL_EYEBROWS, TXT_FACE_LABEL_EYEBROWS},
	{CMFV_EYE_COLOUR, TXT_FACE_LABEL_EYE_COLOUR, TXT_FACE_LABEL_EYE_COLOUR},
	{CMFV_GLASSES, TXT_FACE_LABEL_GLASSES, TXT_FACE_LABEL_GLASSES},
	{CMFV_NOSE, TXT_FACE_LABEL_NOSE, TXT_FACE_LABEL_NOSE},
	{CMFV_LIPS, TXT_FACE_LABEL_LIPS, TXT_FACE_LABEL_MOUSTACHE},
	{CMFV_CHIN, TXT_FACE_LABEL_CHIN, TXT_FACE_LABEL_CHIN},
	{CMFV_JACKET, TXT_FACE_LABEL_JACKET, TXT_FACE_LABEL_JACKET},
	{CMFV_COLLAR, TXT_FACE_LABEL_COLLAR, TXT_FACE_LABEL_COLLAR},
	{CMFV_TIE_EARRING, TXT_FACE_LABEL_TIE, TXT_FACE_LABEL_EARRING},
};

// Works on its own copy of the manager's face. Clicks and typed numbers change the copy through
// Take(), which corrects it and asks for a repaint; OnPaint() then derives from it which buttons
// are pressed or disabled, so the handlers don't have to keep track of that. The window number is
// the company, whose colour the portrait takes.
struct SelectCompanyManagerFaceWindow : Window {
	SelectCompanyManagerFaceWindow(const WindowDesc &desc, int company, Window *parent)
		: face(Company::Get(company)->manager_face)
	{
		// The company's own face is corrected too, as Take() does with later ones, so the
		// invariant holds from the start.
		ScaleAllCompanyManagerFaceBits(this->face);
		this->owner = static_cast<Owner>(company);
		this->parent = parent;
		this->CreateNestedTree(desc);
		// Needs the widgets that CreateNestedTree() makes, and has to come before
		// FinishInitNested(), so that the window gets the size of the planes on show.
		this->SelectDisplayPlanes();
		this->FinishInitNested(desc, company);
	}

	void OnInit() override
	{
		const Dimension left = GetSpriteSize(SPR_ARROW_LEFT_RIGHT);
		const Dimension right = GetSpriteSize(SPR_ARROW_LEFT_RIGHT + 1);
		constexpr uint32_t FRAMES = 6; // of both arrow buttons
		const uint32_t arrows = left.width + right.width + FRAMES;

		Dimension number;
		// Digits can differ in width, so each number is measured. A part with more than 12 values
		// would need a higher limit here.
		for (int value = 1; value <= 12; value++) {
			SetDParam(0, value);
			MakeRoomFor(&number, {}, TXT_COMMON_PLAIN_NUMBER);
		}
		const Dimension yes_no = maxdim(GetStringBoundingBox(TXT_FACE_YES), GetStringBoundingBox(TXT_FACE_NO));
		// A button with yes or no is as wide as a number with its two arrows, so both kinds end at
		// the same edges. With numbers 14 wide, arrows of 22 in all and yes or no 20 wide, it gets
		// max(14 + 22 + 4, 20 + 4) = 40, which leaves 40 - 22 = 18 for the number.
		this->yes_no_size = {std::max(number.width + arrows + 4, yes_no.width + 4), yes_no.height + 2};
		this->number_size = {this->yes_no_size.width - arrows, number.height + 2};
	}

	void UpdateWidgetSize(int widget, Dimension *size, const Dimension &, Dimension *, Dimension *) override
	{
		switch (widget) {
			case W_LABEL_HAS_MOUSTACHE_EARRING:
				// Room for both texts, because clicking on man or woman swaps them while the
				// window is open.
				MakeRoomFor(size, {4, 2}, {TXT_FACE_LABEL_HAS_MOUSTACHE, TXT_FACE_LABEL_HAS_EARRING});
				break;
			case W_LABEL_HAS_GLASSES: MakeRoomFor(size, {4, 2}, TXT_FACE_LABEL_HAS_GLASSES); break;
			case W_HAS_MOUSTACHE_EARRING:
			case W_HAS_GLASSES: *size = this->yes_no_size; break;
			default:
				// GetRow() and GetRowWidget() make sense only from W_ROWS on; the other widgets
				// keep the size from the widget tree.
				if (widget < W_ROWS) break;
				if (GetRowWidget(widget) == RW_LABEL)
					MakeRoomFor(size, {4, 2}, {GetRow(widget).label, GetRow(widget).other_label});
				if (GetRowWidget(widget) == RW_VALUE) *size = this->number_size;
		}
	}

	void OnPaint() override
	{
		const bool woman = this->IsWoman();
		// The buttons of both modes are set, even those in the hidden plane, so they are right as
		// soon as the mode changes.
		this->SetWidgetsLoweredState(!woman, W_MALE, W_MALE_ADVANCED);
		this->SetWidgetsLoweredState(woman, W_FEMALE, W_FEMALE_ADVANCED);
		const bool second_group = GetCompanyManagerFaceBits(this->face, CMFV_ETHNICITY) != 0;
		this->SetWidgetLoweredState(W_GROUP_1, !second_group);
		this->SetWidgetLoweredState(W_GROUP_2, second_group);
		for (int widget = W_ROWS; widget < W_ROWS_END; widget++) {
			// Arrows and number of a row are disabled together, since CanChoose() looks only at
			// the row's part.
			if (GetRowWidget(widget) != RW_LABEL) this->SetWidgetDisabledState(widget, !this->CanChoose(widget));
		}
		// Comes after the states are set, because DrawWidget() reads them: a disabled row shows no
		// number.
		this->DrawWidgets();
	}

	void DrawWidget(const Rect &r, int widget) const override
	{
		switch (widget) {
			case W_FACE:
				DrawCompanyManagerFace(this->face, Company::Get(this->window_number)->colour, r.left, r.top);
				break;
			case W_LABEL_HAS_MOUSTACHE_EARRING:
				DrawLabel(r, this->IsWoman() ? TXT_FACE_LABEL_HAS_EARRING : TXT_FACE_LABEL_HAS_MOUSTACHE);
				break;
			case W_LABEL_HAS_GLASSES: DrawLabel(r, TXT_FACE_LABEL_HAS_GLASSES); break;
			case W_HAS_MOUSTACHE_EARRING:
			case W_HAS_GLASSES:
				this->DrawValue(r, widget, this->GetValue(this->GetSwitch(widget)) != 0 ? TXT_FACE_YES : TXT_FACE_NO);
				break;
			default:
				if (widget < W_ROWS) break;
				if (GetRowWidget(widget) == RW_LABEL) DrawLabel(r, this->GetRowLabel(GetRow(widget)));
				if (GetRowWidget(widget) == RW_VALUE && !this->IsWidgetDisabled(widget)) {
					// Values count from 0, but the player sees them from 1, so value 0 appears as
					// 1.
					SetDParam(0, this->GetValue(this->GetPart(widget)) + 1);
					this->DrawValue(r, widget, TXT_COMMON_PLAIN_NUMBER);
				}
		}
	}

	void OnClick(Point, int widget, int) override
	{
		switch (widget) {
			case W_TOGGLE_SIZE:
			case W_TOGGLE_MODE:
				this->advanced = !this->advanced;
				// Has to come before GrowWindow(), so that it works with the planes now on show.
				this->SelectDisplayPlanes();
				GrowWindow(this, 0);
				return;
			// Goes on into W_CANCEL, as both close the window and differ only in this command.
			// Nothing uses the window after Close().
			case W_ACCEPT: DoCommandP(0, NewManagerFace{this->face}, CMD_SET_COMPANY_MANAGER_FACE); [[fallthrough]];
			case W_CANCEL: this->Close(); return;
			case W_MALE:
			// Sets the gender alone; Take() then fits the other parts to the new kind of face.
			case W_MALE_ADVANCED: this->Set(CMFV_GENDER, 0); break;
			case W_FEMALE:
			case W_FEMALE_ADVANCED: this->Set(CMFV_GENDER, 1); break;
			case W_GROUP_1: this->Set(CMFV_ETHNICITY, 0); break;
			case W_GROUP_2: this->Set(CMFV_ETHNICITY, 1); break;
			case W_RANDOM: this->TakeRandomFace(); break;
			case W_LOAD:
				// The saved face takes the same way as any other, so it is corrected before it is
				// shown.
				this->Take(_company_manager_face);
				ShowNote(TXT_FACE_MESSAGE_LOADED);
				break;
			case W_SAVE:
				// Saves what the window shows, even if the player cancels afterwards, and replaces
				// the face saved before.
				_company_manager_face = this->face;
				ShowNote(TXT_FACE_MESSAGE_SAVED);
				break;
			case W_NUMBER: {
				// Enough for any number of 32 bits, the largest being 4294967295.
				constexpr int DIGITS = 10;
				SetDParam(0, this->face);
				// Returns before the player has typed anything; the answer arrives in
				// OnQueryTextFinished().
				ShowQueryString(
					TXT_COMMON_PLAIN_NUMBER, TXT_FACE_QUERY_NUMBER_CAPTION, DIGITS + 1, 0, this, CS_NUMERAL);
				break;
			}
			case W_HAS_MOUSTACHE_EARRING:
			case W_HAS_GLASSES: {
				const CompanyManagerFaceVariable part = this->GetSwitch(widget);
				// The comparison gives 1 for a part that is off and 0 for one that is on, so each
				// click switches it over.
				this->Set(part, this->GetValue(part) == 0);
				break;
			}
			default:
				// Labels don't react. A click on the number steps forward like the right arrow,
				// since only RW_LESS goes back.
				if (widget >= W_ROWS && GetRowWidget(widget) != RW_LABEL) {
					this->Step(this->GetPart(widget), GetRowWidget(widget) == RW_LESS ? -1 : 1);
				}
		}
	}

	void OnQueryTextFinished(const std::optional<std::string> &text) override
	{
		// No text at all means that the query was cancelled, which leaves the face as it is. An
		// empty text was confirmed, so that one gets an error message.
		if (!text) return;
		if (text->empty()) {
			ShowErrorMessage(TXT_FACE_MESSAGE_NUMBER_INVALID, INVALID_STRING_ID, 0, 0);
			return;
		}
		// Of the type that strtoull() returns, as std::min() needs two arguments of one type.
		// Without this limit the conversion would cut off the upper bits: with a face of 32 bits,
		// 4294967296 would become 0 instead of 4294967295.
		constexpr unsigned long long LARGEST = std::numeric_limits<CompanyManagerFace>::max();
		// The number may stand for no valid face. Take() corrects it, so the number offered next
		// time can differ from the one typed.
		this->Take(std::min(std::strtoull(text->c_str(), nullptr, 10), LARGEST));
		ShowNote(TXT_FACE_MESSAGE_NUMBER_SET);
	}

private:
	// For W_ROWS + 6, 6 / 4 = 1 is the row of the eyebrows and 6 % 4 = 2 is RW_VALUE. Neither
	// method checks that the widget belongs to a row.
	static const RowInfo &GetRow(int widget) { return _rows[(widget - W_ROWS) / RW_END]; }
	static RowWidget GetRowWidget(int widget) { return static_cast<RowWidget>((widget - W_ROWS) % RW_END); }

	bool IsWoman() const { return this->GetValue(CMFV_GENDER) != 0; }
	bool HasMoustache() const { return HasFacePart(this->face, CMFV_MOUSTACHE); }
	unsigned GetValue(CompanyManagerFaceVariable part) const { return GetCompanyManagerFaceBits(this->face, part); }
	// The count depends on the kind of face, so it has to be asked for anew after a change and not
	// kept.
	int CountValues(CompanyManagerFaceVariable part) const
	{
		return _cmf_info[part].valid_values[GetFaceKind(this->face)];
	}

	/** What a row's buttons change in this face. */
	CompanyManagerFaceVariable GetPart(int widget) const
	{
		// Lips and moustache share a row, so the answer can change with each click on man, woman
		// or W_HAS_MOUSTACHE_EARRING.
		const CompanyManagerFaceVariable part = GetRow(widget).part;
		return part == CMFV_LIPS && this->HasMoustache() ? CMFV_MOUSTACHE : part;
	}
	StringID GetRowLabel(const RowInfo &row) const
	{
		// Only the row of the lips goes by the moustache. The others go by gender, which shows
		// only for tie and earring, as the rest have two equal labels.
		const bool other = row.part == CMFV_LIPS ? this->HasMoustache() : this->IsWoman();
		return other ? row.other_label : row.label;
	}
	/** What a button with yes and no switches. */
	CompanyManagerFaceVariable GetSwitch(int widget) const
	{
		if (widget == W_HAS_GLASSES) return CMFV_HAS_GLASSES;
		return this->IsWoman() ? CMFV_HAS_TIE_EARRING : CMFV_HAS_MOUSTACHE;
	}
	bool CanChoose(int widget) const
	{
		const CompanyManagerFaceVariable part = this->GetPart(widget);
		// Without glasses there is nothing to choose in their row, and a part with a single value
		// would step from 0 to 0.
		return HasFacePart(this->face, part) && this->CountValues(part) > 1;
	}

	// After the constructor, face is changed only here. The correction has to follow the
	// assignment, since a new gender or group can leave other parts with values that don't exist
	// for it.
	void Take(CompanyManagerFace new_face)
	{
		this->face = new_face;
		ScaleAllCompanyManagerFaceBits(this->face);
		this->SetDirty();
	}
	void Set(CompanyManagerFaceVariable part, unsigned value)
	{
		CompanyManagerFace changed = this->face;
		SetCompanyManagerFaceBits(changed, part, value);
		this->Take(changed);
	}
	/** The first value follows the last one. */
	void Step(CompanyManagerFaceVariable part, int by)
	{
		// Adding count before taking the remainder keeps a step back from 0 out of the negative
		// numbers: with 5 values, (0 - 1 + 5) % 5 = 4, and forwards (4 + 1 + 5) % 5 = 0. The count
		// must not be 0; CanChoose() disables the buttons of parts with fewer than two values.
		const int count = this->CountValues(part);
		const unsigned value = (static_cast<int>(this->GetValue(part)) + by + count) % count;
		/* What is left of the lips in the bits that both share could make the new moustache invalid. */
		this->Set(part == CMFV_MOUSTACHE ? CMFV_LIPS : part, value);
	}
	void TakeRandomFace()
	{
		// Keeps what the player can choose in the current mode: gender and group in advanced mode,
		// only gender in simple mode. The other bits are plain random ones, which Take() turns
		// into existing parts.
		const CompanyManagerFaceVariable kept = this->advanced ? CMFV_GEN_ETHN : CMFV_GENDER;
		CompanyManagerFace random = InteractiveRandom();
		SetCompanyManagerFaceBits(random, kept, this->GetValue(kept));
		this->Take(random);
	}

	// Has to be called after each change of advanced, as planes, texts and tips don't follow by
	// themselves.
	void SelectDisplayPlanes()
	{
		const int if_advanced = this->advanced ? 0 : PLANE_NONE;
		this->GetWidget<NWidgetStacked>(W_PLANES_FILE)->SetDisplayedPlane(if_advanced);
		this->GetWidget<NWidgetStacked>(W_PLANES_ADVANCED)->SetDisplayedPlane(if_advanced);
		this->GetWidget<NWidgetStacked>(W_PLANES_SIMPLE)->SetDisplayedPlane(this->advanced ? PLANE_NONE : 0);
		this->GetWidget<NWidgetCore>(W_RANDOM)->SetDataTip(
			this->advanced ? TXT_FACE_WINDOW_BUTTON_RANDOM : TXT_FACE_WINDOW_BUTTON_NEW, TXT_FACE_WINDOW_TIP_RANDOM);
		// The button names the mode it leads to, not the one on show.
		this->GetWidget<NWidgetCore>(W_TOGGLE_MODE)
			->SetDataTip(this->advanced ? TXT_FACE_WINDOW_BUTTON_SIMPLE : TXT_FACE_WINDOW_BUTTON_ADVANCED,
				this->advanced ? TXT_FACE_WINDOW_TIP_SIMPLE : TXT_FACE_WINDOW_TIP_ADVANCED);
	}

	static void DrawLabel(const Rect &r, StringID label)
	{
		// The margins of 2 at either side and 1 at the top fit the extra {4, 2} in
		// UpdateWidgetSize().
		DrawString(r.left + 2, r.right - 2, r.top + 1, label, TC_BLACK, ALIGN_RIGHT);
	}
	/** The text of a button, which moves when it is pressed. */
	void DrawValue(const Rect &r, int widget, StringID text) const
	{
		// Used as a number of pixels, 0 or 1. Both sides move inwards by it, so the centre stays
		// where it is and the text moves only down.
		const int pressed = this->IsWidgetLowered(widget);
		DrawString(r.left + pressed, r.right - pressed, r.top + 1 + pressed, text, TC_BLACK, ALIGN_CENTRE);
	}

	CompanyManagerFace face;
	// Not kept between windows, so each one opens in simple mode.
	bool advanced = false;
	// Both sizes are found in OnInit(), before UpdateWidgetSize() hands them out.
	Dimension yes_no_size;
	Dimension number_size;
};

} // namespace

void ShowManagerFaceWindow(CompanyID company, Window *parent)
{
	// A company has one such window at most. If it is already open, it comes to the front with its
	// unsaved changes, and parent isn't used.
	if (BringWindowToFrontById(WCL_COMPANY_MANAGER_FACE, company) != nullptr) return;
	OpenWindow<SelectCompanyManagerFaceWindow>(_select_company_manager_face_desc, company, parent);
}
