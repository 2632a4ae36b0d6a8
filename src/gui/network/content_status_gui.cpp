/**
 * The window of a download.
 *
 * Invariant: no download goes on without it. Whoever closes it before the end, in whatever way, ends the download, too.
 */
#include "gui/network/content_status_gui.h"

#include <string>
#include <unordered_set>

#include "catalogue/texts/common.h"
#include "catalogue/texts/content.h"
#include "gfx/fontcache.h"
#include "gfx/gfx_func.h"
#include "network/content.h"
#include "text/strings_func.h"
#include "window/draw.h"
#include "window/window.h"

using namespace widgets;

namespace {

// Opening the window starts the download of what is marked, and the network client then reports to
// it as a ContentCallback. Progress reports move the bar and the counter of files; the report of
// the end either turns the cancel button into an OK button or closes the window. OnClose takes the
// window off the client's callbacks and closes the client unless the end has been reported.
enum DownloadStatusWidgets { W_PROGRESS, W_CANCEL };

constexpr Widgets _nested_network_content_download_status_window_widgets{
	COLOUR_GREY,
	Caption{TXT_CONTENT_DOWNLOAD_CAPTION, TXT_COMMON_TIP_TITLE_BAR},
	Panel{
		Empty{W_PROGRESS, TextLines{3, 32}, MinSize{350, 0}},
		Row{
			Padding{0, 0, 4, 0},
			Spacer{Fill{1, 0}},
			PushTextButton{W_CANCEL, COLOUR_WHITE, TXT_COMMON_CANCEL, MinSize{101, 12}},
			Spacer{Fill{1, 0}},
		},
	},
};

constexpr WindowDesc _network_content_download_status_window_desc{
	.default_pos = WPOS_CENTER,
	.cls = WCL_NETWORK_STATUS,
	.flags = WDFL_MODAL,
	.nwid_parts = _nested_network_content_download_status_window_widgets,
};

struct NetworkContentDownloadStatusWindow : Window, ContentCallback {
	// The download is asked for in the initializer list because total is const; the callback is
	// registered after that, in the body.
	explicit NetworkContentDownloadStatusWindow(Window *list) : total(_network_content_client.DownloadSelectedContent())
	{
		this->parent = list;
		_network_content_client.AddCallback(this);
		this->InitNested(_network_content_download_status_window_desc);
	}

	void DrawWidget(const Rect &r, int widget) const override
	{
		if (widget != W_PROGRESS) return;
		constexpr int MARGIN = 20;
		// Multiplied before it is divided, in 64 bits: with a width of 350 and half of the bytes
		// here, 310 * 500 / 1000 gives a bar of 155 pixels.
		const int bar = static_cast<int>((r.Width() - 2 * MARGIN) * this->bytes / this->total.bytes);
		DrawFrameRect(RowRect({r.left + MARGIN, r.top + 4, r.right - MARGIN, r.top + 14}).TakeStart(bar), COLOUR_MAUVE);

		SetDParam(0, this->bytes);
		SetDParam(1, this->total.bytes);
		SetDParam(2, this->bytes * 100 / this->total.bytes);
		int y = r.top + MARGIN;
		DrawString(r.left + 2, r.right - 2, y, TXT_CONTENT_DOWNLOAD_PROGRESS, TC_KEEP, ALIGN_CENTRE);

		SetDParamStr(0, this->file_name);
		// The file that is coming counts as well, so the first bytes of the third file already
		// show 3.
		SetDParam(1, this->begun.size());
		SetDParam(2, this->total.files);
		y += GetCharacterHeight(FS_NORMAL) + 5;
		DrawStringMultiLine(r.left + 2, r.right - 2, y, r.bottom, this->GetStatus(), TC_KEEP, ALIGN_CENTRE);
	}

	void OnClick(Point, int widget, int) override
	{
		if (widget == W_CANCEL) this->Close();
	}

	// What is told is added up, so more has to be the bytes since the last report and not their
	// sum.
	void OnDownloadProgress(const ContentInfo &ci, uint32_t more) override
	{
		this->begun.insert(ci.id);
		this->file_name = ci.file_name;
		this->bytes += more;
		this->SetDirty();
	}

	/** Why something is missing was said already. */
	void OnDownloadEnd(bool success) override
	{
		// Set before Close, because OnClose reads it and would otherwise close the client as for a
		// cancelled download.
		this->is_over = true;
		if (!success) return this->Close();
		// The button keeps its number, so OnClick closes the window for OK just as for cancel.
		this->GetWidget<NWidgetCore>(W_CANCEL)->data = TXT_COMMON_OK;
		this->SetDirty();
	}

protected:
	void OnClose() override
	{
		// Deregistered first, so that nothing the client reports while it closes can reach a
		// window that is going away.
		_network_content_client.RemoveCallback(this);
		if (!this->is_over) _network_content_client.Close();
		this->parent->SetDirty(); // it can download again
	}

private:
	StringID GetStatus() const
	{
		// Asked first, since begun isn't emptied at the end and would still name a file.
		if (this->is_over) return TXT_CONTENT_DOWNLOAD_DONE;
		return this->begun.empty() ? TXT_CONTENT_DOWNLOAD_ASKING : TXT_CONTENT_DOWNLOAD_FILE;
	}

	const ContentDownload total;
	std::unordered_set<ContentID> begun; ///< a file may come a second time
	std::string file_name;               ///< of the one that is coming
	uint64_t bytes = 0;
	bool is_over = false;
};

} // namespace

void ShowContentDownload(Window *list)
{
	// The constructor starts a download, so a second window must not even be made while one is
	// open.
	const bool is_busy = BringWindowToFrontById(WCL_NETWORK_STATUS, 0) != nullptr; // also on the way into a game
	if (!is_busy) OpenWindow<NetworkContentDownloadStatusWindow>(list);
}
