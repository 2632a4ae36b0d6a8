/**
 * A function that is called while it is handed on, and never kept.
 *
 * std::function copies what a lambda captures, often to the heap; this only points to it. So searches that run for
 * every vehicle in every tick can take a lambda.
 */
#pragma once

#include <memory>
#include <type_traits>

template <class Signature>
class FunctionRef;

template <class Result, class... Args>
class FunctionRef<Result(Args...)> {
public:
	template <class F>
	requires(std::is_class_v<F> &&std::is_invocable_r_v<Result, const F &, Args...>) FunctionRef(const F &function)
		: object(std::addressof(function)),
		  call([](const void *object, Args... args) -> Result { return (*static_cast<const F *>(object))(args...); })
	{
	}

	FunctionRef(Result (*function)(Args...))
		: object(reinterpret_cast<const void *>(function)), call([](const void *object, Args... args) -> Result {
			  return reinterpret_cast<Result (*)(Args...)>(const_cast<void *>(object))(args...);
		  })
	{
	}

	Result operator()(Args... args) const { return this->call(this->object, args...); }

private:
	const void *object;
	Result (*call)(const void *object, Args... args);
};
