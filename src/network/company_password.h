/**
 * Passwords of companies, which keep strangers out of them.
 *
 * Nobody is sent or keeps a password itself, only a hash that is good for one game of one server. Whoever reads the
 * hash on its way can use it in that game.
 */
#pragma once

#include <cstdint>
#include <string>

/** The game for which hashes are made from now on. */
void SetGameOfCompanyPasswords(uint32_t game_seed, const std::string &server_id);
/** The hash for that game; empty for no password. */
std::string GenerateCompanyPasswordHash(const std::string &password);
