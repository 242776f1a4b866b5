// fish.cpp: buckets with a fish or an axolotl in their water.
#include "kyr_buckets/parts.h"
#include "kyr_enchanting/kyr_enchanting.h"
#include "kyr_mobs/kyr_mobs.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_buckets {
namespace {

// Ties the bucket item to its creature: release puts "mobs_yrm:" before this id to get the entity
// to add.
constexpr Field<Text> _kyr_buckets_fish{"_kyr_buckets_fish"};
// The id goes into several names that must fit together. For "cod" they are the item
// kyr_buckets:bucket_cod, its image kyr_buckets_cod_bucket.png, the entity mobs_yrm:cod and the
// alias kyr_fishing:bucket_cod.
struct Fish {
  const char *id, *name;
};
constexpr Fish fishes[] = {
    {"cod", "Cod"}, {"salmon", "Salmon"}, {"tropical_fish", "Tropical Fish"}, {"axolotl", "Axolotl"}};

constexpr const char *look = "properties", *own_record = "mob";  // what the creature remembers; old buckets have none

// What makes a creature look the way it does.
Value look_of(const Properties& p) {
  Value textures = Value::list({});
  for (const Text texture : p.textures) textures.add(texture.str());
  Value look =
      Value::table({{"textures", textures}, {"mesh", p.mesh.str()}, {"glow", p.glow}, {"nametag", p.nametag.str()}});
  if (p.visual_size) look.set("visual_size", *p.visual_size);
  return look;
}
// Entries that are missing or empty leave what the fresh creature has, so a partial record never
// strips it of its textures or mesh.
void wear_look(Properties& p, const Value& look) {
  std::vector<Text> textures;
  for (const auto& [number, texture] : look["textures"].entries()) textures.push_back(texture.text());
  if (!textures.empty()) p.textures = textures;
  if (!look["mesh"].text().empty()) p.mesh = look["mesh"].text();
  if (const auto size = look["visual_size"].pos()) p.visual_size = *size;
  p.glow = look["glow"].whole(p.glow);
  p.nametag = look["nametag"].text_or(p.nametag);
}

// False when no fish came out: then nothing else happens.
bool release(const ItemStack& bucket, Pos pos) {
  // Read before anything changes, because the choice of water further down depends on what was
  // here.
  const Name before = node_name(pos);
  Object fish =
      may_fill(pos)
          ? add_entity(pos, cat("mobs_yrm:", *bucket.def().fields[_kyr_buckets_fish]), bucket.meta().text(own_record))
          : Object();
  // Covers both a place that can't be filled and a creature that could not be added. No water has
  // been set yet, so the callers can leave the bucket as it is.
  if (!fish.find_pos()) return false;
  if (kyr_mobs::Mob* pet = kyr_mobs::mob_of(fish)) pet->persistent = true;
  // The look goes on after the creature exists and has its own record, so the saved look has the
  // last word.
  if (const std::string& saved = bucket.meta().text(look); !saved.empty())
    fish.change_properties([&](Properties& p) { wear_look(p, deserialize(saved)); });
  // In the nether the fish comes out without water. Elsewhere a river water source stays one,
  // flowing river water is left alone, and anything else becomes a plain water source.
  if (in_nether(pos)) hiss(pos);
  else if (before != "kyrx_core:river_water_flowing")
    set_node(pos, {before == "kyrx_core:river_water_source" ? before : Name("kyr_core:water_source")});
  return true;
}

Answer place_fish(ItemStack& stack, Object player, const Pointed& pointed) {
  if (const Answer clicked = kyr_util::call_on_rightclick(stack, player, pointed)) return clicked;
  if (pointed.kind != Pointed::node) return {};
  const Pos pos = def_at(pointed.under).buildable_to ? pointed.under : pointed.above;
  // The order matters: a protected place stops the release, and creative mode is asked about last,
  // so there the fish swims free and the bucket stays full.
  if (kyr_util::check_position_protection(pos, player) || !release(stack, pos) || is_creative(player.name()))
    return stack;
  return refilled(stack, bucket_empty);
}

// Where nothing came out the full bucket goes back unchanged, so the fish isn't lost.
Answer dispense_fish(ItemStack& stack, Pos, Pos front) {
  return release(stack, front) ? refilled(stack, bucket_empty) : stack;
}

}  // namespace

// Writes the two records that release reads: the look, and what the creature itself would save, if
// its definition has a way to do so. The second is handed to add_entity when it comes out again.
void keep_look(ItemStack& bucket, Object fish) {
  bucket.meta().set(look, serialize(look_of(fish.properties())));
  if (fish.def()->get_staticdata) bucket.meta().set(own_record, fish.def()->get_staticdata(fish));
}

// Only the creature's two keys are dropped, so a name given to the bucket lives on. A new key
// written by keep_look has to be removed here too, or it would stay on the empty bucket.
ItemStack refilled(const ItemStack& bucket, Name now) {
  ItemStack one = bucket.peek();
  if (one.has_meta())
    for (const char* key : {look, own_record}) one.meta().remove(key);
  kyr_enchanting::turn_into(one, now);
  return one;
}

void load_fish_buckets() {
  for (const Fish& fish : fishes) {
    const Name name = cat("kyr_buckets:bucket_", fish.id);
    const Text fish_name = S(fish.name);
    register_craftitem(name,
        ItemDef{
            .description = S("Bucket of @1", fish_name),
            .groups = {{"bucket", 1}, {"fish_bucket", 1}},
            .inventory_image = cat("kyr_buckets_", fish.id, "_bucket.png"),
            .stack_max = 1,
            .on_place = place_fish,
            .on_secondary_use = place_fish,
            .fields = {_kyr_buckets_fish(fish.id), _on_dispense(dispense_fish),
                _tt_help(S("Places a water source and a @1.", fish_name)),
                _doc_items_longdesc(S("This bucket is filled with water and @1.", fish_name)),
                _doc_items_usagehelp(S(
                    "Place it to empty the bucket and set the @1 free. Obtain by right clicking on the @2 "
                    "with a bucket of water.",
                    fish_name, fish_name))},
        });
    register_alias(cat("kyr_fishing:bucket_", fish.id), name);
  }
}

}  // namespace tarnwick::kyr_buckets
