/** Trains that stand anywhere on tracks, and have to find their way. */
#pragma once

#include "pathfinder/pathfinder.h"
#include "rail/pbs.h"
#include "rail/rail.h"
#include "rail/rail_map.h"
#include "support/land_world.h"
#include "support/random_network.h"
#include "vehicle/engine.h"
#include "vehicle/train/train.h"
#include "vehicle/vehicle_position.h"

class TrainsOnNetwork : public LandWorld {
protected:
	void SetUp() override
	{
		LandWorld::SetUp();
		SetupEngines(); // the train is of the first model
		this->dice.SetSeed(7);
		this->train = Train::Create();
		this->train->owner = this->company->index;
		this->train->compat_rail_types = 1 << RAILTYPE_RAIL;
		this->train->parts_max_speed = 100;
	}

	TileIndex AnyTile() { return RandomTile(this->dice, this->side); }

	void PutTrain(TileIndex tile, Trackdir td) const
	{
		this->train->tile = tile;
		this->train->track_bits = TrackToTrackBits(TrackdirToTrack(td));
		this->train->direction = TrackdirToDirection(td);
		UpdateVehiclePosHash(this->train, 0, 0);
	}

	/** Puts the train on any track; false when there is none. */
	bool PutTrainSomewhere()
	{
		const TileIndex tile = this->AnyTile();
		if (!IsPlainRailTile(tile) || GetReservedTrackbits(tile) != TRACK_BIT_NONE) return false;
		const Track track = FindFirstTrack(GetTrackBits(tile));
		this->PutTrain(tile, static_cast<Trackdir>(track | this->dice.Next(2) << 3));
		return true;
	}

	void Lay(TileIndex tile, TrackBits tracks) const
	{
		MakeRailNormal(tile, this->company->index, tracks, RAILTYPE_RAIL);
	}

	Randomizer dice;
	Train *train = nullptr;
	unsigned side = NETWORK_SIDE; ///< of the square where tracks lie
};

/** Lines as on squared paper, joined wherever they cross. */
class TrainsOnLines : public TrainsOnNetwork {
protected:
	static constexpr unsigned SIDE = 60;
	static constexpr unsigned LINE = 4; ///< from one junction to the next

	void SetUp() override
	{
		TrainsOnNetwork::SetUp();
		this->side = SIDE;
	}

	static bool IsJunction(TileIndex tile) { return TileX(tile) % LINE == 0 && TileY(tile) % LINE == 0; }

	void PutSignals(TileIndex tile, Track track, SignalType first, SignalType last)
	{
		const uint8_t places = SignalOnTrack(track);
		const uint8_t any_place = SignalAlongTrackdir(static_cast<Trackdir>(track | this->dice.Next(2) << 3));
		SetHasSignals(tile, true);
		SetPresentSignals(tile, this->dice.Next(4) == 0 ? any_place : places);
		SetSignalStates(tile, this->dice.Next(16) & places);
		SetSignalType(tile, track, static_cast<SignalType>(first + this->dice.Next(last - first + 1)));
	}

	/** Some of the lines have other rails, which may have a speed limit. */
	static void LayOtherRails(uint16_t speed_limit)
	{
		_railtypes[RAILTYPE_ELECTRIC].speed_limit = speed_limit;
		for (unsigned y = 1; y < SIDE; y++) {
			for (unsigned x = 1; x < SIDE; x++) {
				const TileIndex tile = TileXY(x, y);
				if (x / LINE % 5 == 0 && IsTileType(tile, MP_RAILWAY)) SetRailType(tile, RAILTYPE_ELECTRIC);
			}
		}
	}

	void RemoveSignals(int tries)
	{
		for (; tries > 0; tries--) {
			const TileIndex tile = this->AnyTile();
			if (IsPlainRailTile(tile)) SetHasSignals(tile, false);
		}
	}

	/** A signal between every two junctions, and here and there a depot. */
	void LayLines(SignalType first, SignalType last)
	{
		for (unsigned y = 1; y < SIDE; y++) {
			for (unsigned x = 1; x < SIDE; x++) {
				if (x % LINE != 0 && y % LINE != 0) continue;
				const TileIndex tile = TileXY(x, y);
				const Track track = y % LINE == 0 ? TRACK_X : TRACK_Y;
				MakeRailNormal(tile, this->company->index, IsJunction(tile) ? TRACK_BIT_ALL : TrackToTrackBits(track),
					RAILTYPE_RAIL);
				if (x % LINE == 2 || y % LINE == 2) this->PutSignals(tile, track, first, last);
				if ((x % LINE == 1 || y % LINE == 1) && this->dice.Next(100) == 0) {
					MakeRailDepot(
						tile, this->company->index, 0, track == TRACK_X ? DIAGDIR_NE : DIAGDIR_NW, RAILTYPE_RAIL);
				}
			}
		}
	}
};
