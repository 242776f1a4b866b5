// tnt.cpp: TNT with its fuse, and trails of gunpowder that lead the fire to it.
#include "tnt/tnt.h"
#include "default/default.h"
#include "engine/client/seen.h"
#include "fire/fire.h"
#include "tnt/parts.h"

namespace brenmoor::tnt {
namespace {

// The recipes, the periodic action and the handlers all use these names, so a rename here has to
// reach the nodes already standing in worlds.
constexpr Name gunpowder = "tnt:gunpowder", burning_gunpowder = "tnt:gunpowder_burning", stick = "tnt:tnt_stick",
               torch = "default:torch";
constexpr const char* ignition = "tnt_ignite";
// All in seconds. A registered block burns for fuse once it is lit, short_fuse is for nodes that
// burn() has to swap by itself, and chain_delay lies between a blast reaching a block and that
// block's own boom.
constexpr double fuse = 4, short_fuse = 1, chain_delay = 0.1;

// Read for each game and not once per process, so two games run one after the other can differ.
// Without the setting TNT is on in single player only.
struct TntRules {
  bool enabled = settings().flag("enable_tnt", single_player());
};
PerGame<TntRules> tnt_rules;

// The twin of "tnt:tnt" is "tnt:tnt_burning". Registering, lighting and burn() all build the name
// here and so agree.
Name burning(Name name) { return cat(name, "_burning"); }

void light_tnt(Pos pos, Name name) {
  // Swapped, not set: the metadata keeps the owner, which the blast needs for protected nodes. A
  // swap doesn't run on_construct, so the next line calls it for the hiss, the fuse and the fall.
  swap_node(pos, {burning(name)});
  item_def(burning(name)).on_construct(pos);
}

// A punch with a torch, where the puncher may change things.
bool lights(Object puncher, const Node& node, Pos pos) {
  if (puncher.wielded().name != torch) return false;
  // Asked only after the torch check, so punches with other things leave no record of a violation.
  if (is_protected(pos, puncher.name())) {
    record_violation(pos, puncher.name());
    return false;
  }
  // Both callers light the node after this returns, so the log names it as it was before, such as
  // tnt:tnt.
  default_::log_player_action(puncher, "ignites", node.name, "at", pos);
  return true;
}

// The handlers outlive this call and therefore hold name and tnt by value. The colon in front of
// the name lets a module register kinds under another prefix, such as try:big.
void register_block(Name name, const Tnt& tnt, const Tile& top, const Tile& bottom, const Tile& side) {
  register_node(cat(":", name),
      ItemDef{
          .description = tnt.description,
          .groups = {{"dig_immediate", 2}, {"corvel", 2}, {"tnt", 1}, {"flammable", 5}},
          .sounds = default_::node_sound_wood_defaults(),
          .tiles = {top, bottom, side},
          .ground_content = false,
          .after_place =
              [](Pos pos, Object placer) {
                // Only players become owners; a block set by code has none unless its metadata is
                // written separately.
                if (placer.is_player()) meta(pos).set("owner", placer.name());
              },
          .on_punch =
              [name](Pos pos, const Node& node, Object puncher) {
                if (lights(puncher, node, pos)) light_tnt(pos, name);
              },
          .fields =
              {
                  on_blast([tnt](Pos pos) {
                    // The block skips its fuse but waits a moment, so its boom runs after the
                    // handler has returned and not inside the first blast. The empty list means
                    // that it drops nothing.
                    after(chain_delay, [pos, tnt] { boom(pos, tnt); });
                    return std::vector<ItemStack>();
                  }),
                  on_burn([name](Pos pos) { light_tnt(pos, name); }),
                  on_ignite([name](Pos pos) { light_tnt(pos, name); }),
                  corvels({{[tnt](Pos pos) { boom(pos, tnt); }}}),
                  engine::lit_by(torch),
              },
      });
}

// A trail of gunpowder has no player who lit it: all who are near read why nothing follows.
void tell_off(Pos pos, Object igniter) {
  constexpr double near = 16;
  const std::string off = S("TNT is off here: the setting enable_tnt turns it on.").str();
  // burn() passes an empty igniter, which is no player; that case goes on to the loop below.
  if (igniter.is_player()) return tell(igniter.name(), off);
  for (const Player player : players())
    if (distance(player.pos(), pos) < near) tell(player.name(), off);
}

// Where TNT isn't on: what a world or a pocket holds of it from other times.
void register_harmless(Name name, const Tnt& tnt, const Tile& top, const Tile& bottom, const Tile& side) {
  // Without the groups tnt and flammable this is an ordinary block to fire. It still has
  // on_ignite, which burn() tries first, so a burning trail ends in the message and not in a swap
  // to the burning twin.
  register_node(cat(":", name),
      ItemDef{
          .description = tnt.description,
          .groups = {{"dig_immediate", 2}, {"not_in_creative_inventory", 1}},
          .sounds = default_::node_sound_wood_defaults(),
          .tiles = {top, bottom, side},
          .ground_content = false,
          .on_punch =
              [](Pos pos, const Node&, Object puncher) {
                if (puncher.wielded().name == torch) tell_off(pos, puncher);
              },
          .fields = {on_ignite(tell_off), engine::lit_by(torch)},
      });
}

void register_burning(Name name, const Tnt& tnt, const Tile& top, const Tile& bottom, const Tile& side) {
  // Registered whether TNT is on or off, so a block that was burning when the world was saved
  // still finds its definition. It has neither on_ignite nor the group tnt: burn() passes it by
  // and can't start its fuse again.
  register_node(cat(":", burning(name)),
      ItemDef{
          .groups = {{"falling_node", 1}, {"not_in_creative_inventory", 1}},
          .sounds = default_::node_sound_wood_defaults(),
          .tiles = {top, bottom, side},
          .light_source = 5,
          .drop = nothing,
          .on_construct =
              [](Pos pos) {
                play_sound({ignition}, {.pos = pos}, true);
                start_timer(pos, fuse);
                check_falling(pos);
              },
          .on_timer = [tnt](Pos pos) { boom(pos, tnt); },
          .fields = {on_blast({})},
      });
}

// Gunpowder

void light_gunpowder(Pos pos) { set_node(pos, {burning_gunpowder}); }

// The fire runs on to the sides, also up and down a step.
void burn_on(Pos pos) {
  // Four sides at three heights make twelve places, none of them diagonal. The empty name makes
  // burn() look up what stands there, and what can't be lit stays as it is. Gunpowder lit here
  // only starts its own timer, so a long trail doesn't recurse.
  for (const Pos side : {Pos{-1, 0, 0}, Pos{0, 0, -1}, Pos{0, 0, 1}, Pos{1, 0, 0}})
    for (int y = -1; y <= 1; ++y) burn((pos + side).above(y), {});
  remove_node(pos);
}

// Builds what lit and unlit gunpowder share. The look goes into the file name: "burning_" with
// "curved" gives tnt_gunpowder_burning_curved, and tile adds the ending.
ItemDef trail(const char* look, Tile (*tile)(const std::string& image)) {
  const auto image = [&](const char* shape) { return tile(cat("tnt_gunpowder_", look, shape)); };
  // Both kinds have the same rail number, so a trail stays joined while the fire runs along it.
  return {
      .groups = {{"dig_immediate", 2}, {"attached_node", 1}, {"connect_to_raillike", rail_number("gunpowder")}},
      .sounds = default_::node_sound_leaves_defaults(),
      .draw = Draw::raillike,
      .tiles = {image("straight"), image("curved"), image("t_junction"), image("crossing")},
      .light_passes = true,
      .sunlight_passes = true,
      .walkable = false,
      .ground_content = false,
      .selection_box = {{-0.5, -0.5, -0.5, 0.5, -0.5 + 1.0 / 16, 0.5}},
      .rail_group = "gunpowder",
  };
}

void load_gunpowder() {
  ItemDef def = trail("", [](const std::string& image) { return Tile(image + ".png"); });
  def.description = S("Gun Powder");
  def.groups.set("flammable", 5);
  def.inventory_image = def.wield_image = "tnt_gunpowder_inventory.png";
  def.on_punch = [](Pos pos, const Node& node, Object puncher) {
    if (lights(puncher, node, pos)) light_gunpowder(pos);
  };
  // A blast lights the powder instead of throwing it out as an item.
  def.fields = {
      on_blast([](Pos pos) {
        light_gunpowder(pos);
        return std::vector<ItemStack>();
      }),
      on_burn(light_gunpowder),
      on_ignite(light_gunpowder),
      engine::lit_by(torch),
  };
  register_node(gunpowder, def);

  ItemDef lit = trail("burning_", [](const std::string& image) { return Tile(image + "_animated.png", 16, 16, 1); });
  lit.groups.set("not_in_creative_inventory", 1);
  lit.groups.set("attached_node", 0);  // the fire runs on where a blast has taken the ground
  lit.light_source = 5;
  lit.drop = nothing;
  lit.on_construct = [](Pos pos) {
    play_sound({"tnt_gunpowder_burning"}, {.pos = pos}, true);
    // One second per node sets the pace of the fire: five nodes in a row take about five seconds.
    start_timer(pos, 1);
  };
  lit.on_timer = burn_on;
  lit.fields = {on_blast({})};
  register_node(burning_gunpowder, lit);
  // Stands here and not after the check in load(), so gunpowder can be made where TNT is off.
  register_shapeless(cat(gunpowder, " 5"), {"default:coal_lump", "default:gravel"});
}

void load() {
  caption_sound(ignition, S("Something hisses!"), fuse);
  caption_sound("tnt_explode", S("Something blows up!"));
  load_explosions();
  load_gunpowder();
  register_craftitem(stick,
      ItemDef{
          .description = S("TNT Stick"),
          .groups = {{"flammable", 5}},
          .inventory_image = "tnt_tnt_stick.png",
      });
  register_tnt({
      .name = "tnt",
      .description = S("TNT"),
      .radius = settings().number("tnt_radius", 3),
  });
  // The items above exist either way, so stacks and blocks from a world where TNT was on stay
  // known. Only the recipes and the ignition by fire or lava depend on the setting.
  if (!tnt_rules->enabled) return;

  constexpr Name g = gunpowder, s = stick;
  // Six gunpowder and a paper make two sticks, so the nine sticks of one block take five rounds,
  // with one stick left over.
  register_shaped(cat(stick, " 2"), {{g, "", g}, {g, "default:paper", g}, {g, "", g}});
  register_shaped("tnt:tnt", {{s, s, s}, {s, s, s}, {s, s, s}});
  register_periodic({
      .label = "TNT ignition",
      .nodes = {"group:tnt", gunpowder},
      .neighbours = {fire::basic_flame, "default:lava_source", "default:lava_flowing"},
      .interval = 4,
      .action = [](Pos pos, const Node& node) { burn(pos, node.name); },
  });
}

const Module module{"tnt", {.needs = {"default", "fire"}}, load};

}  // namespace

void register_tnt(const Tnt& given) {
  // Checked before anything is registered, as the radius is read below without asking again.
  if (!given.radius) throw std::logic_error(cat(given.name, ": a kind of TNT needs a radius"));
  const std::string text = given.name.str();
  // "tnt" becomes tnt:tnt, with images such as tnt_top.png; "try:big" keeps its name, and its
  // images start with big.
  const std::size_t colon = text.find(':');
  const std::string own = colon == std::string::npos ? text : text.substr(colon + 1);
  const Name name = colon == std::string::npos ? cat("tnt:", text) : text;
  const auto image = [&](Text chosen, const char* part) { return chosen.empty() ? cat(own, part) : chosen.str(); };

  Tnt tnt = given;
  // A radius of 3 gives 6. It is filled in on the copy, which the handlers then keep.
  if (!tnt.damage_radius) tnt.damage_radius = 2 * *tnt.radius;
  // Only the top changes while the block burns; bottom and sides are shared with the unlit one.
  const Tile top = image(tnt.tiles.top, "_top.png"), bottom = image(tnt.tiles.bottom, "_bottom.png"),
             side = image(tnt.tiles.side, "_side.png"),
             lit(image(tnt.tiles.burning, "_top_burning_animated.png"), 16, 16, 1);
  (tnt_rules->enabled ? register_block : register_harmless)(name, tnt, top, bottom, side);
  register_burning(name, tnt, lit, bottom, side);
}

constinit Replaceable<void(Pos, Name)> burn{[](Pos pos, Name given) {
  const Name name = given.empty() ? node_name(pos) : given;
  const ItemDef* def = find_item(name);
  if (!def) return;
  // A node's own on_ignite wins, so blocks from register_tnt get the full fuse here. Nobody is
  // named as igniter.
  if (const auto* own = def->fields[on_ignite]) return (*own)(pos, {});
  // What is left are nodes that are only in the group tnt. One without a registered burning twin
  // stays unlit, as the swap would put an unknown node there.
  if (!def->groups["tnt"] || !find_item(burning(name))) return;
  // No on_construct runs on this path, so sound and timer are started by hand.
  swap_node(pos, {burning(name)});
  play_sound({ignition}, {.pos = pos}, true);
  start_timer(pos, short_fuse);
}};

}  // namespace brenmoor::tnt
