/*
 * Runs a long random series of loads and unloads of blocks next to a plain set of positions. After
 * each step find_block must find just what the set holds, and at the end the number of loaded
 * blocks must agree too.
 */
#include <unordered_set>
#include "engine/base/random.h"
#include "engine/testing/small_world.h"

namespace engine {
namespace {

const Test table{
    "blocks are found as long as they are loaded, wherever they lie", [] {
      SmallWorld world([] {}, -1);
      Random random(1);
      std::unordered_set<Pos> there;
      const auto some = [&] {
        // Small numbers make positions come again often; the factor 240 puts some far out, down to
        // -1920.
        const auto any = [&] { return static_cast<int>(random.next(-8, 7)) * (random.next(0, 3) ? 1 : 240); };
        return Pos{any(), any(), any()};
      };
      for (int i = 0; i < 30'000; ++i) {
        const Pos pos = some();
        // A position that the set doesn't hold is not unloaded, and nothing is made in that step
        // either.
        if (i % 3 == 2 && there.erase(pos)) unload_block(pos);
        else if (i % 3 != 2) {
          there.insert(pos);
          make_block(pos);
        }
        const Pos other = some();
        const Block* found = find_block(other);
        CHECK(there.contains(other) ? found && found->at == other : !found);
      }
      SAME(loaded_blocks().size(), there.size());
    }};

}  // namespace
}  // namespace engine
