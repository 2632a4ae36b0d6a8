/** What this player reads of a network game: who comes and goes, what is said, and why the game stands still. */
#include <algorithm>
#include <iterator>
#include <utility>

#include "base/date_func.h"
#include "base/log.h"
#include "base/string_func.h"
#include "catalogue/texts/chat.h"
#include "catalogue/texts/network.h"
#include "command/outside.h"
#include "gui/console/console_func.h"
#include "gui/network/network_gui.h"
#include "network/chat.h"
#include "text/language.h"
#include "text/strings_func.h"

/** Its parameters: a name, a text, and a number. */
static StringID GetTextOfAction(NetworkAction action, bool self_send)
{
	switch (action) {
		// Only a server shows the number of whoever joins, which its owner needs for commands
		// about a client.
		case NACT_JOIN: return _network_server ? TXT_NETWORK_PLAYER_JOINED_ID : TXT_NETWORK_PLAYER_JOINED;
		case NACT_LEAVE: return TXT_NETWORK_PLAYER_LEFT;
		case NACT_SERVER_MESSAGE: return TXT_CHAT_SERVER_MESSAGE;
		case NACT_CHAT_COMPANY: return self_send ? TXT_CHAT_COMPANY_SENT : TXT_CHAT_COMPANY_RECEIVED;
		case NACT_CHAT_CLIENT: return self_send ? TXT_CHAT_PRIVATE_SENT : TXT_CHAT_PRIVATE_RECEIVED;
		case NACT_GIVE_MONEY: return self_send ? TXT_NETWORK_MONEY_SENT : TXT_NETWORK_MONEY_RECEIVED;
		case NACT_NAME_CHANGE: return TXT_NETWORK_PLAYER_RENAMED;
		case NACT_TO_SPECTATORS: return TXT_NETWORK_PLAYER_TO_SPECTATORS;
		case NACT_JOIN_COMPANY: return TXT_NETWORK_PLAYER_TO_COMPANY;
		case NACT_NEW_COMPANY: return TXT_NETWORK_PLAYER_NEW_COMPANY;
		// Ordinary chat ends here, along with each action that has no text of its own.
		default: return TXT_CHAT_MESSAGE;
	}
}

/** What the game tells looks the same whoever did it. */
static bool IsFromGame(NetworkAction action)
{
	return action == NACT_SERVER_MESSAGE || action == NACT_TO_SPECTATORS || action == NACT_JOIN_COMPANY ||
		   action == NACT_NEW_COMPANY;
}

void NetworkTextMessage(NetworkAction action, ConsoleColour colour, bool self_send, const std::string &name,
	const std::string &text, int64_t data)
{
	// All three are set for any action, before GetString reads them; a text uses those that it
	// needs.
	SetDParamStr(0, name);
	SetDParamStr(1, text);
	SetDParam(2, static_cast<uint64_t>(data));

	constexpr WChar LEFT_TO_RIGHT_MARK = 0x200E;
	constexpr WChar RIGHT_TO_LEFT_MARK = 0x200F;
	constexpr uint8_t DAYS_ON_SCREEN = 10;
	std::string line;
	// Without a mark, the first letter of the line could decide its direction, so a Hebrew name in
	// front might turn an English sentence round.
	Utf8Append(line, IsRightToLeft() ? RIGHT_TO_LEFT_MARK : LEFT_TO_RIGHT_MARK);
	line += GetString(GetTextOfAction(action, self_send));

	DEBUG(desync, 1, "msg: %08x; %02x; %s", static_cast<unsigned>(_date), _date_fract, line.c_str());
	if (IsFromGame(action)) colour = CC_DEFAULT;
	const ClientID commander = std::exchange(_redirect_console_to_client, INVALID_CLIENT_ID); // hears it as all do
	IConsolePrint(colour, line);
	// Set back so that whatever else a remote command prints still goes to the one who sent it.
	_redirect_console_to_client = commander;
	NetworkAddChatMessage(static_cast<TextColour>(colour), DAYS_ON_SCREEN, line);
}

/* Pauses. */

void NetworkHandlePauseChange(PauseMode before, PauseMode reason)
{
	constexpr struct {
		PauseMode mode;
		StringID text;
	} REASONS[] = {
		{PM_PAUSED_NORMAL, TXT_NETWORK_PAUSE_BY_HAND},
		{PM_PAUSED_JOIN, TXT_NETWORK_PAUSE_PLAYER_JOINING},
		{PM_PAUSED_ACTIVE_CLIENTS, TXT_NETWORK_PAUSE_TOO_FEW_PLAYERS},
	};
	const bool was_paused = before != PM_UNPAUSED;
	const bool is_paused = _pause_mode != PM_UNPAUSED;
	const auto *told = std::ranges::find(REASONS, reason, [](const auto &row) { return row.mode; });
	// Silent for a reason that has no row here, and when the game ran before and still runs.
	if (!_networking || told == std::end(REASONS) || (!was_paused && !is_paused)) return;

	StringID text = is_paused ? TXT_NETWORK_PAUSED : TXT_NETWORK_UNPAUSED;
	SetDParam(0, told->text);
	// The game was paused and still is, so one reason has come or gone; all that hold now are
	// listed. The count starts at 0 and so overwrites the parameter set above.
	if (was_paused == is_paused) {
		size_t count = 0;
		for (const auto &row : REASONS) {
			if (_pause_mode & row.mode) SetDParam(count++, row.text);
		}
		// Two reasons give the second text, so the texts for one, two and three have to follow
		// each other in number. If no listed reason is left, the plain text for a pause stays,
		// with its parameter untouched.
		if (count != 0) text = static_cast<StringID>(TXT_NETWORK_STILL_PAUSED_1 + count - 1);
	}
	// GetString finishes the sentence before the call begins, so NetworkTextMessage may then set
	// the same parameters anew.
	NetworkTextMessage(NACT_SERVER_MESSAGE, CC_DEFAULT, false, "", GetString(text));
}
