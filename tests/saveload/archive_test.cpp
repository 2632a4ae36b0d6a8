/**
 * What goes into an archive comes out of it.
 */
#include "saveload/archive.h"

#include <algorithm>
#include <sstream>

#include <gtest/gtest.h>

#include "company/company_base.h"
#include "saveload/load_archive.h"
#include "saveload/save_archive.h"
#include "saveload/state_hash.h"
#include "vehicle/autoreplace.h"

namespace {

std::string State()
{
	std::stringstream dump;
	DumpState(dump);
	return dump.str();
}

TEST(Archives, CarryACompany)
{
	Company *c = Company::CreateAt(3);
	c->custom_name = "Müller & Söhne";
	c->money = -1'234'567'890'123;
	c->loan = 300'000;
	c->colour = COLOUR_ORANGE;
	c->history_count = 2;
	c->history[1].performance = 777;
	c->liveries[LS_BUS].colour2 = COLOUR_PINK;
	c->settings.engine_renew_months = -6;
	EngineRenew::CreateAt(5, 1, 2, ALL_GROUP);
	c->engine_renewals = EngineRenew::CreateAt(9, 3, 4, ALL_GROUP);
	c->engine_renewals->next = EngineRenew::Get(5);
	const std::string before = State();

	Payload payload;
	SaveArchive save(payload);
	save.Save(_company_chunk_handlers);
	save.Save(_autoreplace_chunk_handlers);
	save.End();
	_company_pool.CleanPool();
	_enginerenew_pool.CleanPool();
	_company_colours[3] = COLOUR_GREY;
	EXPECT_NE(State(), before);

	LoadArchive load(payload, SAVEGAME_VERSION);
	load.FindChunks();
	load.LoadChunks();
	EXPECT_EQ(State(), before);
	EXPECT_EQ(_company_colours[3], COLOUR_ORANGE);
}

} // namespace
