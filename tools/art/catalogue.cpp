#include "catalogue.h"

#include <algorithm>

namespace art {

namespace {

/** A function's own variable, since groups register before `main`, in any order. */
std::vector<const Group *> &Registry()
{
	static std::vector<const Group *> groups;
	return groups;
}

std::string _assets_folder = "assets/";

} // namespace

Group::Group(std::string name, DrawGroup draw) : name(std::move(name)), draw(std::move(draw))
{
	Registry().push_back(this);
}

std::vector<const Group *> AllGroups()
{
	std::vector<const Group *> groups = Registry();
	std::sort(groups.begin(), groups.end(), [](const Group *a, const Group *b) { return a->name < b->name; });
	return groups;
}

const std::string &AssetsFolder() { return _assets_folder; }
void SetAssetsFolder(const std::string &folder) { _assets_folder = folder; }

} // namespace art
