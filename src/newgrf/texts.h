/**
 * Texts of add-ons: bringing them in, and handing them values of a callback.
 *
 * How they are shown is told in `text/addon_texts.h`.
 */
#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>

#include "base/strings_type.h"

class CommandCost;
struct GRFFile;

/** What a text is in its file. Each kind counts from 0. */
enum class GRFTextKind : uint8_t {
	TEXT,
	ENGINE,     ///< the name of an engine, by EngineID
	TOWN_STYLE, ///< the name of a way to name towns
};

struct GRFTextID {
	GRFTextKind kind = GRFTextKind::TEXT;
	uint16_t number = 0;

	bool operator==(const GRFTextID &) const = default;
};

constexpr uint8_t LANGUAGE_ANY = 0x7F; ///< as add-ons number them

/** Takes up a text; returns its number in the game. In the old scheme `lang` is a set of languages. */
StringID AddGRFString(
	uint32_t grfid, GRFTextID id, uint8_t lang, bool new_scheme, std::string_view text, StringID default_text);
/** The text that an add-on means by its answer to a callback; nothing when it has no such text. */
std::optional<StringID> GetTextOfAnswer(const GRFFile *file, std::optional<uint16_t> answer);
/** A text as a file numbers it: one of its own, or one of the game's. */
StringID MapGRFStringID(uint32_t grfid, StringID string_id);
/** A text of the game by the predecessor's number. */
StringID KZOPStringIDToQVXDStringIDMapping(StringID string_id);
void CleanUpStrings();
/** A text from a file with the game's codes in the place of the file's own. */
std::string TranslateKZOPatchCodes(uint32_t grfid, std::string_view text);
/** Whether something that a file says in a language is for this player. */
bool CheckGrfLangID(uint8_t lang_id, uint8_t grf_version);

/** Texts of add-ons show the first temporary registers from now on, not the usual parameters. */
void PrepareTextRefStackUsage(uint8_t num_entries);
/** The same with values that were kept. */
void PrepareTextRefStackUsage(std::span<const uint32_t> values);
void StopTextRefStackUsage();
/** A refusal in the words of an add-on, which show the same registers when the player reads them. */
CommandCost RefuseWithAddonText(StringID text);

/* An error message keeps values of its own while other texts are shown. */
void SwitchToErrorRefStack();
void SwitchToNormalRefStack();
void RewindTextRefStack();
