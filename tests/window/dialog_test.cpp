/**
 * Lists below buttons, boxes to type into, and questions.
 */
#include "support/test_window.h"

#include "catalogue/texts/common.h"
#include "support/test_pictures.h"
#include "support/test_screen.h"
#include "window/dropdown.h"
#include "window/osk.h"
#include "window/query.h"
#include "window/querystring.h"

using namespace widgets;
using Heard = std::vector<std::string>;

namespace {

// Widget 0 is the button that the lists below open from. Its smallest width of 150 is also the
// width LongListsScroll expects of the list.
constexpr Widgets _widgets{COLOUR_GREY, Row{Caption{}}, Dropdown{Index{0}, MinSize{150, 12}}};
constexpr WindowDesc _desc{.cls = WCL_TOWN_VIEW, .nwid_parts = _widgets};
// INVALID_STRING_ID ends the array. That leaves three choices with the values 0 to 2, so a mask of
// 0b111 covers them all.
constexpr StringID _choices[] = {TXT_COMMON_OK, TXT_COMMON_CANCEL, TXT_COMMON_DEFAULT, INVALID_STRING_ID};

// Sends each byte as a key of its own with no key code in the upper 16 bits, so only ASCII text
// arrives as written.
void Type(const char *text)
{
	for (; *text != '\0'; text++) HandleKeypress(*text);
}

// The callback given to ShowQuery captures nothing, so it needs a place outside the test to leave
// its answers.
std::vector<bool> _answers;

/** Whoever gets no answer from it closes. */
struct ImpatientWindow : HearingWindow {
	using HearingWindow::HearingWindow;
	// Closes the window from within its own callback. ShowQueryString reaches this when a second
	// question pushes out the first, and must then cope with an asker that is gone.
	void OnQueryTextFinished(const std::optional<std::string> &text) override
	{
		if (!text.has_value()) this->Close();
	}
};

} // namespace

TEST_F(WindowTest, ListsTellWhatWasChosen)
{
	// Focus moves whenever a list opens or closes. Those messages are dropped here, but clicks are
	// kept, so an empty result also means that no click was reported.
	const auto answers = [] {
		Heard selections = TakeHeard();
		std::erase_if(selections, [](const std::string &heard) { return heard.find("focus") != std::string::npos; });
		return selections;
	};
	Window *w = OpenWindow<HearingWindow>(_desc, 1);
	TakeHeard();
	// The first mask disables choice 1, the second hides choice 0. The list therefore shows choice
	// 1 in row 0, where it can't be chosen, and choice 2 in row 1.
	ShowDropDownMenu(w, _choices, 0, 0, 0b010, 0b001);
	Window *list = FindWindowById(WCL_DROPDOWN_MENU, 0);
	ASSERT_NE(list, nullptr);
	EXPECT_TRUE(w->IsWidgetLowered(0));
	EXPECT_EQ(list->top, w->top + w->height);
	Frame();

	const auto click_item = [&](int item) {
		// Rows are 10 pixels high, and 5 lands inside the first one: item 1 is clicked at top +
		// 15.
		Click(list->left + 10, list->top + 5 + item * 10);
		for (int i = 0; i < 5; i++) Frame();
	};
	click_item(0);
	EXPECT_FALSE(list->IsClosed()) << "it is disabled";
	click_item(1);
	EXPECT_EQ(FindWindowById(WCL_DROPDOWN_MENU, 0), nullptr);
	EXPECT_FALSE(w->IsWidgetLowered(0));
	// Window 1, widget 0, value 2: the value is the position in _choices, not the row that was
	// clicked, which was 1.
	EXPECT_EQ(answers(), Heard{"1 select 0 2"});

	// The list is opened directly and not by a click, so the state of a held button has to be set
	// by hand first.
	_left_button_down = _left_button_clicked = true;
	ShowDropDownMenu(w, _choices, 0, 0);
	list = FindWindowById(WCL_DROPDOWN_MENU, 0);
	MoveTo(list->left + 10, list->top + 15);
	Release();
	Frame();
	EXPECT_EQ(answers(), Heard{"1 select 0 1"}) << "with the button held all the way to the choice";

	// All three choices are hidden, and an empty list must not open at all.
	ShowDropDownMenu(w, _choices, 0, 0, 0, 0b111);
	EXPECT_EQ(FindWindowById(WCL_DROPDOWN_MENU, 0), nullptr) << "nothing to choose from";

	// Opens a list of two items while the button is held, and lets go with the pointer still on
	// the button. The answer can then come only from the marked item; -1 marks none.
	const auto tap = [&](int selected, int disabled) {
		const Rect button = w->GetWidget<NWidgetBase>(0)->GetCurrentRect();
		_left_button_down = _left_button_clicked = true;
		MoveTo(w->left + button.left + 5, w->top + button.top + 5);
		DropDownList items;
		for (int i = 0; i < 2; i++) {
			items.push_back(std::make_unique<DropDownListStringItem>(_choices[i], i, i == disabled));
		}
		ShowDropDownList(w, std::move(items), selected, 0, 0, false, true);
		Frame();
		Release();
		EXPECT_EQ(FindWindowById(WCL_DROPDOWN_MENU, 0), nullptr);
		return answers();
	};
	EXPECT_EQ(tap(1, 0), Heard{"1 select 0 1"}) << "a short press takes what is marked";
	EXPECT_EQ(tap(1, 1), Heard{}) << "but nothing that is disabled";
	EXPECT_EQ(tap(-1, 0), Heard{}) << "or isn't there";

	// The last tap left the pointer on the button. It is moved away so that the list isn't opened
	// under it.
	MoveTo(600, 400);
	ShowDropDownMenu(w, _choices, 0, 0);
	Frame();
	Click(w, 0);
	EXPECT_EQ(FindWindowById(WCL_DROPDOWN_MENU, 0), nullptr) << "a second click closes it";
	EXPECT_EQ(answers(), Heard{});
}

