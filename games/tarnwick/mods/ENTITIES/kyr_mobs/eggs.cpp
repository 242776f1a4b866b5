// eggs.cpp: an egg for each kind of mob, which puts one into the world;
// and mobs of old names, which become those of today.
#include "kyr_mobs/parts.h"
#include "kyr_mobspawners/kyr_mobspawners.h"
#include "kyr_worlds/kyr_worlds.h"

namespace tarnwick::kyr_mobs {
namespace {

// The result is a texture expression: the egg and its overlay, each multiplied by its own colour,
// one laid over the other. With kyr_old_spawn_icons set, a mob's own icon takes its place, but
// only where the file exists: mobs_yrm:cow looks for mobs_yrm_spawn_icon_cow.png.
std::string egg_image(Name mob, std::string_view background, std::string_view overlay, bool egg_shape) {
  std::string image = cat("(spawn_egg.png^[multiply:", background, ")^(spawn_egg_overlay.png^[multiply:", overlay, ")");
  if (settings().flag("kyr_old_spawn_icons", false)) {
    const std::string own = cat("mobs_yrm_spawn_icon_", replace_all(mob.str(), "mobs_yrm:", ""), ".png");
    if (file_exists(cat(module_folder("mobs_yrm"), "/textures/", own))) image = own;
  }
  // The mask is applied to whichever image was chosen above, the tinted pair or the icon.
  return egg_shape ? cat("mobs_chicken_egg.png^(", image, "^[mask:mobs_chicken_egg_overlay.png)") : image;
}

void use_up(ItemStack& egg, Object placer) {
  if (!is_creative(placer.name())) egg.take();
}

// Both refusals return before use_up, so whoever may not change the spawner keeps the egg.
void change_spawner(ItemStack& egg, Object placer, Pos spawner) {
  if (kyr_util::check_position_protection(spawner, placer)) return;
  if (!has_privilege(placer.name(), "maphack"))
    return tell(placer.name(), S("You need the “maphack” privilege to change the mob spawner.").str());
  const LightRange light = mob_light_lvl(egg.name, kyr_worlds::pos_to_dimension(placer.pos()));
  // An egg may bear an old name. The entity registered for that holds its successor in
  // _convert_to, and the spawner gets this one: old:cow sets it to mobs_yrm:cow.
  const EntityDef* def = find_entity_def(egg.name);
  const Name* now = def ? def->fields[_convert_to] : nullptr;
  kyr_mobspawners::setup_spawner(
      spawner, {.mob = now ? *now : egg.name, .min_light = light.min, .max_light = light.max});
  use_up(egg, placer);
}

// The node that was clicked goes first: if it has an on_rightclick of its own, that gets the egg
// and nothing is spawned here. The egg is a reference to the stack, so what use_up takes is gone
// from it when this returns.
Answer place_egg(ItemStack& egg, Object placer, const Pointed& pointed) {
  if (pointed.kind != Pointed::node) return {};
  const Pos pos = pointed.above, under = pointed.under;
  if (const auto click = def_at(under).on_rightclick) return click(under, get_node(under), placer, egg, pointed);
  if (!within_limits(pos) || is_protected(pos, placer.name())) return {};
  if (node_name(under) == "kyr_mobspawners:spawner") {
    change_spawner(egg, placer, under);
    return Answer();
  }
  const MobDef* def = find_mob(egg.name);
  if (def && def->type == "monster" && settings().flag("only_peaceful_mobs", false)) {
    tell(placer.name(), S("Only peaceful mobs allowed!").str());
    return Answer();
  }
  Object object = spawn(pos.below(), egg.name);
  const Pos used = object ? pos.below() : pos;
  if (!object) object = spawn(pos, egg.name);
  Mob* mob = mob_of(object);
  // If neither place yielded a mob, it ends here, before the egg is used up.
  if (!mob) return {};
  log_action("Player ", placer.name(), " spawned ", egg.name, " at ", used);
  if (mob->type != "monster" && !Player(placer).holds(Key::sneak)) {
    mob->owner = placer.name();
    mob->tamed = true;
  }
  // The name is read before use_up, which may take the last egg of the stack.
  if (const std::string& name = std::as_const(egg).meta().text("name"); !name.empty()) give_name(*mob, name);
  use_up(egg, placer);
  return {};
}

}  // namespace

// The item is registered under the name of the mob itself. place_egg and change_spawner rely on
// this: they use egg.name as the name of what to spawn.
void register_egg(Name mob, Text text, const char* background, const char* overlay, bool egg_shape, bool hidden) {
  ItemDef def{
      .description = text,
      .groups = {{"spawn_egg", 1}},
      .inventory_image = Text(egg_image(mob, background, overlay, egg_shape)),
      .on_place = place_egg,
      .fields = {_doc_items_longdesc(S("This allows you to place a single mob.")),
          _doc_items_usagehelp(S(
              "Just place it where you want the mob to appear. Animals will spawn tamed, unless you hold down the "
              "sneak key while placing. If you place this on a mob spawner, you change the mob it spawns."))},
  };
  if (hidden) def.groups.set("not_in_creative_inventory", 1);
  register_craftitem(mob, def);
}

// An entity of an old name that couldn't become a new mob yet keeps what it is.
constexpr Field<std::string> old_data{"kyr_mobs:old_data"};

void register_conversion(Name old, Name now) {
  register_entity(old,
      EntityDef{
          .on_activate =
              [now](Object self, const std::string& data) {
                Value stored = deserialize(data);
                if (stored.is_table()) strip_staticdata(stored);
                const std::optional<Vec> pos = self.find_pos();
                if (!pos) return;
                // The new mob is made before the old one is removed, so a failure here loses
                // nothing.
                const Object mob = add_entity(*pos, now, serialize(stored));
                if (!mob) return self.set(old_data, data);  // it tries again when it next wakes
                self.remove();
                if (const auto* then = mob[_on_after_convert]) (*then)(mob);
              },
          .get_staticdata =
              [](Object self) {
                // This hands back the text exactly as on_activate got it, looks included, so the
                // next attempt starts from the same data.
                const std::string* data = self[old_data];
                return data ? *data : std::string();
              },
          .fields = {_convert_to(now)},
      });
}

// An empty Value clears a field, so the new mob gets looks of its own. What else was stored, such
// as health or tamed, stays.
void strip_staticdata(Value& data) {
  for (const char* field : {"mesh", "base_size", "textures", "base_mesh", "base_texture"}) data.set(field, Value());
}

}  // namespace tarnwick::kyr_mobs
