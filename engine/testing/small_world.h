// A world for tests that need nodes but no game: some blocks of air around the origin.
#pragma once
#include "engine/base/guarded.h"
#include "engine/testing/definitions.h"
#include "engine/world/store.h"

namespace engine {

class SmallWorld : Definitions {
 public:
  // The blocks from -reach to reach on each axis; definitions come first.
  explicit SmallWorld(
      void (*define)() = [] {}, int reach = 1)
      : Definitions(define) {
    pass_errors_on(true);
    open_store("");
    for (int z = -reach; z <= reach; ++z)
      for (int y = -reach; y <= reach; ++y)
        for (int x = -reach; x <= reach; ++x) {
          Block& block = make_block({x, y, z});
          std::fill_n(block.ids, Block::cells, air_id);
          std::fill_n(block.light, Block::cells, 15);
          block.generated = true;
          block.recount();
        }
  }
};

}  // namespace engine