TEST_F(WindowTest, LongListsScroll)
{
	Window *w = OpenWindow<HearingWindow>(_desc, 1);
	DropDownList list;
	// A hundred rows of 10 pixels would need 1000, more than the 480 of the screen, so the list
	// has to be cut and scrolled.
	for (int i = 0; i < 100; i++) list.push_back(std::make_unique<DropDownListCharStringItem>("item", i));
	ShowDropDownList(w, std::move(list), 0, 0);
	const Window *dropdown = FindWindowById(WCL_DROPDOWN_MENU, 0);
	EXPECT_LE(dropdown->top + dropdown->height, 480);
	EXPECT_EQ(dropdown->width, 150);
	// Four pixels of the height belong to the frame; the rest is rows of 10.
	EXPECT_EQ(dropdown->vscroll.capacity, (dropdown->height - 4) / 10);
	EXPECT_EQ(dropdown->vscroll.count, 100);
}

TEST(Textbuf, KeepsItsLimitsAndItsCaret)
{
	const TempDirectory dir;
	const TestScreen screen("null", 1, 1);
	LoadLetters(dir);
	Textbuf tb;
	// The limit of 7 bytes includes the closing zero. "a" and the three bytes of the euro sign use
	// 5, so another euro sign would need 8 and is refused.
	InitializeTextBuffer(&tb, "a\xE2\x82\xAC", 7, 0); // "a€"
	EXPECT_FALSE(InsertTextBufferChar(&tb, 0x20AC));
	// The caret starts behind the text and steps over all three bytes of the euro sign at once,
	// from byte 4 to byte 1.
	EXPECT_TRUE(MoveTextBufferPos(&tb, WKC_LEFT));
	EXPECT_EQ(tb.caret_byte, 1);
	EXPECT_EQ(tb.caret_pixel, GetCharacterWidth(FS_NORMAL, 'a'));
	// Two more bytes make 6 and the closing zero 7: the buffer is now exactly full, which is why
	// 'b' is refused next.
	EXPECT_TRUE(InsertTextBufferChar(&tb, 0xE9));
	EXPECT_EQ(tb.text, "a\xC3\xA9\xE2\x82\xAC");
	EXPECT_FALSE(InsertTextBufferChar(&tb, 'b'));
	// The caret stands between the two long characters. Delete takes the one behind it and then
	// finds nothing more; backspace takes the one before it.
	EXPECT_TRUE(DeleteTextBufferChar(&tb, WKC_DELETE));
	EXPECT_FALSE(DeleteTextBufferChar(&tb, WKC_DELETE));
	EXPECT_TRUE(DeleteTextBufferChar(&tb, WKC_BACKSPACE));
	EXPECT_EQ(tb.text, "a");
	// Inserting ends at the line break but keeps what came before it.
	EXPECT_TRUE(InsertTextBufferText(&tb, "bc\nd"));
	EXPECT_EQ(tb.text, "abc");
	// Only three of the six digits fit, and those are kept: a text too long is cut, not refused.
	EXPECT_TRUE(InsertTextBufferText(&tb, "123456"));
	EXPECT_EQ(tb.text, "abc123");

	const uint16_t width = tb.pixel_width;
	// Now there are bytes to spare, but the width limit is just what the text needs, so even a
	// narrow letter is refused for its pixels.
	InitializeTextBuffer(&tb, "abc123", 64, width);
	EXPECT_EQ(tb.pixel_width, width);
	EXPECT_FALSE(InsertTextBufferChar(&tb, 'i'));
	EXPECT_TRUE(DeleteTextBufferAll(&tb));
	EXPECT_EQ(tb.pixel_width + tb.caret_byte + tb.caret_pixel, 0);

	Textbuf password{.is_secret = true};
	// Three characters in five bytes: a star stands for each character, not for each byte.
	InitializeTextBuffer(&password, "i\xE2\x82\xACW", 64, 0);
	EXPECT_EQ(password.GetShownText(), "***");
	MoveTextBufferPos(&password, WKC_LEFT);
	// Measured in stars. The widths of the real letters would give them away.
	EXPECT_EQ(password.caret_pixel, 2 * GetCharacterWidth(FS_NORMAL, '*')) << "the caret doesn't tell either";
}

