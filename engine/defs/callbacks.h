// Lists of functions that modules want to be called at certain moments, in the order in which they were added.
#pragma once
#include "engine/base/guarded.h"
#include "engine/base/keep.h"
#include "engine/base/list.h"
#include "engine/defs/handler.h"

namespace engine {

Name loading_module();

template <class> class Callbacks;
template <class R, class... A> class Callbacks<R(A...)> {
 public:
  constexpr Callbacks() = default;
  Callbacks(const Callbacks&) = delete;

  // on_join.add([](Player player) { ... }); ends with the running game.
  void add(Handler<R(A...)> f) {
    if (!listed_)
      at_game_end(
          [](void* self) {
            auto& callbacks = *static_cast<Callbacks*>(self);
            callbacks.all_ = {};
            callbacks.from_ = {};
            callbacks.listed_ = false;
          },
          this);
    listed_ = true;
    all_.add(f);
    from_.add(loading_module());
  }
  // What was there when the walk began: a callback may add others.
  List<Handler<R(A...)>> all() const { return all_; }
  // Calls them all; when one fails, the log names it by `what` and the module that it came from.
  void run(const char* what, A... a) const {
    const List<Handler<R(A...)>> now = all_;
    const List<Name> from = from_;
    for (std::size_t i = 0; i < now.size(); ++i) guarded(what, from[i], [&] { now[i](a...); });
  }

 private:
  List<Handler<R(A...)>> all_{};
  List<Name> from_{};
  bool listed_ = false;
};

}  // namespace engine
