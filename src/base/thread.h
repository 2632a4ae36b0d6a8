/**
 * Work beside the game.
 *
 * The game has one thread, so that every run of it is the same. Whoever could use another one asks for it here, is
 * refused, and does the work at once; locks cost nothing.
 */
#pragma once

#include <functional>
#include <memory>

class ThreadObject {
public:
	virtual ~ThreadObject() = default;
	virtual void Join() = 0;

	/** False when there is no thread: the caller runs `proc` itself. */
	static bool New(const std::function<void()> &, std::unique_ptr<ThreadObject> *thread = nullptr)
	{
		if (thread != nullptr) thread->reset();
		return false;
	}
};

class ThreadMutex {
public:
	virtual ~ThreadMutex() = default;
	virtual void BeginCritical() = 0;
	virtual void EndCritical() = 0;
	virtual void WaitForSignal() = 0;
	virtual void SendSignal() = 0;

	static std::unique_ptr<ThreadMutex> New();
};

class ThreadMutex_None final : public ThreadMutex {
public:
	void BeginCritical() override {}
	void EndCritical() override {}
	void WaitForSignal() override {}
	void SendSignal() override {}
};

inline std::unique_ptr<ThreadMutex> ThreadMutex::New() { return std::make_unique<ThreadMutex_None>(); }