TEST_F(WindowTest, TextsAreAskedForAndAnsweredOnce)
{
	Window *asker = OpenWindow<HearingWindow>(_desc, 1);
	// The default asks for digits only, starting from an empty text. What opening the question
	// makes heard is thrown away, so that answers() tells only what follows.
	const auto ask = [asker](QueryStringFlags flags = QUERY_NONE) {
		ShowQueryString(TXT_COMMON_EMPTY, TXT_COMMON_OK, 10, 0, asker, CS_NUMERAL, flags);
		TakeHeard();
	};
	const auto answers = [] {
		Heard texts = TakeHeard();
		std::erase_if(texts, [](const std::string &heard) { return heard.find("text") == std::string::npos; });
		return texts;
	};

	ask();
	// CS_NUMERAL lets no 'x' through, so "12" remains.
	Type("1x2");
	// Key codes go in the upper 16 bits; the lower ones, for the character, stay zero.
	HandleKeypress(WKC_RETURN << 16);
	EXPECT_EQ(answers(), Heard{"1 text 12"});
	ask();
	HandleKeypress(WKC_RETURN << 16);
	EXPECT_EQ(answers(), Heard{"1 text (none)"}) << "nothing has changed";
	// With this flag an unchanged text counts as an answer, here an empty one, which differs from
	// "(none)".
	ask(QUERY_REPORT_UNCHANGED);
	HandleKeypress(WKC_RETURN << 16);
	EXPECT_EQ(answers(), Heard{"1 text "});
	ask();
	Type("5");
	HandleKeypress(WKC_ESC << 16);
	EXPECT_EQ(answers(), Heard{"1 text (none)"});
	ask();
	// The second question pushes out the first, which must still be answered, with no text.
	ShowQueryString(TXT_COMMON_EMPTY, TXT_COMMON_OK, 10, 0, asker);
	EXPECT_EQ(answers(), Heard{"1 text (none)"}) << "there is only one question at a time";
	asker->Close();
	EXPECT_EQ(answers(), Heard{}) << "who closes hears nothing more";
	EXPECT_EQ(FindWindowById(WCL_QUERY_STRING, 0), nullptr);

	asker = OpenWindow<ImpatientWindow>(_desc, 2);
	// The second round closes the first question, whose answer closes the asker while
	// ShowQueryString is still running. No new question may be left open for it.
	for (int i = 0; i < 2; i++) ShowQueryString(TXT_COMMON_EMPTY, TXT_COMMON_OK, 10, 0, asker);
	EXPECT_TRUE(asker->IsClosed());
	EXPECT_EQ(FindWindowById(WCL_QUERY_STRING, 0), nullptr) << "nobody is left who asks";
}

TEST_F(WindowTest, TheKeyboardOnTheScreenShowsWhatIsTyped)
{
	static constexpr Widgets widgets{COLOUR_GREY, EditBox{Index{0}, MinSize{100, 12}}};
	static constexpr WindowDesc desc{.cls = WCL_SAVELOAD, .nwid_parts = widgets};
	struct NameWindow : QueryStringBaseWindow {
		NameWindow() : QueryStringBaseWindow(20)
		{
			this->InitNested(desc);
			// Typed letters go to the focused edit box; without this nothing would change on the
			// keyboard.
			this->SetFocusedWidget(0);
		}
	};
	NameWindow *w = OpenWindow<NameWindow>();
	ShowOnScreenKeyboard(w, 0, 0, 0);
	const Window *osk = FindWindowById(WCL_OSK, 0);
	ASSERT_NE(osk, nullptr);
	// Draws everything that opening made dirty and forgets it, so that only areas drawn because of
	// the typed letter are looked at later.
	DrawDirtyBlocks();
	TestScreen::Shown();
	Type("a");
	DrawDirtyBlocks();
	const auto is_on_keyboard = [osk](const Rect &r) {
		// True if the two areas overlap. Areas that only touch at an edge don't count.
		return r.left < osk->left + osk->width && r.right > osk->left && r.top < osk->top + osk->height &&
			   r.bottom > osk->top;
	};
	EXPECT_TRUE(std::ranges::any_of(TestScreen::Shown(), is_on_keyboard));
}

