// launchers.cpp: the blocks themselves: their slots, their form, the six ways in which they can face.
#include "corvels/corvels.h"
#include "doc/doc.h"
#include "kyr_dispensers/kyr_dispensers.h"
#include "kyr_formspec/kyr_formspec.h"
#include "kyr_sounds/kyr_sounds.h"
#include "kyr_util/containers.h"
#include "screwdriver/screwdriver.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_dispensers {
namespace {

constexpr int slots = 9;
constexpr double cooldown = 0.19;  // seconds

// Runs at placing and again from the load action, because the form is stored with each block and
// does not follow a change of the code by itself.
void set_up(Pos pos, Text title) {
  using namespace kyr_formspec;
  meta(pos).set("formspec",
      cat(container_form(title), kyr_formspec::slots("context", "main", 4.125, 0.75, 3, 3), player_slots(),
          "listring[context;main]listring[current_player;main]"));
  inventory(pos).set_size("main", slots);
}

int allowed(Pos pos, int count, Player player) { return kyr_util::check_position_protection(pos, player) ? 0 : count; }

// Far from everybody a clock runs on, while no hopper would take what comes out.
void on_signal(Pos pos, const Front& front, const Launcher& launcher) {
  if (!is_active(pos)) return;
  Metadata& remembered = meta(pos);
  const double now = exact_world_age();
  // The end of the pause is kept in the metadata as world time. A signal at 100.0 stores 100.19,
  // so one at 100.1 does nothing and one at 100.2 works again. It is stored before the launch, so
  // that a signal caused by the launch itself falls into the pause.
  if (now < remembered.real("cooldown")) return;
  remembered.set("cooldown", now + cooldown);
  launcher.launch(pos, front);
}

List<Tile> tiles(Text hole, int upwards) {
  const Tile top = "default_furnace_top.png", bottom = "default_furnace_bottom.png", side = "default_furnace_side.png";
  // An upwards of 1 puts the hole on top and -1 at the bottom; 0 makes it the sixth tile.
  if (upwards) return {upwards > 0 ? Tile(hole) : top, upwards < 0 ? Tile(hole) : bottom, side};
  return {top, bottom, side, side, side, hole};
}

}  // namespace

const ItemDef& Front::def() const {
  const ItemDef* known = find_item(node_name(pos));
  return known ? *known : item_def("mapgen_stone");
}

// Slots count from 1, which leaves 0 to say that there is nothing. The draw is among filled slots
// and not among items: with nine dirt in slot 2 and one arrow in slot 5, filled is {2, 5} and the
// arrow is as likely as dirt.
int random_slot(Pos pos) {
  const std::vector<ItemStack>& stacks = inventory(pos).list("main");
  std::vector<int> filled;
  for (std::size_t i = 0; i < stacks.size(); ++i)
    if (!stacks[i].empty()) filled.push_back(static_cast<int>(i) + 1);
  return filled.empty() ? 0 : filled[random_int(0, static_cast<int>(filled.size()) - 1)];
}

void throw_out(Pos pos, const Front& front, const ItemStack& stack) {
  const auto drift = [] { return random_int(-100, 100) / 1000.0; };
  // The start is shifted by up to 0.1 along each axis, and the speed is three times the way from
  // the dispenser: about 3 ahead and at most 0.3 to the side.
  const Vec from = Vec(front.pos) + Vec{drift(), drift(), drift()};
  add_item(from, stack).set_velocity((from - Vec(pos)) * 3);
}

// Registers a sideways form, which uses its facing, and an up and a down form, which have none.
// All three drop the sideways one and call the same launch handler, each with its own direction.
void register_launcher(const Launcher& launcher) {
  const Name up = cat(launcher.name, "_up"), down = cat(launcher.name, "_down");
  const Text title = launcher.title;
  const auto add = [&](Name name, Text description, int upwards) {
    // The launcher is captured by value, as the handler is called long after the reference passed
    // in may have ended.
    const auto signal = [launcher, upwards](Pos pos, const Node& node) {
      // The hole lies opposite to the facing direction.
      const Pos direction = upwards ? Pos{0, upwards, 0} : node_at(-facing_direction(node.byte));
      on_signal(pos, {pos + direction, direction}, launcher);
    };
    // Of the effector just action_on is set: power that comes launches and power that goes does
    // nothing, so a pulse gives one item.
    ItemDef def{
        .description = description,
        .groups = {{"pickaxey", 1}, {"container", 2}, {"material_stone", 1}},
        .sounds = kyr_sounds::node_sound_stone_defaults(),
        .tiles = tiles(launcher.image, upwards),
        .byte_kind = upwards ? ByteKind::none : ByteKind::facing,
        .ground_content = false,
        .drop = launcher.name,
        .after_place = [title](Pos pos) { set_up(pos, title); },
        .after_dig = [](Pos pos, const Node&, const OldMeta& old) { kyr_util::scatter(pos, old, {"main"}); },
        .allow_move =
            [](Pos pos, Name, int, Name, int, int count, Player player) { return allowed(pos, count, player); },
        .allow_put =
            [](Pos pos, Name, int, const ItemStack& stack, Player player) { return allowed(pos, stack.count, player); },
        .allow_take =
            [](Pos pos, Name, int, const ItemStack& stack, Player player) { return allowed(pos, stack.count, player); },
        .fields = {_kyr_hardness(3.5), _kyr_blast_resistance(3.5), on_rotate(screwdriver::rotate_simple),
            on_blast([](Pos pos, double, bool drops) { kyr_util::blow_up(pos, drops, {"main"}); }),
            corvel::corvels({.effector = corvel::Effector{.action_on = signal, .rules = corvel::rules::alldirs}})},
    };
    if (upwards) {
      def.groups.set("not_in_creative_inventory", 1);
      def.fields.add(_doc_items_create_entry(false));
      doc::add_entry_alias("nodes", launcher.name, "nodes", name);
    } else {
      def.after_place = [title, up, down](Pos pos, Object placer) {
        // The swap comes after set_up() and leaves the metadata alone, so the up or down form
        // keeps the slots and the form made here.
        set_up(pos, title);
        if (const int look = corvel::steep_look(placer)) swap_node(pos, {look > 0 ? up : down});
      };
      def.fields.add(_tt_help(launcher.tt_help));
      def.fields.add(_doc_items_longdesc(launcher.longdesc));
      def.fields.add(_doc_items_usagehelp(launcher.usagehelp));
    }
    kyr_util::keep_given_name(def);
    register_node(name, def);
  };
  add(launcher.name, launcher.title, 0);
  add(up, launcher.up, 1);
  add(down, launcher.down, -1);
  register_load_action({
      .name = cat(loading_module(), ":update_formspecs_0_60_0"),
      .label = launcher.update_label,
      .nodes = {launcher.name, up, down},
      .action =
          [title, log = launcher.update_log](Pos pos) {
            set_up(pos, title);
            log_action(log, " Node formspec updated at ", pos);
          },
  });
}

}  // namespace tarnwick::kyr_dispensers
