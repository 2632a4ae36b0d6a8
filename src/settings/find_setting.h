/**
 * Settings by the names that players and scripts use.
 */
#pragma once

#include <string>
#include <string_view>

#include "settings/setting_desc.h"

/**
 * The row of a name such as "difficulty.max_loan", "max_loan" or "company.engine_renew", and its number in its table;
 * null for an unknown name. Company settings come last.
 */
const SettingDesc *GetSettingFromName(std::string_view name, int *index = nullptr);

/** Whether a row belongs to the table of company settings. */
bool IsCompanySetting(const SettingDesc &row);

/** Whether a row holds a password, which is never shown. */
bool IsPassword(const SettingDesc &row);

/** The number of a company setting, which must exist. */
int GetCompanySettingIndex(std::string_view name);

/** A value as the console shows it; never a password. */
std::string ShowSetting(const SettingDesc &row, const void *variable);
