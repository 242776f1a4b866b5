/*
 * Keeps the clocks in players' inventories at the time of day by renaming them to the item of the
 * present dial position. Crafting makes the stereotype, which is exchanged at once for the clock
 * of the moment. In each step the time is compared with the frame shown last, and inventories are
 * gone through only when that is due. Where clocks don't work, they get a frame that drifts at
 * random.
 */
#include "doc/doc.h"
#include "kyr_clock/kyr_clock.h"
#include "kyr_worlds/kyr_worlds.h"

namespace tarnwick::kyr_clock {
namespace {

constexpr int frames = 64;
constexpr double spin_seconds = 1, update_seconds = 60;

// `old_time` starts at -1, which no frame equals, so the first step updates all clocks.
struct State {
  int old_time = -1, random_frame = 0;
  int wandering = random_int(0, frames - 1);
  double spin = 0, since_update = 0;
};
PerGame<State> state;

Name clock_of(int frame) { return cat("kyr_clock:clock_", frame); }

void step(double seconds) {
  const int now = get_clock_frame();
  state->since_update += seconds;
  state->spin += seconds;
  if (state->spin >= spin_seconds) {
    // Adding `frames` keeps the sum from going below zero: from 2 a move of -4 gives 62.
    state->wandering = (state->wandering + random_int(-4, 4) + frames) % frames;
    state->spin = 0;
  }
  // Between changes of the frame, inventories are left alone for up to 60 seconds. A clock carried
  // to where clocks don't work may show the old time that long.
  if (now == state->old_time && state->since_update < update_seconds) return;
  state->since_update = 0;
  state->old_time = now;
  state->random_frame = state->wandering;
  for (Player player : players()) {
    const Name clock = clock_of(kyr_worlds::clock_works(player.pos()) ? now : state->wandering);
    Inventory& inventory = player.inventory();
    for (int slot = 1; slot <= inventory.size("main"); ++slot) {
      // Matches every frame, because ratings are the frame plus 1 and so never 0.
      if (!group(inventory.at("main", slot).name, "clock")) continue;
      ItemStack stack = inventory.get("main", slot);
      stack.rename(clock);
      inventory.set("main", slot, stack);
    }
  }
}

void load() {
  const std::vector<Text> dials = images();
  register_item(stereotype, dials[0], true, 1);
  // Images begin at noon and frames at midnight, hence the shift by half: frame 32 gets image 0,
  // and frame 0 image 32.
  for (int frame = 0; frame < frames; ++frame)
    register_item(clock_of(frame), dials[static_cast<std::size_t>((frame + frames / 2) % frames)], false, frame + 1);
  constexpr Name g = "kyr_core:gold_ingot";
  register_shaped(stereotype, {{"", g, ""}, {g, "corvels:redstone", g}, {"", g, ""}});
  on_craft.add([](const ItemStack& result) -> Answer {
    if (result.name != stereotype) return {};
    return ItemStack(clock_of(get_clock_frame()), result.count);
  });
  on_step.add(step);
}

const Module module{"kyr_clock", {.needs = {"kyr_worlds", "doc"}}, load};

}  // namespace

std::vector<Text> images() {
  std::vector<Text> all;
  for (int image = 0; image < frames; ++image)
    all.push_back(cat("kyr_clock_clock_", image < 10 ? "0" : "", image, ".png"));
  return all;
}
// Rounds to the nearest frame: 0.5 gives 32. Late in the day 0.995 rounds to 64, which the
// remainder turns into 0.
int get_clock_frame() { return static_cast<int>(std::floor(frames * time_of_day() + 0.5)) % frames; }
int old_time() { return state->old_time; }
int random_frame() { return state->random_frame; }

void register_item(Name name, Text image, bool creative, int frame) {
  ItemDef def{
      .description = S("Clock"),
      .groups = {{"tool", 1}, {"clock", frame}, {"disable_repair", 1}},
      .inventory_image = image,
      .stack_max = 64,
  };
  // Only the stereotype is offered in creative mode, not the 64 frames.
  if (!creative) def.groups.add({"not_in_creative_inventory", 1});
  if (name == stereotype) {
    def.fields = {
        _tt_help(S("Displays the time of day in the Overworld")),
        _doc_items_longdesc(S("Clocks are tools which show the current time of day in the Overworld.")),
        _doc_items_usagehelp(S(
            "The clock contains a rotating disc with a sun symbol (yellow disc) and moon symbol and a little "
            "\"pointer\" which shows the current time of day by estimating the real position of the sun and the moon "
            "in the sky. Noon is represented by the sun symbol and midnight is represented by the moon symbol.")),
    };
  } else {
    def.fields = {_doc_items_create_entry(false)};
    doc::add_entry_alias("craftitems", stereotype, "craftitems", name);
  }
  register_craftitem(name, def);
}

}  // namespace tarnwick::kyr_clock
