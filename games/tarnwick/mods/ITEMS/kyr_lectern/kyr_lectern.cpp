// kyr_lectern.cpp: a reading stand for show. It takes no book.
#include "kyr_sounds/kyr_sounds.h"
#include "kyr_util/kyr_util.h"
#include "kyr_wip/kyr_wip.h"

namespace tarnwick::kyr_lectern {
namespace {

constexpr Name lectern = "kyr_lectern:lectern";

// Places the lectern turned by where the player looks. The clicked node may answer first, and
// protection is asked before anything changes.
Answer place(ItemStack& stack, Object placer, const Pointed& pointed) {
  if (pointed.kind != Pointed::node) return stack;
  if (const Answer clicked = kyr_util::call_on_rightclick(stack, placer, pointed)) return clicked;
  if (kyr_util::check_position_protection(pointed.under, placer)) return {};
  if (pointed.under.y > pointed.above.y) return stack;  // never from a ceiling
  // Turns the yaw into sixteenths of a circle, counted the other way round. A yaw of a quarter
  // turn gives 0.75 * 16 = 12, and 12 / 4 is direction 3. A yaw just above 0 rounds up to 16,
  // which the mask brings back to 0, so the direction stays within 0 to 3.
  const int level =
      static_cast<int>(std::lround((2 * std::numbers::pi - placer.yaw()) / (2 * std::numbers::pi) * 16)) & 15;
  const Placed placed = place_node(stack, placer, pointed, level / 4);
  if (placed.pos) play_sound({item_def(lectern).sounds.place.name, 1.0}, {.pos = Vec(pointed.above)}, true);
  return placed.stack;
}

void load() {
  // The slanted top, the post and the foot, used both for pointing and for bumping into.
  const Boxes boxes{{-0.32, 0.175, -0.32, 0.32, 0.46, 0.32}, {-0.18, -0.37, -0.055, 0.18, 0.175, 0.21},
      {-0.32, -0.5, -0.32, 0.32, -0.37, 0.32}};
  const Text job = S("Lecterns not only look good, but are job site blocks for Librarians.");
  // Read once while loading: on the first of April lecterns sway like plants, and a game that runs
  // past midnight keeps what it started with.
  const Calendar today = calendar();
  register_node(lectern,
      ItemDef{
          .description = S("Lectern"),
          .groups = {{"handy", 1}, {"axey", 1}, {"flammable", 2}, {"fire_encouragement", 5}, {"fire_flammability", 5},
              {"solid", 1}},
          .sounds = kyr_sounds::node_sound_wood_defaults(),
          .placement_prediction = Text(""),
          .on_place = place,
          .draw = Draw::mesh,
          .tiles = {"kyr_lectern_lectern.png"},
          .mesh = "kyr_lectern_lectern.obj",
          .alpha = Alpha::opaque,
          .waving = today.month == 4 && today.day == 1 ? 2 : 0,
          .byte_kind = ByteKind::facing,
          .light_passes = true,
          .sunlight_passes = true,
          .ground_content = false,
          .selection_box = boxes,
          .collision_box = boxes,
          .fields = {_kyr_hardness(2.5), _kyr_blast_resistance(2.5), _tt_help(job), _doc_items_longdesc(job),
              _doc_items_usagehelp(S("It currently has no use beyond decoration: it takes no book."))},
      });
  kyr_wip::register_wip_item(lectern);
  constexpr Name s = "group:wood_slab";
  // Three slabs over a bookshelf over one more slab.
  register_shaped(lectern, {{s, s, s}, {"", "kyr_books:bookshelf", ""}, {"", s, ""}});
  register_fuel(lectern, 15);
  // The bare name leads to the same node.
  register_alias("lectern", lectern);
}

const Module module{"kyr_lectern", {.needs = {"kyr_sounds", "kyr_util", "kyr_wip"}}, load};

}  // namespace
}  // namespace tarnwick::kyr_lectern
