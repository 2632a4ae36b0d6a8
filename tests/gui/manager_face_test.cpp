/** Portraits of managers: which pictures are drawn. */
#include <gtest/gtest.h>

#include <algorithm>
#include <numeric>
#include <set>
#include <vector>

#include "base/random_func.h"
#include "catalogue/sprites.h"
#include "company/manager_face.h"
#include "gui/company/manager_face_gui.h"
#include "support/robot.h"
#include "support/scenery.h"
#include "support/test_pictures.h"
#include "support/test_screen.h"

namespace {

/** Pictures that a kind of face may show, as the catalogue of pictures lists them. */
struct PictureRun {
	// A run covers the numbers from first to first + length - 1.
	SpriteID first;
	int length;
};

constexpr SpriteID FIRST = SPR_FACE_MAN_1;
constexpr SpriteID END = SPR_FOUNDATION_BOTH; // behind the last one of a face

/* Cheeks, chin, eyes, nose with lips or moustache, hair, jacket, collar, tie or earring, glasses. */
const std::vector<PictureRun> runs[GE_END] = {
	{{SPR_FACE_MAN_1, 1}, {SPR_CHIN_MAN_1, 4}, {SPR_EYES_MAN_1, 12}, {SPR_NOSE_1, 8}, {SPR_LIPS_MAN_1, 12},
		{SPR_MOUSTACHE_MAN_1, 3}, {SPR_HAIR_MAN_1, 9}, {SPR_JACKET_MAN, 3}, {SPR_COLLAR_MAN, 4}, {SPR_TIE_MAN, 6},
		{SPR_GLASSES_1, 2}},
	{{SPR_FACE_WOMAN_1, 1}, {SPR_CHIN_MAN_1, 1}, {SPR_EYES_WOMAN_1, 16}, {SPR_NOSE_1 + 3, 4}, {SPR_LIPS_WOMAN_1, 10},
		{SPR_HAIR_WOMAN_1, 5}, {SPR_JACKET_WOMAN, 3}, {SPR_COLLAR_WOMAN, 4}, {SPR_EARRING_WOMAN_1, 3},
		{SPR_GLASSES_1, 2}},
	{{SPR_FACE_MAN_2, 1}, {SPR_CHIN_MAN_2, 2}, {SPR_EYES_MAN_2, 11}, {SPR_NOSE_MAN_2, 4}, {SPR_LIPS_MAN_2, 9},
		{SPR_MOUSTACHE_MAN_2, 3}, {SPR_HAIR_MAN_2, 5}, {SPR_JACKET_MAN, 3}, {SPR_COLLAR_MAN, 4}, {SPR_TIE_MAN, 6},
		{SPR_GLASSES_2, 2}},
	{{SPR_FACE_WOMAN_2, 1}, {SPR_CHIN_WOMAN_2, 2}, {SPR_EYES_WOMAN_2, 16}, {SPR_NOSE_WOMAN_2, 5}, {SPR_LIPS_WOMAN_2, 9},
		{SPR_HAIR_WOMAN_2, 4}, {SPR_JACKET_WOMAN, 3}, {SPR_COLLAR_WOMAN, 4}, {SPR_EARRING_WOMAN_2, 3},
		{SPR_GLASSES_2, 2}},
};

// The kind goes in before the scaling, because it decides how many pictures there are for the
// other parts: 12 pairs of eyes for the first kind, 16 for the second. Scaling then brings the
// random bits into these ranges.
CompanyManagerFace MakeFace(int kind)
{
	CompanyManagerFace face = Random();
	SetCompanyManagerFaceBits(face, CMFV_GEN_ETHN, kind);
	ScaleAllCompanyManagerFaceBits(face);
	return face;
}

} // namespace

