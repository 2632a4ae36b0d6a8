/** Finding blitters by their names, and making one the active one. */
#include "gfx/blitter/factory.h"

#include "base/log.h"
#include "base/string_func.h"

// Keeps a map from names to factories and owns the one active blitter. Factories enter themselves
// through RegisterBlitter; ChooseBlitter then searches the map without regard to case and replaces
// the active blitter with a new instance.
std::unique_ptr<Blitter> BlitterFactoryBase::s_blitter;

BlitterFactoryBase::Blitters &BlitterFactoryBase::GetBlitters()
{
	// Made at the first call, so a factory in any file can register before main, whichever is
	// constructed first.
	static Blitters s_blitters;
	return s_blitters;
}

void BlitterFactoryBase::RegisterBlitter(const char *name)
{
	if (GetBlitters().emplace(name, this).second) this->name = name;
}

BlitterFactoryBase::~BlitterFactoryBase()
{
	// A factory whose name was already taken has none, and must not remove the other's entry.
	if (!this->name.empty()) GetBlitters().erase(this->name);
}

Blitter *BlitterFactoryBase::ChooseBlitter(const std::string &name)
{
	const std::string wanted = name.empty() ? DEFAULT_BLITTER : name;
	for (const auto &[known, factory] : GetBlitters()) {
		if (!StrEqualsIgnoreCase(known, wanted)) continue;

		GetActiveBlitter() = factory->CreateInstance();
		DEBUG(driver, 1, "Successfully %s blitter '%s'", name.empty() ? "probed" : "loaded", wanted.c_str());
		return CurrentBlitter();
	}
	return nullptr;
}

void BlitterFactoryBase::ListBlitters(std::string &text)
{
	text += "List of blitters:\n";
	for (const auto &[name, factory] : GetBlitters()) {
		text += str_fmt("%18s: %s\n", name.c_str(), factory->GetDescription());
	}
	text += "\n";
}
