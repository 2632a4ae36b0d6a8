/**
 * Money for another player's company, in network games.
 */
#include <algorithm>
#include <cstdlib>
#include <utility>

#include "base/math_func.h"
#include "catalogue/texts/common.h"
#include "catalogue/texts/error.h"
#include "catalogue/texts/network.h"
#include "command/acting.h"
#include "command/clicked.h"
#include "command/command_func.h"
#include "command/command_procs.h"
#include "command/setting_cmd.h"
#include "company/company_base.h"
#include "company/company_commands.h"
#include "company/economy.h"
#include "gui/main/main_gui.h"
#include "network/chat.h"
#include "network/network_func.h"
#include "settings/currency.h"
#include "settings/game_settings.h"
#include "text/strings_func.h"
#include "window/outside.h"
#include "window/query.h"
#include "window/window_func.h"

namespace {

constexpr int MAX_AMOUNT_BYTES = 30;
constexpr int AMOUNT_WIDTH = 180;

CompanyID _receiver = INVALID_COMPANY; ///< who gets what the player is typing, while he does

/** What was typed, in the money that the game counts in. */
int64_t ReadAmount(const std::string &text)
{
	const int rate = _currency_specs[GetVisibleSettings().locale.currency].rate;
	return std::strtoll(text.c_str(), nullptr, 10) / std::max(rate, 1);
}

} // namespace

void ShowNetworkGiveMoneyWindow(Owner company)
{
	ShowQueryString(
		TXT_COMMON_EMPTY, TXT_NETWORK_GIVE_MONEY_CAPTION, MAX_AMOUNT_BYTES, AMOUNT_WIDTH, nullptr, CS_NUMERAL);
	_receiver = company; // only now: the question for another one has just been given up
}

void StopSendingToCompany(CompanyID company)
{
	InvalidateWindowData(WCL_CHAT, DEST_COMPANY, company);
	if (_receiver == company) DeleteWindowById(WCL_QUERY_STRING, 0);
}

void HandleOnEditText(const std::optional<std::string> &text)
{
	const CompanyID receiver = std::exchange(_receiver, INVALID_COMPANY);
	const Company *c = Company::GetIfValid(_local_company);
	if (!text.has_value() || c == nullptr || receiver == INVALID_COMPANY) return;

	const int64_t available = c->money - c->loan;
	const int64_t amount = Clamp<int64_t>(std::min(available, ReadAmount(*text)), 0, MAX_GIFT);
	DoCommandP(0, MoneyGift{static_cast<uint32_t>(amount), receiver},
		CMD_GIVE_MONEY | CMD_MSG(TXT_ERROR_CANT_GIVE_MONEY), CcGiveMoney);
}

/** Tells the players of the company that got the money. */
void CcGiveMoney(const CommandCost &result, const CommandContainer &command)
{
	const auto gift = ReadCommand(command, CMD_GIVE_MONEY);
	if (result.Failed() || !gift.has_value() || !_settings_game.economy.give_money) return;

	const auto [amount, receiver] = *gift;
	const std::string name = GetString(TXT_COMMON_NAME_OF_COMPANY, {receiver});
	if (_network_server) {
		NetworkServerSendChat(NACT_GIVE_MONEY, DEST_COMPANY, receiver, name, CLIENT_ID_SERVER, amount);
	} else {
		NetworkClientSendChat(NACT_GIVE_MONEY, DEST_COMPANY, receiver, name, amount);
	}
}
