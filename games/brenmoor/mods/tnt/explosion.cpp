// explosion.cpp: a blast clears a ball of land at once, then does to players, entities and drops what it must.
#include "default/default.h"
#include "fire/fire.h"
#include "tnt/parts.h"
#include "tnt/tnt.h"

namespace brenmoor::tnt {
namespace {

// Both are also counted as TNT by merge_tnt, where the first marks the middle of a blast that is
// going off.
constexpr Name centre_node = "tnt:boom", burning_node = "tnt:tnt_burning";
constexpr int merge_reach = 2;  // TNT so near to the middle joins the blast
// The top speed that calc_velocity lets an entity reach.
constexpr double fastest = 250;

using BlastHandler = Handler<std::vector<ItemStack>(Pos, double)>;
// What a blast needs to know of a node, gathered once, so that clearing thousands of nodes doesn't
// look up each definition. on_blast points into the item's definition and is null where the node
// has no reaction of its own.
struct Material {
  Name name;
  bool flammable, takes_along;  // such as the other half of a bed
  const BlastHandler* on_blast;
};
struct Blasted {
  std::vector<Material> materials;  // by content id; those without a name are unknown
};
// Filled by load_explosions once all mods are loaded; a blast before that would find each node
// unknown.
PerGame<Blasted> blasted;

// Of some things that fly about only a part is found again.
struct Loss {
  Name item;
  int one_in;
};
constexpr Loss losses[] = {{"default:cobble", 3}, {"default:dirt", 4}};

using Drops = std::map<Name, ItemStack>;  // a count may exceed the largest stack

void add_drop(Drops& drops, const ItemStack& item) {
  if (item.empty()) return;
  // Chance decides for the whole stack: one in three of cobble is lost and one in four of dirt.
  for (const Loss& loss : losses)
    if (loss.item == item.name && random_int(1, loss.one_in) == 1) return;
  // Stacks are joined by name alone, and the first one's other data stands for them all. That
  // suits plain node drops; things from containers go into `spilled`, where each stack stays as it
  // was.
  const auto [stored, is_new] = drops.try_emplace(item.name, item);
  if (!is_new) stored->second.count += item.count;
}

// All that one blast gathers on its way. clear_ball fills the lists while it holds the map in a
// Buffer, and tnt_explode works them off afterwards in the real world. It refers to the caller's
// Tnt, so it mustn't outlive boom_usually.
struct Blast {
  Pos centre;
  std::string owner;
  const Tnt& tnt;
  Drops drops{};
  std::vector<ItemStack> spilled{};  // by containers and entities: whole, as it was in there
  struct Queued {
    Pos pos;
    const BlastHandler* on_blast;
  };
  // Kept until the map is written, as a handler that changed the world earlier would have its
  // changes overwritten by the Buffer.
  std::vector<Queued> own_reactions{};
  std::map<Pos, Name> one_by_one{};  // what comes where something stood that takes along more than itself
  std::vector<Pos> flames{};
};

// The TNT around the middle goes into this blast.
int merge_tnt(const Blast& blast) {
  constexpr Pos reach{merge_reach, merge_reach, merge_reach};
  // Where "tnt:tnt" isn't in the group "tnt", it isn't counted as an explosive; the burning node
  // then fills its place in the list a second time, which changes nothing.
  const std::uint16_t kinds[] = {id_of(item_def("tnt:tnt").groups["tnt"] ? Name("tnt:tnt") : burning_node),
      id_of(burning_node), id_of(centre_node)};
  Buffer map(blast.centre - reach, blast.centre + reach);
  // With explode_center the middle itself counts as a charge, though no TNT need stand there.
  int count = blast.tnt.explode_center;
  for (int z = -merge_reach; z <= merge_reach; ++z)
    for (int y = -merge_reach; y <= merge_reach; ++y)
      for (int x = -merge_reach; x <= merge_reach; ++x)
        if (std::uint16_t& id = map.ids[map.index(blast.centre + Pos{x, y, z})]; std::ranges::count(kinds, id)) {
          // Taken away here so that clear_ball doesn't meet it again and let it react or drop by
          // itself.
          id = air_id;
          ++count;
        }
  // Must be written before clear_ball reads the same nodes into a Buffer of its own.
  map.write();
  return count;
}

// Answers the id that is to be at the place. The same id means that the node stays, for good when
// protected, or until a later step deals with it.
std::uint16_t destroy(Blast& blast, Pos pos, std::uint16_t id, std::uint16_t flame) {
  // Asked first, so that a protected node neither drops, burns nor reacts.
  if (!blast.tnt.ignore_protection && is_protected(pos, blast.owner)) return id;
  // Ids past the end of the table are unknown, like those without a name, and go without drops.
  const Material* material = id < blasted->materials.size() ? &blasted->materials[id] : nullptr;
  if (!material || material->name.empty()) return air_id;
  // A node with its own reaction gives no drops here; its handler answers with what comes out.
  // With ignore_on_blast it is treated like any other.
  if (material->on_blast && !blast.tnt.ignore_on_blast) {
    blast.own_reactions.push_back({pos, material->on_blast});
    return id;
  }
  // What burns leaves a flame and no drops.
  if (material->flammable) blast.flames.push_back(pos);
  else
    for (const ItemStack& item : node_drops({material->name})) add_drop(blast.drops, item);
  // Left standing for now: a Buffer only swaps ids, while set_node later also runs the node's
  // destruct callbacks, which remove the rest.
  if (material->takes_along) {
    blast.one_by_one[pos] = material->flammable ? fire::basic_flame : Name("air");
    return id;
  }
  return material->flammable ? flame : air_id;
}

void clear_ball(Blast& blast, int radius) {
  const Pos reach{radius, radius, radius}, low = blast.centre - reach, high = blast.centre + reach;
  const std::uint16_t flame = id_of(fire::basic_flame);
  const double squared = radius * radius;
  Random random(wall_time());
  Buffer map(low, high);
  for (int z = -radius; z <= radius; ++z)
    for (int y = -radius; y <= radius; ++y)
      for (int x = -radius; x <= radius; ++x) {
        // Roughens the edge. A node goes when its squared distance is at most squared / uneven:
        // with radius 3 up to 7.2 in any case and up to 11.25 with luck. At the middle the
        // division gives infinity, which passes; with radius 0 it gives no number, and the negated
        // comparison then skips it.
        const double uneven = static_cast<double>(random.next(80, 125)) / 100;
        if (!(squared / (x * x + y * y + z * z) >= uneven)) continue;
        const Pos pos = blast.centre + Pos{x, y, z};
        std::uint16_t& id = map.ids[map.index(pos)];
        // Nodes that aren't loaded read as ignore and are left alone.
        if (id != air_id && id != ignore_id) id = destroy(blast, pos, id, flame);
      }
  map.write(true, true);
  // A flame doesn't remember what the sign said that it burns on.
  for (const Pos pos : nodes_with_meta(low, high))
    if (const Name left = node_name(pos); left == "air" || left == fire::basic_flame) {
      // Swapping ids leaves the old node's data behind. Nodes that still stand keep theirs, as
      // their own reactions may need the inventory in the next step.
      meta(pos).clear();
      inventory(pos).clear();
    }
}

// What stood or hung on the outermost nodes that went, too. Gunpowder is caught in the blast by that.
void lose_support(Pos pos) {
  const Node node = get_node(pos);
  // Gunpowder that has lost its ground is lit instead of dropping as an item.
  if (node.name == "tnt:gunpowder" && !has_support(pos, node)) burn(pos, node.name);
  else check_falling(pos);
}

void let_fall(Pos centre, int radius) {
  // Reaches past the rough edge of the ball, to the nodes that leaned on it: 5.2 with radius 3, so
  // up to 5 nodes each way.
  const double farthest = 1.4 * radius + 1;
  const int reach = static_cast<int>(farthest);
  // Begins at the lowest layer, so what a node rested on has been dealt with before the node
  // itself.
  for (int y = -reach; y <= reach; ++y)
    for (int z = -reach; z <= reach; ++z)
      for (int x = -reach; x <= reach; ++x)
        if (const Pos offset{x, y, z}; length(offset) < farthest) lose_support(centre + offset);
}

// Answers how far it reached.
int tnt_explode(Blast& blast, double base_radius) {
  // The volume grows with the number of charges, so the radius grows with its cube root: four
  // charges of base radius 3 give 3 * 1.587 = 4.76, thus 4.
  const int radius = static_cast<int>(std::floor(base_radius * std::pow(merge_tnt(blast), 1.0 / 3)));
  clear_ball(blast, radius);
  // Before anything falls: gunpowder burns even where its ground is gone.
  for (const auto& [pos, react] : blast.own_reactions) {
    // At least 1, so that the middle doesn't divide by zero and the strength is never above the
    // squared radius. With radius 3, a node 2 away gets 9 / 4 = 2.25.
    const double far = std::max(1.0, distance(pos, blast.centre));
    for (const ItemStack& item : (*react)(pos, radius * radius / (far * far)))
      if (!item.empty()) blast.spilled.push_back(item);
  }
  // Comes after the reactions and before the falling, so that neighbours are checked against what
  // is really left.
  for (const auto& [pos, left] : blast.one_by_one) set_node(pos, {left});
  let_fall(blast.centre, radius);
  // The Buffer put these flames down without calling their constructor, so it is called here by
  // hand.
  for (const Pos pos : blast.flames) item_def(fire::basic_flame).on_construct(pos);
  log_action("TNT owned by ", blast.owner, " detonated at ", blast.centre, " with radius ", radius);
  return radius;
}

Vec calc_velocity(Vec from, Vec to, Vec old, double power) {
  // Two equal points have no direction between them, so the old velocity stays.
  if (from == to) return old;
  const auto off = [] { return random_real(-0.5, 0.5); };
  const Vec push = direction(from, to) * power / std::max(1.0, distance(from, to));
  const Vec velocity = push + old + Vec{off(), off(), off()};
  // Shortens the velocity and keeps its direction.
  return length(velocity) > fastest ? normalize(velocity) * fastest : velocity;
}

void entity_physics(Vec centre, double reach, std::vector<ItemStack>& spilled) {
  for (Object object : objects_near(centre, reach)) {
    const auto pos = object.find_pos();
    // An object may be gone by now, for instance through what an earlier one in this loop did.
    if (!pos) continue;
    // With reach 6 at distance 3 the damage is 4 / 3 * 6 = 8. Nearer than 1 it doesn't rise any
    // further.
    const double far = std::max(1.0, distance(centre, *pos)), damage = 4 / far * reach;
    if (object.is_player()) {
      // Players are pushed on top of their own movement and pushed even where damage is switched
      // off.
      object.add_velocity(direction(centre, *pos) * (2 / far * reach));
      HealthReason blast{.called = "an explosion"};
      if (settings().flag("enable_damage", true)) object.set_health(object.health() - damage, blast);
      continue;
    }
    Struck struck;
    // The entity's own handler decides about knockback, damage and drops; without one the defaults
    // of Struck hold.
    if (const auto* own = object[entity_on_blast]) struck = (*own)(object, damage);
    if (struck.knockback) object.set_velocity(calc_velocity(centre, *pos, object.velocity(), 10 * reach));
    if (struck.damage && !object.armor()["immortal"])
      object.punch(object, 1, ToolCaps{.interval = 1.0, .damage = {{"fleshy", damage}}}, {0, 0, 0});
    for (const ItemStack& item : struck.drops)
      if (!item.empty()) spilled.push_back(item);
  }
}

// Tries five spots at the height of the centre for one that an item can lie in, and falls back to
// the centre itself. Unknown nodes don't count as free.
Vec rand_pos(Vec centre, int radius) {
  for (int i = 0; i < 5; ++i) {
    const Vec spot = centre + Vec{random_int(-radius, radius), 0, random_int(-radius, radius)};
    const ItemDef* def = find_item(node_name(node_at(spot)));
    if (def && !def->walkable) return spot;
  }
  return centre;
}

void throw_out(const ItemStack& stack, Vec centre, int radius) {
  Object item = add_item(rand_pos(centre, radius), stack);
  // The item may not have come into being, and then there is nothing to set in motion.
  if (!item) return;
  item.set_acceleration({0, -10, 0});
  item.set_velocity({random_int(-3, 3), random_int(0, 10), random_int(-3, 3)});
}

void eject_drops(const Drops& drops, Vec centre, int radius) {
  for (const auto& [name, stack] : drops) {
    const int most = stack.stack_max();
    // At most one full stack of each kind is thrown out, however much was gathered: of 300 with a
    // largest stack of 99, 99 are.
    for (int left = std::min(stack.count, most); left > 0;) {
      ItemStack portion = stack;
      // Small blasts scatter small heaps: with radius 3 those 99 come as eleven of 9. The lower
      // limit of 1 keeps the loop moving when the radius is 0.
      portion.count = std::max(1, std::min({radius * radius, left, most}));
      left -= portion.count;
      throw_out(portion, centre, radius);
    }
  }
}

void add_effects(Vec centre, int radius, const Drops& drops) {
  const double r = radius;
  const Range around{centre - Vec{r, r, r} / 2, centre + Vec{r, r, r} / 2};
  add_particle({.pos = centre, .life = 0.4, .size = 10 * r, .texture = "tnt_boom.png", .glow = 15});
  add_spawner({
      .pos = around,
      .velocity = {Vec{-10, -10, -10}, Vec{10, 10, 10}},
      .life = {1, 2.5},
      .size = {3 * r, 5 * r},
      .amount = 64,
      .seconds = 0.5,
      .texture = "tnt_smoke.png",
  });

  // Most of the debris looks like what there was most of.
  std::string texture = "tnt_blast.png";
  Name node = "";
  int most = 0;
  for (const auto& [name, stack] : drops) {
    if (stack.count <= most) continue;
    most = stack.count;
    const ItemDef* def = find_item(name);
    // Tools and other items have no tiles that could serve as debris.
    if (!def || def->kind != ItemKind::node) continue;
    node = name;
    // A tile with frames is a strip of pictures and would look wrong as a particle, so the texture
    // found before stays.
    if (def->tiles.size() && !def->tiles[0].frame_width) texture = def->tiles[0].image.str();
  }
  add_spawner({
      .pos = around,
      .velocity = {Vec{-3, 0, -3}, Vec{3, 5, 3}},
      .acceleration = Vec{0, -10, 0},
      .life = {0.8, 2.0},
      .size = {0.33 * r, r},
      .amount = 64,
      .seconds = 0.1,
      .collides = true,
      .texture = texture,
      .node = node,
  });
}

void boom_usually(Vec pos, const Tnt& tnt) {
  // Damage reaches twice as far as the ground is torn up, unless the TNT says otherwise.
  const double base = tnt.radius.value_or(1), damage_base = tnt.damage_radius.value_or(2 * base);
  const Pos centre = node_at(pos);
  // The owner is read first, because setting the centre node below wipes the data of what stood
  // there.
  Blast blast{centre, has_meta(centre) ? meta(centre).text("owner") : "", tnt};
  if (!tnt.explode_center && !tnt.ignore_protection) set_node(centre, {centre_node});
  play_sound({tnt.sound.empty() ? Name("tnt_explode") : Name(tnt.sound.str()), 2.5},
      {.pos = pos, .distance = std::min(20 * base, 128.0)}, true);

  const int radius = tnt_explode(blast, base);
  // The reach of the damage grows with the merged charges: base 3, radius 4 and damage radius 6
  // give 4 / 3 * 6 = 8. It comes before the drops, since it adds to `spilled`, and so the thrown
  // items aren't struck by their own blast.
  entity_physics(pos, radius / std::max(1.0, base) * damage_base, blast.spilled);
  if (!tnt.disable_drops) {
    eject_drops(blast.drops, pos, radius);
    for (const ItemStack& stack : blast.spilled) throw_out(stack, pos, radius);
  }
  // The drops are used for the look of the debris even when none are thrown out.
  add_effects(pos, radius, blast.drops);
  log_action("A TNT explosion occurred at ", pos, " with radius ", radius);
}

}  // namespace

void load_explosions() {
  register_node(centre_node,
      ItemDef{
          .groups = {{"dig_immediate", 3}, {"not_in_creative_inventory", 1}},
          .inventory_image = "tnt_boom.png",
          .wield_image = "tnt_boom.png",
          .draw = Draw::airlike,
          .light_passes = true,
          .light_source = default_::LIGHT_MAX,
          .walkable = false,
          .drop = nothing,
          .fields = {on_blast({})},
      });
  // Waits for all mods, as only then are the ids given out and the definitions final.
  on_mods_loaded.add([] {
    // Ids that no registered node fills keep an empty name, which destroy takes for unknown.
    blasted->materials.assign(id_count(), {});
    for (const ItemDef* def : all_items())
      if (def->kind == ItemKind::node)
        blasted->materials[def->id] = {
            def->name, def->groups["flammable"] > 0, def->on_destruct || def->after_destruct, def->fields[on_blast]};
  });
}

// Set up before any code runs, so other modules may replace it or keep the usual one without
// regard to the order in which they start.
constinit Replaceable<void(Vec, const Tnt&)> boom{boom_usually};

}  // namespace brenmoor::tnt
