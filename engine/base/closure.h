// A function that is owned by whoever keeps it, and freed with it: delayed calls, answers that come later.
#pragma once
#include <utility>

namespace engine {

template <class> class Closure;
template <class R, class... A> class Closure<R(A...)> {
 public:
  Closure() = default;
  // The type F lives on only in the two lambdas, which cast `data` back to it, so Closures of one
  // signature share one type. The function itself is moved to the heap.
  template <class F>
  requires(!std::is_same_v<std::remove_cvref_t<F>, Closure>) Closure(F f)
      : call_([](void* data, A... a) -> R { return (*static_cast<F*>(data))(std::forward<A>(a)...); }),
        free_([](void* data) { delete static_cast<F*>(data); }),
        data_(new F(std::move(f))) {}
  // The source keeps its call_ but loses data_, so it tests false and frees nothing.
  Closure(Closure&& other) noexcept
      : call_(other.call_), free_(other.free_), data_(std::exchange(other.data_, nullptr)) {}
  // The old function goes to `other` and is freed with that one.
  Closure& operator=(Closure&& other) noexcept {
    std::swap(call_, other.call_);
    std::swap(free_, other.free_);
    std::swap(data_, other.data_);
    return *this;
  }
  ~Closure() {
    if (data_) free_(data_);
  }
  explicit operator bool() const { return data_; }
  // Test it first: an empty one has no call_.
  R operator()(A... a) const { return call_(data_, std::forward<A>(a)...); }

 private:
  R (*call_)(void*, A...) = nullptr;
  void (*free_)(void*) = nullptr;
  void* data_ = nullptr;
};

}  // namespace engine
