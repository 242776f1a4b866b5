// chests.cpp: a chest is one node while it is shut and another while somebody looks inside.
#include "default/chest.h"
#include "default/parts.h"

namespace brenmoor::default_ {
namespace {

constexpr int slots = 32;
constexpr double lid_seconds = 0.2;
constexpr const char* chest_form_name = "default:chest";

// Keyed by player, so each looks into one chest at most, while several players may share a chest.
// The lid may shut only when no entry has its position any more.
struct ChestViewers {
  std::map<std::string, chest::Look> looks;
};
PerGame<ChestViewers> chest_viewers;

bool is_looked_into(Pos pos) {
  return std::ranges::any_of(chest_viewers->looks, [&](const auto& look) { return look.second.pos == pos; });
}
void play_lid(Name sound, Pos pos) { play_sound({sound, 0.3}, {.pos = pos, .distance = 10}, true); }

struct Kind {
  Name closed, open, sound_open, sound_close;
};

// Who has died or left since the click looks into nothing any more.
void show_inside(const std::string& name, Pos pos) {
  // The position is compared because the player may have turned to another chest during the delay;
  // the form of the first one must not appear then.
  const auto look = chest_viewers->looks.find(name);
  if (look != chest_viewers->looks.end() && look->second.pos == pos)
    show_form(find_player(name), chest_form_name, chest::get_chest_formspec(pos), {.node = pos});
}

void open_chest(Pos pos, const Node& node, Player player, const Kind& kind) {
  if (!player) return;
  // Ends the look into a former chest. If it is the same chest that was clicked again, the delayed
  // closing finds the new entry made below and leaves the lid open.
  chest::chest_lid_close(player.name());
  play_lid(kind.sound_open, pos);
  // Swapping keeps the metadata and with it the contents, and the byte keeps the direction the
  // chest faces. Under an obstacle the node stays shut, but the form is shown all the same.
  if (!chest::chest_lid_obstructed(pos)) swap_node(pos, {kind.open, node.byte});
  after(lid_seconds, [pos, name = player.name()] { show_inside(name, pos); });
  chest_viewers->looks[player.name()] = {pos, kind.sound_close, kind.closed};
}

void fill_plain(ItemDef& def, const Kind& kind) {
  def.on_construct = [](Pos pos) {
    meta(pos).set("infotext", S("Chest"));
    inventory(pos).set_size("main", slots);
  };
  def.can_dig = [](Pos pos) { return inventory(pos).empty("main"); };
  def.on_rightclick = [kind](Pos pos, const Node& node, Object clicker) { open_chest(pos, node, clicker, kind); };
  // The contents are gathered before the node is removed, as they vanish with it. The chest itself
  // is added to the drops.
  def.fields.set(on_blast([closed = kind.closed](Pos pos) {
    std::vector<ItemStack> drops;
    get_inventory_drops(pos, "main", drops);
    drops.push_back(closed);
    remove_node(pos);
    return drops;
  }));
}

// The key opens the contents under another form name and enters no look, so the lid doesn't move.
void use_key(Pos pos, Object user) {
  const std::string secret = secret_of(user.wielded());
  // Without the test for an empty secret, an item that has none would match a chest that has none
  // either.
  if (!secret.empty() && secret == meta(pos).text("key_lock_secret"))
    show_form(user, "default:chest_locked", chest::get_chest_formspec(pos), {.node = pos, .in_hand = true});
}

std::optional<Lock> use_skeleton_key(Pos pos, Object user, const std::string& new_secret) {
  Metadata& remembered = meta(pos);
  const std::string owner = remembered.text("owner");
  if (owner != user.name()) {
    record_violation(pos, user.name());
    tell(user.name(), S("You do not own this chest.").str());
    return {};
  }
  // The new secret is taken only if the chest has none yet. Later keys get the stored one, so the
  // keys made earlier go on fitting.
  if (remembered.text("key_lock_secret").empty()) remembered.set("key_lock_secret", new_secret);
  return Lock{remembered.text("key_lock_secret"), S("a locked chest").str(), owner};
}

// A guest who lays the key into the chest couldn't get it out again.
bool locks_out(Pos pos, const ItemStack& stack, Player player) {
  const std::string& owner = meta(pos).text("owner");
  return !owner.empty() && owner != player.name() && !secret_of(stack).empty() && stack == player.wielded();
}

void fill_locked(ItemDef& def, const Kind& kind) {
  def.on_construct = [](Pos pos) {
    meta(pos).set("infotext", S("Locked Chest"));
    inventory(pos).set_size("main", slots);
  };
  // The owner is set here because on_construct gets the position alone and can't tell who places
  // the chest. A placer without a name leaves the plain infotext.
  def.after_place = [](Pos pos, Object placer) {
    meta(pos).set("owner", placer.name());
    if (!placer.name().empty()) meta(pos).set("infotext", S("Locked Chest (owned by @1)", placer.name()));
  };
  def.can_dig = [](Pos pos, Object digger) {
    return inventory(pos).empty("main") && can_interact_with_node(digger, pos);
  };
  // The three allow callbacks answer with the number of items that may pass, and 0 refuses. They
  // check access for each action, however the form was opened.
  def.allow_move = [](Pos pos, Name, int, Name, int, int count, Player player) {
    return can_interact_with_node(player, pos) ? count : 0;
  };
  def.allow_take = [](Pos pos, Name, int, const ItemStack& stack, Player player) {
    return can_interact_with_node(player, pos) ? stack.count : 0;
  };
  def.allow_put = [](Pos pos, Name, int, const ItemStack& stack, Player player) {
    return can_interact_with_node(player, pos) && !locks_out(pos, stack, player) ? stack.count : 0;
  };
  def.on_rightclick = [kind](Pos pos, const Node& node, Object clicker) {
    if (can_interact_with_node(clicker, pos)) open_chest(pos, node, clicker, kind);
  };
  // Unlike the plain chest, this one gets no handler that empties and removes it in a blast.
  def.fields.set(on_blast({}));
  def.fields.set(on_key_use(use_key));
  def.fields.set(on_skeleton_key_use(use_skeleton_key));
}

// Once chests kept their form in the node, and their items in a list of another name.
void upgrade(Pos pos) {
  constexpr Name old_list = "default:chest";
  meta(pos).remove("formspec");
  Inventory& inventory = engine::inventory(pos);
  if (!inventory.has_list(old_list)) return;
  // The new list needs its size before the items are copied, and the old one is dropped only after
  // that. With the old list gone, a second run stops at the check above.
  inventory.set_size("main", slots);
  inventory.set_list("main", inventory.list(old_list));
  inventory.set_size(old_list, 0);
}

// However the form ends: the player may close it, turn to another one or die.
void form_closed(Player player, const std::string& form) {
  if (form == chest_form_name) chest::chest_lid_close(player.name());
}

// Its own form is only reported as handled when it is quit; form_closed sees to the lid. Fields
// from another form mean that the player has turned away from the chest, so the look ends, and
// false leaves the fields to other handlers.
bool chest_submitted(Player player, const std::string& form, const FormFields& fields) {
  if (form == chest_form_name) return fields.quit();
  chest::chest_lid_close(player.name());
  return false;
}

}  // namespace

// Adds to what drops already holds and skips empty slots.
void get_inventory_drops(Pos pos, Name list, std::vector<ItemStack>& drops) {
  for (const ItemStack& stack : inventory(pos).list(list))
    if (!stack.empty()) drops.push_back(stack);
}

// Hands out the live map, so a caller's changes decide which lids stay open.
std::map<std::string, chest::Look>& chest::open_chests() { return chest_viewers->looks; }

std::string chest::get_chest_formspec(Pos pos) {
  const std::string place = cat("node:", pos.x, ",", pos.y, ",", pos.z);
  // The 8 by 4 field shows the 32 slots. The player's list is split: its first 8 places form the
  // upper row, and the other rows start at index 8. The listring lets a shift-click move items
  // between chest and player.
  return cat("size[8,9]list[", place,
      ";main;0,0.3;8,4;]"
      "list[current_player;main;0,4.85;8,1;]list[current_player;main;0,6.08;8,3;8]"
      "listring[",
      place, ";main]listring[current_player;main]", get_hotbar_bg(0, 4.85));
}

// An unknown node above counts as an obstacle. Node boxes block unless they are mounted on a wall;
// other kinds of drawing block unless the node is in the torch group.
bool chest::chest_lid_obstructed(Pos pos) {
  const ItemDef* above = find_item(node_name(pos.above()));
  if (!above) return true;
  switch (above->draw) {
    case Draw::airlike:
    case Draw::signlike:
    case Draw::torchlike: return false;
    case Draw::boxes: return above->byte_kind != ByteKind::wall_mounted;
    default: return !above->groups["torch"];
  }
}

void chest::chest_lid_close(const std::string& player) {
  // The entry is taken out before the others are asked, or the player would still count as a
  // viewer and the lid would never shut.
  const auto found = chest_viewers->looks.extract(player);
  if (!found) return;
  const Look look = found.mapped();
  if (is_looked_into(look.pos)) return;
  after(lid_seconds, [look, byte = get_node(look.pos).byte] {
    // Checked again because the node may have been replaced, or somebody may have looked in,
    // during the delay. A lid that was never raised fails the name test, so it makes no closing
    // sound.
    if (node_name(look.pos) != cat(look.swap, "_open") || is_looked_into(look.pos)) return;
    swap_node(look.pos, {look.swap, byte});
    play_lid(look.sound, look.pos);
  });
}

void chest::register_chest(Name name, const ChestDef& chest) {
  const char* foreign = name.starts_with(":") ? ":" : "";
  // A leading colon, which lets a mod register names of another one, is skipped by moving the
  // start one character on. ":mod:box" gives "mod:box" and "mod:box_open", and below the module
  // "mod" and own name "box". Registration itself uses the name with its colon.
  const Name closed_name = name.text() + name.starts_with(":"), open_name = cat(closed_name, "_open");
  const std::string text = closed_name.str(), module = text.substr(0, text.find(':')),
                    own = text.substr(module.size() + 1);
  const Kind kind{closed_name, open_name, chest.sound_open, chest.sound_close};

  ItemDef closed = chest.node;
  closed.byte_kind = ByteKind::facing;
  closed.light_passes = true;
  closed.ground_content = false;
  (chest.protected_ ? fill_locked : fill_plain)(closed, kind);
  set_inventory_action_loggers(closed, "chest");

  // Copied after the callbacks are filled in, so the open node serves the same inventory and
  // access rules; what must differ is replaced below.
  ItemDef open = closed;
  open.draw = Draw::mesh;
  open.mesh = "chest_open.obj";
  open.drop = closed_name;
  open.groups.set("not_in_creative_inventory", 1);
  open.selection_box = {{-0.5, -0.5, -0.5, 0.5, 3.0 / 16, 0.5}};
  // An open chest can't be dug, even when it is empty.
  open.can_dig = [](Pos) { return false; };
  open.fields.set(on_blast({}));

  const List<Tile> tiles = chest.node.tiles;
  const Tile side = tiles[2];
  Tile mirrored = side;
  mirrored.image = cat(side.image, "^[transformFX");
  // Set only after the open node was copied: the open mesh keeps the six tiles as the definition
  // orders them, while the closed cube needs top, bottom, the two sides, back and front. The front
  // is tiles[4]; the inside isn't needed here.
  closed.tiles = {tiles[0], tiles[1], mirrored, side, side, tiles[4]};

  register_node(name, closed);
  register_node(cat(name, "_open"), open);
  if (closed_name == "default:chest" || closed_name == "default:chest_locked")
    register_load_action({
        .name = cat("default:upgrade_", own, "_v2"),
        .label = cat("Chests of older worlds: ", own),
        .nodes = {closed_name},
        .action = upgrade,
    });
  // Runs at every load, not just once, since a world may stop with a lid open time and again. Only
  // the node is swapped, so contents and direction stay.
  register_load_action({
      .name = cat(foreign, module, ":close_", own, "_open"),
      .label = cat("Lids left open: ", own),
      .nodes = {open_name},
      .every_time = true,
      .action =
          [closed_name](Pos pos, const Node& node) {
            swap_node(pos, {closed_name, node.byte});
          },
  });
}

void load_chests() {
  const auto add = [](Name name, Text description, const Tile& front, bool protected_) {
    // The order of these tiles is what register_chest counts on: the front comes fifth and the
    // inside sixth.
    const Tile top = "default_chest_top.png", side = "default_chest_side.png", inside = "default_chest_inside.png";
    chest::register_chest(name,
        {
            .node =
                {
                    .description = description,
                    .groups = {{"choppy", 2}, {"oddly_breakable_by_hand", 2}},
                    .sounds = node_sound_wood_defaults(),
                    .tiles = {top, top, side, side, front, inside},
                },
            .sound_open = "default_chest_open",
            .sound_close = "default_chest_close",
            .protected_ = protected_,
        });
    register_fuel(name, 30);
  };
  add("default:chest", S("Chest"), "default_chest_front.png", false);
  add("default:chest_locked", S("Locked Chest"), "default_chest_lock.png", true);

  constexpr Name w = "group:wood", steel = "default:steel_ingot";
  register_shaped("default:chest", {{w, w, w}, {w, "", w}, {w, w, w}});
  register_shaped("default:chest_locked", {{w, w, w}, {w, steel, w}, {w, w, w}});
  register_shapeless("default:chest_locked", {"default:chest", steel});

  // Death and leaving must end the look as well, or the forgotten entry would hold the lid open
  // for good.
  const auto look_away = [](Player player) { chest::chest_lid_close(player.name()); };
  on_form_closed.add(form_closed);
  on_form.add(chest_submitted);
  on_die.add(look_away);
  on_leave.add(look_away);
}

}  // namespace brenmoor::default_
