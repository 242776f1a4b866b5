/*
 * Walks through the registered items, picks out the copper forms by their wax link or waxed group,
 * and follows their links there and back.
 */
#include "kyr_core/kyr_core.h"
#include "engine/server/game.h"
#include "engine/testing/check.h"
#include "kyr_honey/kyr_honey.h"
#include "kyr_oxidation/kyr_oxidation.h"

namespace tarnwick::kyr_copper {
namespace {

const Test links{
    "every form of copper ages, is waxed and comes back into one of its own shape", [] {
      Game game("tarnwick");
      const Field<Name>& waxed = kyr_honey::_kyr_waxed_variant;
      int forms = 0;
      for (const ItemDef* def : all_items()) {
        const Name *next = def->fields[_kyr_oxidized_variant], *wax = def->fields[waxed],
                   *back = def->fields[kyr_core::_kyr_stripped_variant];
        if (!wax && !def->groups["waxed"]) continue;
        ++forms;
        // The number of boxes stands in for the shape.
        for (const Name* other : {next, wax, back})
          CHECK(!other || (find_item(*other) && item_def(*other).node_box.fixed.size() == def->node_box.fixed.size()));
        if (next) SAME(item_def(*next).fields[kyr_core::_kyr_stripped_variant]->text(), def->name.text());
        if (wax) SAME(item_def(*wax).fields[kyr_core::_kyr_stripped_variant]->text(), def->name.text());
        // The name is in both values so that a failure tells which item it is.
        SAME(values(def->name, next != nullptr), values(def->name, def->groups["oxidizable"] > 0));
      }
      // Four stages, plain or cut, waxed or not, make 4 x 2 x 2 = 16 blocks; six stair and slab
      // forms make 6 x 4 x 2 = 48.
      SAME(forms, 16 + 48);
    }};

}  // namespace
}  // namespace tarnwick::kyr_copper
