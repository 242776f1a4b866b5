// Lists of functions that modules want to be called at certain moments, in the order in which they were added.
#pragma once
#include "engine/base/guarded.h"
#include "engine/base/keep.h"
#include "engine/base/list.h"
#include "engine/defs/handler.h"

namespace engine {

template <class> class Callbacks;
template <class R, class... A> class Callbacks<R(A...)> {
 public:
  constexpr Callbacks() = default;
  Callbacks(const Callbacks&) = delete;

  // on_join.add([](Player player) { ... }); ends with the running game.
  void add(Handler<R(A...)> f) {
    if (!listed_) at_game_end([](void* self) { static_cast<Callbacks*>(self)->all_ = {}, static_cast<Callbacks*>(self)->listed_ = false; }, this);
    listed_ = true;
    all_.add(f);
  }
  // What was there when the walk began: a callback may add others.
  List<Handler<R(A...)>> all() const { return all_; }
  // Calls them all; `what` names them in the log when one fails.
  void run(const char* what, A... a) const {
    for (const Handler<R(A...)>& f : all()) guarded(what, [&] { f(a...); });
  }

 private:
  List<Handler<R(A...)>> all_{};
  bool listed_ = false;
};

}  // namespace engine