TEST_F(WindowTest, YesOrNoIsAnsweredOnce)
{
	const auto ask = [] {
		_answers.clear();
		ShowQuery(TXT_COMMON_OK, TXT_COMMON_OK, nullptr, [](Window *, bool confirmed) {
			// The question is already gone when its answer is told, so a callback can ask the next
			// one.
			EXPECT_EQ(FindWindowById(WCL_CONFIRM_QUERY, 0), nullptr);
			_answers.push_back(confirmed);
		});
		return FindWindowById(WCL_CONFIRM_QUERY, 0);
	};
	constexpr int NO = 2, YES = 3;

	Click(ask(), YES);
	// Comparing with a vector of one element also proves that the callback ran exactly once.
	EXPECT_EQ(_answers, std::vector{true});
	Click(ask(), NO);
	EXPECT_EQ(_answers, std::vector{false});
	ask();
	HandleKeypress(WKC_RETURN << 16);
	EXPECT_EQ(_answers, std::vector{true});
	ask();
	HandleKeypress(WKC_ESC << 16);
	EXPECT_EQ(_answers, std::vector{false});
	// Closing the window without pressing a button counts as no.
	ask()->Close();
	EXPECT_EQ(_answers, std::vector{false});

	const StringID question = TXT_COMMON_OK;
	for (int i = 0; i < 2; i++) ShowQuery(question, question, nullptr, nullptr);
	FindWindowById(WCL_CONFIRM_QUERY, 0)->Close();
	EXPECT_EQ(FindWindowById(WCL_CONFIRM_QUERY, 0), nullptr) << "asked twice, answered once";
}

/** A handheld has no second button to ask with. */
TEST_F(WindowTest, ButtonsTellWhatTheyDoWhileThePointerRests)
{
	// The panel can grow in steps of 10 pixels, as a list does, and that is what keeps its tooltip
	// from showing by itself below.
	static constexpr Widgets widgets{COLOUR_GREY,
		PushTextButton{Index{0}, TXT_COMMON_OK, TXT_COMMON_TIP_CLOSE_BOX, MinSize{100, 12}},
		Panel{Index{1}, TXT_COMMON_TIP_CLOSE_BOX, MinSize{100, 50}, Resize{0, 10}}};
	static constexpr WindowDesc desc{.cls = WCL_TOWN_VIEW, .nwid_parts = widgets};
	const Window *w = OpenWindow<HearingWindow>(desc);
	// Forty frames without a movement are enough for a tooltip to appear where one is due.
	const auto rest = [] {
		for (int frame = 0; frame < 40; frame++) Frame();
		return FindWindowById(WCL_TOOLTIPS, 0) != nullptr;
	};

	rest(); // wherever the pointer was
	MoveTo(w->left + 20, w->top + 6);
	EXPECT_EQ(FindWindowById(WCL_TOOLTIPS, 0), nullptr);
	EXPECT_TRUE(rest());
	// Still the same button, but moving 6 pixels takes the tooltip away and the rest has to begin
	// again.
	MoveTo(w->left + 26, w->top + 6);
	EXPECT_EQ(FindWindowById(WCL_TOOLTIPS, 0), nullptr);
	EXPECT_TRUE(rest());

	TakeHeard();
	Click(w->left + 26, w->top + 6);
	EXPECT_EQ(TakeHeard().back(), "0 click 1");
	EXPECT_FALSE(rest()); // who has clicked a button knows it
	MoveTo(w->left + 20, w->top + 40);
	EXPECT_FALSE(rest()); // a list may be being read

	MoveTo(w->left + 20, w->top + 6);
	EXPECT_TRUE(rest());
	// Looked up again because w is const here and can't be closed through it.
	FindWindowById(WCL_TOWN_VIEW, 0)->Close();
	EXPECT_FALSE(rest()) << "it explains nothing any more";
}
