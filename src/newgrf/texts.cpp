/** The texts of add-ons. */
#include "newgrf/texts.h"

#include "catalogue/texts.h"
#include "newgrf/grf_file.h"
#include "text/addon_texts.h"

std::optional<StringID> GetTextOfAnswer(const GRFFile *file, std::optional<uint16_t> answer)
{
	if (file == nullptr || !answer.has_value()) return {};
	const StringID text = GetGRFStringID(file->grfid, static_cast<uint16_t>(TXT_NEWGRF_CALLBACK_TEXT + *answer));
	return text != TXT_COMMON_UNDEFINED ? std::optional(text) : std::nullopt;
}
