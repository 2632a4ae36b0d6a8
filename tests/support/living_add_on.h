/**
 * An add-on that takes part in all that lives, as text for `add_on.h`.
 *
 * It changes what the game brings, so that worlds are full of it without anybody's choice.
 */
#pragma once

#include <memory>
#include <string>

#include "vehicle/engine_type.h"

class BusyGame;
class TempDirectory;

/** All built-in vehicles, drawn by how full and how old they are, and by chance. */
std::string LivelyVehicles();
/** All built-in houses, in colours that they choose, with smoke that moves. */
std::string LivelyHouses();

/**
 * Both, with trams of three parts, stations that grow with their cargo, a mine that remembers how long it has
 * worked, and power stations that are in the news each month and count who asks about their coal. The mine also looks
 * for what the trams' pictures and sounds have stored about their way, which no saved game knows. Versions differ in
 * their digest.
 */
std::string LivingAddOn(int version = 1);

EngineID FindTramOfLivingAddOn();
void InstallLivingAddOn(const TempDirectory &folder, int version = 1);
/** A busy world in which all of that takes part; its companies go on with Run. */
std::unique_ptr<BusyGame> BeginLivingGame(const TempDirectory &folder);

/** The running game uses one of the first two from now on; its file goes with what is returned. */
std::shared_ptr<void> UseLivelyThings(const std::string &things);
