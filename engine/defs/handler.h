// A function on a definition. It takes plain functions and lambdas, which may leave out arguments at the end,
// and may answer nothing.
#pragma once
#include <type_traits>
#include <utility>
#include "engine/base/keep.h"

namespace engine {

template <class> class Replaceable;
template <class> class Handler;

// Takes the place of an argument that a handler leaves out.
struct LeftOut {
  LeftOut() = default;
  template <class T> constexpr LeftOut(const T&) {}
};

template <class R, class... A> class Handler<R(A...)> {
 public:
  Handler() = default;
  // clang-format off
  template <class F> requires(!std::is_base_of_v<Handler, F>)
  Handler(F f) noexcept {
    if constexpr (requires { +f; }) plain(+f);  // so that lambdas of one signature share their code
    else capturing(std::move(f), &F::operator());
  }
  // clang-format on
  template <class S>
  Handler(Replaceable<S>& f) noexcept : Handler([&f](A... a) -> R { return f(std::forward<A>(a)...); }) {}

  explicit operator bool() const { return call_; }
  // Without a function: no effect, and 0, false or nothing as the answer.
  R operator()(A... a) const { return call_ ? call_(data_, std::forward<A>(a)...) : R(); }

 private:
  template <class F, class Answer, class... P> struct Call {
    static R first(
        const F& f, P... p, LeftOut = {}, LeftOut = {}, LeftOut = {}, LeftOut = {}, LeftOut = {}, LeftOut = {}) {
      if constexpr (std::is_void_v<R> || !std::is_void_v<Answer>) return static_cast<R>(f(std::forward<P>(p)...));
      else {
        f(std::forward<P>(p)...);
        return R();
      }
    }
  };
  template <class Answer, class... P> void plain(Answer (*f)(P...)) noexcept {
    static_assert(
        requires(A... a) { Call<Answer (*)(P...), Answer, P...>::first(f, std::forward<A>(a)...); },
        "this handler is called with other arguments");
    data_ = reinterpret_cast<const void*>(f);
    call_ = [](const void* data, A... a) -> R {
      return Call<Answer (*)(P...), Answer, P...>::first(
          reinterpret_cast<Answer (*)(P...)>(const_cast<void*>(data)), std::forward<A>(a)...);
    };
  }
  template <class F, class Answer, class... P> void capturing(F f, Answer (F::*)(P...) const) noexcept {
    data_ = keep(std::move(f));
    call_ = [](const void* data, A... a) -> R {
      return Call<F, Answer, P...>::first(*static_cast<const F*>(data), std::forward<A>(a)...);
    };
  }
  R (*call_)(const void*, A...);
  const void* data_;
};

}  // namespace engine
