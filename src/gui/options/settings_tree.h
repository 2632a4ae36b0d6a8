/**
 * The advanced settings as a tree: pages that can be folded, with settings and further pages on them.
 */
#pragma once

#include <cstdint>
#include <vector>

#include "base/strings_type.h"
#include "settings/setting_desc.h"

struct SettingEntry;
using SettingsPage = std::vector<SettingEntry>;

/** A setting, or a page with its title. */
struct SettingEntry {
	SettingEntry(const char *name);
	SettingEntry(StringID title, SettingsPage page) : title(title), page(std::move(page)) {}

	int index = 0;                        ///< of the setting in its table; found with the next one
	const SettingDesc *setting = nullptr; ///< null for a page

	StringID title = INVALID_STRING_ID;
	SettingsPage page;
	bool folded = true;
};

/** An entry that can be seen, and the lines that lead to it. */
struct SettingsRow {
	SettingEntry *entry;
	int level;            ///< 0 for the main page
	bool last;            ///< on its page
	uint32_t ended_pages; ///< a bit for each level above whose page has nothing further below
};

/** All settings, on folded pages. */
SettingsPage MakeSettingsTree();

/** What is not folded away, from top to bottom. */
std::vector<SettingsRow> ListSettingsRows(SettingsPage &tree);
