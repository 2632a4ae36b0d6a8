/** Passwords of companies: their hashes, and who may have one. */
#include "network/company_password.h"

#include <array>

#include "base/bitmath_func.h"
#include "base/md5.h"
#include "base/string_func.h"
#include "command/acting.h"
#include "company/company_base.h"
#include "company/players.h"
#include "network/administration.h"
#include "network/client.h"
#include "network/network_func.h"
#include "network/server.h"
#include "settings/client_settings.h"
#include "settings/game_settings.h"
#include "window/window_func.h"

// Turns typed passwords into hashes, and keeps on the server which company has which. The seed and
// the server's id go into each hash, so both sides must have set the same ones through
// `SetGameOfCompanyPasswords` before hashing, or equal passwords give different hashes. A player
// sends his hash to the server, which stores it and, when a company becomes locked or open, sends
// everybody the new set of locked companies.
static uint32_t _password_game_seed;
static std::string _password_server_id;

void SetGameOfCompanyPasswords(uint32_t game_seed, const std::string &server_id)
{
	_password_game_seed = game_seed;
	_password_server_id = server_id;
}

std::string GenerateCompanyPasswordHash(const std::string &password)
{
	if (password.empty()) return "";
	const auto byte_of = [](const std::string &text, size_t i) { return i < text.size() ? text[i] : '\0'; };
	std::array<uint8_t, NETWORK_PASSWORD_LENGTH> salted;
	for (size_t i = 0; i < salted.size(); i++) {
		// Each place takes the seed shifted by one more bit and cut to its lowest byte: 0x1234
		// gives 0x34 at place 0 and 0x23 at place 4. Texts that are too short count as zeros,
		// which leave the other parts unchanged.
		salted[i] = static_cast<uint8_t>(
			byte_of(password, i) ^ byte_of(_password_server_id, i) ^ static_cast<uint8_t>(_password_game_seed >> i));
	}
	Md5 digest;
	digest.Append(salted.data(), salted.size());
	std::string hash = md5sumToString(digest.Finish());
	strtolower(hash);
	return hash;
}

static void SetCompanyPassword(CompanyID company, const std::string &hash)
{
	_network_company_states[company].password = hash;
	NetworkServerUpdateCompanyPassworded(company, !hash.empty());
}

std::string NetworkChangeCompanyPassword(const std::string &typed)
{
	// A lone asterisk removes the password, and the empty hash that follows stands for an open
	// company.
	const std::string password = typed == "*" ? "" : typed;
	if (!Company::IsValidID(_local_company)) return "";
	if (_network_server) {
		SetGameOfCompanyPasswords(_settings_game.game_creation.generation_seed, _settings_client.network.network_id);
		SetCompanyPassword(_local_company, GenerateCompanyPasswordHash(password));
	} else {
		NetworkSendToServer(ClientSetPassword{GenerateCompanyPasswordHash(password)});
	}
	return password;
}

NetworkRecvStatus NetworkClientSocket::Receive(const ClientSetPassword &packet)
{
	if (this->status < CLIENT_STATUS_PRE_ACTIVE) return this->SendError(NETERR_NOT_EXPECTED);
	const CompanyID company = this->Info()->client_playas;
	// The company is that of the sender, not one named in the packet; from a spectator the request
	// is dropped without an error.
	if (Company::IsValidID(company)) SetCompanyPassword(company, packet.hash);
	return NRS_OKAY;
}

/* Everybody knows which companies are locked. */

void NetworkServerUpdateCompanyPassworded(CompanyID company, bool passworded)
{
	// The bit is toggled and not set, so without this check a second password for a locked company
	// would show it as open.
	if (NetworkCompanyIsPassworded(company) == passworded) return;
	ToggleBit(_network_company_passworded, company);
	SetWindowClassesDirty(WCL_COMPANY);
	NetworkSendToPlayers(ServerCompanyUpdate{_network_company_passworded});
}

NetworkRecvStatus NetworkServerSocket::Receive(const ServerCompanyUpdate &packet)
{
	_network_company_passworded = packet.passworded;
	SetWindowClassesDirty(WCL_COMPANY);
	return NRS_OKAY;
}