// Each picture of a face is replaced by a single dot in a column of its own. After drawing, the
// one line of the screen tells which pictures were used, and this is compared with the runs of
// that kind.
TEST(Portraits, ShowOnePictureOfEachPartAndNoOther)
{
	const TempDirectory dir;
	TestScreen screen("8bpp-simple", END - FIRST, 1);
	pack::GrfFile file(pack::GrfFile::Kind::BASE);
	std::array<uint8_t, 256> map;
	// A map of each colour to itself, so that recolouring leaves the dots as they are.
	std::iota(map.begin(), map.end(), 0);
	// Pictures are numbered by their order in the file, so the places before the first face have
	// to be filled for the dots to get the right numbers.
	for (SpriteID number = SPR_MAP_COMPANY; number < FIRST; number++) file.ColourMap(map);
	for (int16_t x = 0; x < static_cast<int16_t>(END - FIRST); x++) { // each is a dot in a place of its own
		// The colour may be anything but 0, which stands for an empty column below.
		file.Picture({1, 1, x, 0}, std::vector<uint8_t>{15});
	}
	// One number too few or too many would shift the columns, and the rest would judge the wrong
	// pictures.
	ASSERT_EQ(LoadPictures(dir, "faces.grf", SPR_MAP_COMPANY, file.Bytes()), static_cast<int>(END - SPR_MAP_COMPANY));

	for (int kind = 0; kind < GE_END; kind++) {
		std::vector<bool> seen(END - FIRST);
		for (int i = 0; i < 200; i++) {
			const CompanyManagerFace face = MakeFace(kind);
			EXPECT_TRUE(IsValidCompanyManagerFace(face)) << face;
			// The line is wiped before each face; otherwise the dots of the one before would be
			// counted again.
			GfxFillRect(0, 0, END - FIRST, 1, 0);
			DrawCompanyManagerFace(face, COLOUR_DARK_BLUE, 0, 0);
			int drawn = 0;
			for (SpriteID picture = FIRST; picture < END; picture++) {
				if (screen.IndexAt(picture - FIRST, 0) == 0) continue;
				drawn++;
				seen[picture - FIRST] = true;
			}
			int expected = 1; // the background
			for (const PictureRun &run : runs[kind]) {
				int of_run = 0;
				for (int j = 0; j < run.length; j++) of_run += screen.IndexAt(run.first - FIRST + j, 0) != 0;
				// One picture at most, for a run may be left out: a man shows lips or a moustache,
				// and glasses are not worn by everybody.
				EXPECT_LE(of_run, 1) << face << " shows two pictures from " << run.first;
				expected += of_run;
			}
			// The first sum counts all columns, the second those in the runs of this kind. A
			// surplus in the first is a picture that belongs to another kind.
			EXPECT_EQ(drawn, expected) << face << " shows pictures of others";
			EXPECT_GE(drawn, 8) << face;
		}
		for (const PictureRun &run : runs[kind]) {
			// Over 200 faces each picture of the kind has to turn up at least once. The longest
			// run has 16, which leaves chance ample room.
			for (int j = 0; j < run.length; j++) EXPECT_TRUE(seen[run.first - FIRST + j]) << run.first << " + " << j;
		}
	}
}

/** With a folder in QUARVEX_PICTURES it leaves a sheet of them there. */
TEST(Portraits, AreDrawnWithTheGamesPictures)
{
	constexpr int WIDTH = 92, HEIGHT = 119, COLUMNS = 6;
	Robot::Play([](Robot &) {
		const auto draw = [] {
			// A row for each kind and a column for each try: number 8 is of kind 8 / 6 = 1 and
			// stands in column 8 % 6 = 2, at (184, 119).
			for (int i = 0; i < COLUMNS * GE_END; i++) {
				DrawCompanyManagerFace(MakeFace(i / COLUMNS), static_cast<Colours>(i % COLOUR_END), i % COLUMNS * WIDTH,
					i / COLUMNS * HEIGHT);
			}
		};
		const Picture sheet = DrawPicture(COLUMNS * WIDTH, GE_END * HEIGHT, draw);
		KeepPicture(sheet, "Portraits");
		// A pixel of 0 was painted by nobody, so the portraits have to fill their fields up to the
		// edges.
		EXPECT_EQ(std::ranges::count(sheet.pixels, 0u), 0) << "there are holes";

		std::set<std::vector<uint32_t>> faces;
		for (int i = 0; i < COLUMNS * GE_END; i++) {
			// New faces, all in one colour, so that two of them can't differ by the company's
			// colour alone.
			const auto draw_one = [i] { DrawCompanyManagerFace(MakeFace(i / COLUMNS), COLOUR_DARK_BLUE, 0, 0); };
			faces.insert(DrawPicture(WIDTH, HEIGHT, draw_one).pixels);
		}
		// The set keeps equal pictures once, so it is smaller than the number drawn as soon as two
		// look the same.
		EXPECT_EQ(faces.size(), size_t{COLUMNS * GE_END}) << "some look alike";
	});
}
