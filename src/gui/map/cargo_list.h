/**
 * Texts that list cargos, with commas between them.
 */
#pragma once

#include <string>

#include "base/function_ref.h"
#include "base/geometry_type.h"
#include "base/strings_type.h"
#include "cargo/cargo_type.h"

/** What is told of each cargo; those of which an empty text is told are left out. */
std::string ListCargos(FunctionRef<std::string(CargoID)> tell);
/** Their names, to be shown by SetDParamComposed. */
std::string ListCargos(CargoTypes cargos);
/** A text and the names of cargos behind it; returns the line below. */
int DrawCargoListText(CargoTypes cargos, const Rect &r, StringID prefix);
