/**
 * A content server with its mirror, which work between the frames of a test:
 *
 *     ContentServer server;
 *     const ContentID library = server.Offer({.type = CONTENT_AI_LIBRARY, .name = "Maths"}, {{"maths/main.nut",
 * "..."}}); server.mirror.damage = ContentServer::CutOff;
 *     _network_content_client.RequestContentList(CONTENT_AI_LIBRARY);
 *     server.RunUntil([] { return !_network_content_client.Infos().empty(); });
 *
 * What is downloaded lies in a folder that goes with the test.
 */
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "network/content.h"
#include "support/tar_archive.h"
#include "support/temp_directory.h"

class ContentServer {
public:
	/** What becomes of an answer on its way. */
	using Damage = std::function<std::string(const std::string &answer)>;

	/** Where somebody can come in and ask. */
	struct Door {
		Damage damage;
		bool hangs_up = false; ///< after each answer
		int visits = 0;
		std::vector<std::string> heard; ///< all requests

		uint16_t port = 0;
		SocketList listeners;
		struct Visitor;
		std::vector<std::shared_ptr<Visitor>> visitors;
	};

	ContentServer();
	~ContentServer();

	/** Offers an archive with these files; a digest that isn't told is made as the game does it. Returns its number. */
	ContentID Offer(ContentInfo info, const std::vector<TarMember> &files);
	/** What it has of a thing. */
	std::string &FileOf(ContentID id) { return this->offers[id].file; }
	ContentInfo &InfoOf(ContentID id) { return this->offers[id].info; }

	/** Runs a frame of the game's downloads, and answers. */
	void Frame();
	/** Runs frames until something is true; false when that takes too many. */
	bool RunUntil(const std::function<bool()> &is_true);
	/** Downloads what is chosen, to the end, whatever that is; true when nothing is missing. */
	bool Download();

	/** The names of all files that were downloaded, in order. */
	std::vector<std::string> Installed() const;

	Door content;
	Door mirror;
	const TempDirectory home;

private:
	struct Offered {
		ContentInfo info;
		std::string file;
	};

	std::string Answer(const Packet &packet) const;
	std::string AnswerPage(const std::string &request) const;
	void Listen(Door &door);
	void Work(Door &door, const std::function<bool(Door::Visitor &, std::string &)> &answer);

	std::vector<Offered> offers;
};

/* Add-ons to offer. Their names have four letters, which are their numbers, too. */

constexpr uint32_t Letters(const char *word) { return word[0] | word[1] << 8 | word[2] << 16 | word[3] << 24; }
ContentInfo AddOnInfo(const std::string &name, std::vector<ContentID> needs = {});
std::vector<TarMember> AddOnFiles(const std::string &name);
bool HasAddOn(const char *name);

/* Damages. */

/** Nothing comes. */
std::string FallSilent(const std::string &);
/** Half of it comes. */
std::string CutOff(const std::string &answer);
/** A byte at its end is wrong. */
std::string Falsify(const std::string &answer);
