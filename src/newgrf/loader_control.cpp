/**
 * Conditions in add-on files: a test decides whether records are left out, or where reading goes on. Files also ask
 * about each other, and switch each other off.
 */
#include <algorithm>

#include "base/bitmath_func.h"
#include "cargo/cargotype.h"
#include "catalogue/texts/newgrf.h"
#include "command/outside.h"
#include "files/slots.h"
#include "newgrf/loader.h"
#include "rail/rail.h"

namespace {

/** Jumps that a file may make; long ways back count more. One that needs more never ends, or fills the memory. */
constexpr int MAX_JUMPS = 10'000;
// A jump of 250 bytes back counts 1 + 250 / 100 = 3, a jump forward 1. A single jump of 1,000,000
// bytes back counts 10,001 and is already too much.
constexpr size_t BYTES_OF_A_JUMP = 100;

/** What a condition compares with, and which bits count. */
struct Operand {
	uint32_t value;
	uint32_t mask;
};

// For sizes 1, 2 and 4 the mask covers just the bytes read, so a parameter of 0x1234 is compared
// as 0x34 at size 1.
Operand ReadOperand(ByteReader &reader, uint8_t size)
{
	switch (size) {
		case 1: return {reader.ReadByte(), 0xFF};
		case 2: return {reader.ReadWord(), 0xFFFF};
		case 4: return {reader.ReadDWord(), 0xFFFFFFFF};
		// Value first, then mask: braces guarantee evaluation from left to right, which the
		// arguments of a function call would not.
		case 8: return {reader.ReadDWord(), reader.ReadDWord()};
		// Reads nothing. With a mask of 0, the test for equality (0x02) is then true for any
		// parameter.
		default: return {0, 0};
	}
}

// UNKNOWN is kept apart from NO so that negated conditions don't turn a missing answer into a yes:
// "not activated" (0x07) for a file that isn't there skips nothing.
enum class Test : uint8_t { NO, YES, UNKNOWN };
constexpr Test Result(bool value) { return value ? Test::YES : Test::NO; }

/** Asks how another add-on is doing. */
Test TestGrfStatus(uint8_t condition, uint32_t grfid, uint32_t mask)
{
	const GRFConfig *config = GetGRFConfigToAsk(grfid, mask);
	// Only 0x0A has an answer for a file that isn't there; the other cases read from config and
	// need it not to be null.
	if (condition != 0x0A && config == nullptr) {
		grfmsg(7, "SkipIf: GRFID 0x%08X unknown, skipping test", ByteSwap(grfid));
		return Test::UNKNOWN;
	}
	switch (condition) {
		case 0x06: return Result(config->status == GRF_STATUS_ACTIVATED);
		case 0x07: return Result(config->status != GRF_STATUS_ACTIVATED);
		case 0x08: return Result(config->status == GRF_STATUS_INITIALISED);
		case 0x09: return Result(config->status == GRF_STATUS_INITIALISED || config->status == GRF_STATUS_ACTIVATED);
		case 0x0A:
			return Result(
				config == nullptr || config->status == GRF_STATUS_DISABLED || config->status == GRF_STATUS_NOT_FOUND);
		default: grfmsg(1, "SkipIf: Unsupported GRF condition type %02X. Ignoring", condition); return Test::UNKNOWN;
	}
}

Test TestValue(uint8_t condition, uint32_t param, uint32_t value, uint32_t mask)
{
	switch (condition) {
		// The remainder keeps the shift below the width of the number: a value of 35 tests bit 3.
		// The mask plays no part in bit tests.
		case 0x00: return Result((param >> value % 32 & 1) != 0);
		case 0x01: return Result((param >> value % 32 & 1) == 0);
		case 0x02: return Result((param & mask) == value);
		case 0x03: return Result((param & mask) != value);
		case 0x04: return Result((param & mask) < value);
		case 0x05: return Result((param & mask) > value);
		// Conditions 0x0B to 0x0E ask whether a label is known and ignore the parameter.
		// ReadOperand leaves the first letter in the lowest byte, while labels have it in the
		// highest, hence the swap.
		case 0x0B: return Result(GetCargoIDByLabel(ByteSwap(value)) == INVALID_CARGO);
		case 0x0C: return Result(GetCargoIDByLabel(ByteSwap(value)) != INVALID_CARGO);
		case 0x0D: return Result(GetRailTypeByLabel(ByteSwap(value)) == INVALID_RAILTYPE);
		case 0x0E: return Result(GetRailTypeByLabel(ByteSwap(value)) != INVALID_RAILTYPE);
		default: grfmsg(1, "SkipIf: Unsupported condition type %02X. Ignoring", condition); return Test::UNKNOWN;
	}
}

/** The next label of a number behind the record that is read, else the first one; null when there is none. */
const GRFLabel *FindLabel(uint8_t number)
{
	const GRFLabel *first = nullptr;
	for (const GRFLabel &label : _cur_grffile->labels) {
		if (label.label != number) continue;
		if (label.line > _nfo_line) return &label;
		if (first == nullptr) first = &label;
	}
	return first;
}

void JumpTo(const GRFLabel &label)
{
	const size_t here = FioGetPos();
	// Taking the smaller one keeps the unsigned difference from wrapping around; for a jump
	// forward it is 0.
	const size_t way_back = here - std::min(here, label.position);
	_cur_grffile->jumps += 1 + static_cast<int>(way_back / BYTES_OF_A_JUMP);
	if (_cur_grffile->jumps > MAX_JUMPS) {
		grfmsg(0, "SkipIf: The file never ends, disabling");
		DisableGrf(*_cur_grfconfig, TXT_NEWGRF_READ_PAST_END);
		// DisableGrf has cleared the list that `label` refers into, so it may not be used any
		// more.
		return;
	}
	grfmsg(2, "SkipIf: Jumping to label 0x%0X at line %u, test was true", label.label, label.line);
	FioSeekTo(label.position, SEEK_SET);
	// Position and line move together. Both belong to the label's own action, so the next record
	// read is the one behind it, with the number line + 1.
	_nfo_line = label.line;
}

// Up to 255 records can be left out; 0 stands for the rest of the file.
void SkipRecords(uint8_t count)
{
	grfmsg(2, "SkipIf: Skipping %d sprites, test was true", count);
	_skip_sprites = count;
	if (count != 0) return;

	/* Nothing more is read; a file that has not said who it is by now takes no part. */
	_skip_sprites = SKIP_REST_OF_FILE;
	// RunStage sets ACTIVATED back before each stage, so from the reserve stage on, a status of
	// INITIALISED means that the file has not yet got that far in this stage.
	const GRFConfigStatus done = _cur_stage < GRF_STAGE_RESERVE ? GRF_STATUS_INITIALISED : GRF_STATUS_ACTIVATED;
	if (_cur_grfconfig->status != done) DisableGrf(*_cur_grfconfig);
}

void DisableStaticNewGRFInfluencingNonStaticNewGRFs(GRFConfig &config)
{
	DisableGrf(config, TXT_NEWGRF_STATIC_CONFLICT);
	// The error exists here because DisableGrf was given a message. The text added is the name of
	// the file that asked.
	config.error->extra_text = _cur_grfconfig->name;
}

} // namespace

