/**
 * A row in the list of servers: what was known of a server when the list was taken.
 */
#pragma once

#include <span>

#include "base/strings_type.h"
#include "network/network_gamelist.h"
#include "window/sortlist.h"

struct ServerRow : NetworkGameList {
	ServerRow(const NetworkGameList &server) : NetworkGameList(server) {}

	/** The same server, whatever it has told meanwhile. */
	bool operator==(const ServerRow &other) const
	{
		return this->address.GetHostname() == other.address.GetHostname() &&
			   this->address.GetPort() == other.address.GetPort();
	}

	bool IsFull() const { return this->info.client_count >= this->info.client_limit; }
	bool CanBeJoined() const { return this->online && this->joinable && !this->IsFull(); }
	/** Why it can't be, or what is needed for it; 0: nothing. */
	StringID GetState() const;
};

/** What rows can be sorted by, in the order of the columns. */
std::span<const SortCriterion<ServerRow>> GetServerCriteria();
