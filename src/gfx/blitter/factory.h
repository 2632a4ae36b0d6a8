/**
 * The blitters by name, and the one that is active.
 *
 * Each blitter has one static factory object, which registers itself before the program starts.
 */
#pragma once

#include <map>
#include <memory>
#include <string>

#include "gfx/blitter/blitter.h"

/** Shows cycling colours on the device's 32-bit screen. */
inline constexpr char DEFAULT_BLITTER[] = "32bpp-anim";

class BlitterFactoryBase {
public:
	using Blitters = std::map<std::string, BlitterFactoryBase *>;

	virtual ~BlitterFactoryBase();
	virtual const char *GetDescription() = 0;
	virtual std::unique_ptr<Blitter> CreateInstance() = 0;

	/** Makes a blitter the active one; an empty name chooses the default. Null when there is none of this name. */
	static Blitter *ChooseBlitter(const std::string &name);
	static Blitter *CurrentBlitter() { return GetActiveBlitter().get(); }
	/** Adds a list for the help text. */
	static void ListBlitters(std::string &text);

protected:
	void RegisterBlitter(const char *name);

private:
	static Blitters &GetBlitters();
	static std::unique_ptr<Blitter> &GetActiveBlitter() { return s_blitter; }

	static std::unique_ptr<Blitter> s_blitter;
	std::string name;
};

template <class T>
class BlitterFactory : public BlitterFactoryBase {
public:
	explicit BlitterFactory(const char *name) { this->RegisterBlitter(name); }
};