GRFConfig *GetGRFConfigToAsk(uint32_t grfid, uint32_t mask)
{
	GRFConfig *config = GetGRFConfig(grfid, mask);
	if (!_networking || config == nullptr) return config;
	// A static file may ask about another static one, as neither counts for the other players.
	// Otherwise the asking itself switches the static file off, and the asker is told that there
	// is none.
	if ((config->flags & GRF_FLAG_STATIC) == 0 || (_cur_grfconfig->flags & GRF_FLAG_STATIC) != 0) return config;
	DisableStaticNewGRFInfluencingNonStaticNewGRFs(*config);
	return nullptr;
}

// Naming itself is allowed, since GRFInhibit passes over the file's own number; any other number
// makes the file unsafe.
void SafeGRFInhibit(ByteReader &reader)
{
	for (int count = reader.ReadByte(); count > 0; count--) {
		if (reader.ReadDWord() != _cur_grfconfig->grfid) return GRFUnsafe(reader);
	}
}

void GRFInhibit(ByteReader &reader)
{
	for (int count = reader.ReadByte(); count > 0; count--) {
		GRFConfig *config = GetGRFConfig(reader.ReadDWord());
		// DisableGrf on the file that is read would also end its reading.
		if (config == nullptr || config == _cur_grfconfig) continue;
		grfmsg(2, "GRFInhibit: Deactivating file '%s'", config->filename.c_str());
		DisableGrf(*config);
	}
}

void DefineGotoLabel(ByteReader &reader)
{
	const uint8_t label = reader.ReadByte();
	// ReadRecords has read the whole action before the handler runs, so the position is that of
	// the next record.
	_cur_grffile->labels.push_back({label, _nfo_line, FioGetPos()});
	grfmsg(2, "DefineGotoLabel: GOTO target with label 0x%02X", label);
}

void SkipIf(ByteReader &reader)
{
	const uint8_t param_num = reader.ReadByte();
	uint8_t param_size = reader.ReadByte();
	const uint8_t condition = reader.ReadByte();
	// The size in the file is overruled before the operand is read, so just one byte is taken for
	// the bit's number.
	if (condition < 2) param_size = 1; // bits are told by their number

	auto [value, mask] = ReadOperand(reader, param_size);
	// A parameter that was never set gives no answer, so the records behind are read as if the
	// test had failed.
	if (param_num < FIRST_VARIABLE && param_num >= _cur_grffile->param_count) {
		grfmsg(7, "SkipIf: Param %d undefined, skipping test", param_num);
		return;
	}
	// The value is passed by address because GetParamVal may change it for flags; the test has to
	// use it only afterwards.
	const uint32_t param = GetParamVal(param_num, &value);
	grfmsg(7, "SkipIf: Test condtype %d, param 0x%08X, condval 0x%08X", condition, param, value);

	const bool by_label = condition >= 0x0B && condition <= 0x0E;
	// Tests for labels don't depend on the variable, so they go to TestValue even when VAR_GRFID
	// is given.
	const Test test = param_num == VAR_GRFID && !by_label ? TestGrfStatus(condition, value, mask)
														  : TestValue(condition, param, value, mask);
	if (test == Test::UNKNOWN) return;
	if (test == Test::NO) {
		grfmsg(2, "SkipIf: Not skipping sprites, test was false");
		return;
	}

	const uint8_t count_or_label = reader.ReadByte();
	// A label has precedence over a count: a last byte of 5 jumps when the file has a label 5, and
	// leaves out 5 records when it has none.
	if (const GRFLabel *label = FindLabel(count_or_label)) {
		JumpTo(*label);
	} else {
		SkipRecords(count_or_label);
	}
}
