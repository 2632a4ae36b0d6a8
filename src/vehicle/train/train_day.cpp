/** What trains go through each day: they age, wear out, look for a depot, and cost their owner money. */
#include "station/station.h"
#include "vehicle/train/train.h"
#include "vehicle/train/train_drive.h"
#include "vehicle/vehicle_tick.h"

void Train::OnNewDay()
{
	if (++this->day_counter % 8 == 0) DecreaseVehicleValue(this);
	if (!this->IsFrontEngine()) {
		if (this->IsEngine()) AgeVehicle(this); // it is worn out on its own
		return;
	}

	CheckVehicleBreakdown(this);
	AgeVehicle(this);
	CheckIfTrainNeedsService(this);
	CheckOrders(this);
	if (this->current_order.IsType(OT_GOTO_STATION)) {
		const TileIndex platforms = Station::Get(this->current_order.dest)->train_area.tile;
		if (platforms != INVALID_TILE) this->dest_tile = platforms;
	}
	PayRunningCost(this);
}
