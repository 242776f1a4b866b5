// For tests that need definitions but no world.
#pragma once
#include "engine/base/keep.h"
#include "engine/defs/loading.h"
#include "engine/testing/check.h"

namespace engine {

class Definitions {
 public:
  explicit Definitions(void (*define)()) {
    begin_keeping();
    define();
    finish_definitions();
  }
  ~Definitions() { end_keeping(); }
  Definitions(const Definitions&) = delete;
};

}  // namespace engine
