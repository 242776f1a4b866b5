// furnishings.cpp: a bookshelf, signs, ladders, fences, glass and lamps.
#include "default/parts.h"

namespace brenmoor::default_ {
namespace {

// The shelf shows what is in it: an image lies in every empty slot, and the books are counted.
constexpr int shelf_slots = 16, slots_in_row = 8;

// The form is built anew from the inventory on every call, so nothing has to be kept in step with
// it. It runs once when the shelf is constructed and again after each move, put or take; a new way
// to change the "books" list must call it too, or the form and the count go stale.
void update_bookshelf(Pos pos) {
  std::string form = cat(
      "size[8,7;]list[context;books;0,0.3;8,2;]"
      "list[current_player;main;0,2.85;8,1;]list[current_player;main;0,4.08;8,3;8]"
      "listring[context;books]listring[current_player;main]",
      get_hotbar_bg(0, 2.85));
  int written = 0, empty = 0;
  for (int slot = 0; slot < shelf_slots; ++slot) {
    // Places in the inventory list count from 1, while slot counts from 0 because the position is
    // worked out from it.
    const ItemStack& book = inventory(pos).at("books", slot + 1);
    // The remainder gives the column and the whole-number division gives the row: slot 10 lies at
    // x = 2, y = 0.3 + 1 = 1.3. The 0.3 is the height of the "books" list in the form above, so
    // both must be changed together.
    const double x = slot % slots_in_row, y = 0.3 + slot / slots_in_row;
    // The conditional picks the counter itself, and the addition goes into it. It adds the size of
    // the stack, not 1, so a slot with three blank books adds 3 to empty.
    if (book.empty()) form += cat("image[", x, ",", y, ";1,1;default_bookshelf_slot.png]");
    else (book.meta().has("text") ? written : empty) += book.count;
  }
  meta(pos).set("formspec", form);
  // A sum of zero becomes false. With 2 written and 3 empty books the text reads "Bookshelf (2
  // written, 3 empty books)".
  const bool any = written + empty;
  meta(pos).set(
      "infotext", any ? S("Bookshelf (@1 written, @2 empty books)", written, empty) : S("Empty Bookshelf").str());
}

void load_bookshelf() {
  const Tile wood = "default_wood.png", books = "default_bookshelf.png";
  ItemDef shelf{
      .description = S("Bookshelf"),
      .groups = {{"choppy", 3}, {"oddly_breakable_by_hand", 2}, {"flammable", 3}},
      .sounds = node_sound_wood_defaults(),
      .tiles = {wood, wood, wood, wood, books, books},
      .byte_kind = ByteKind::facing,
      .ground_content = false,
      .on_construct =
          [](Pos pos) {
            // The list needs its 16 places before update_bookshelf walks through them.
            inventory(pos).set_size("books", shelf_slots);
            update_bookshelf(pos);
          },
      .can_dig = [](Pos pos) { return inventory(pos).empty("books"); },
      .allow_put = [](Pos, Name, int, const ItemStack& stack) { return group(stack.name, "book") ? stack.count : 0; },
      .on_move = [](Pos pos) { update_bookshelf(pos); },
      .on_put = [](Pos pos) { update_bookshelf(pos); },
      .on_take = [](Pos pos) { update_bookshelf(pos); },
      .fields = {on_blast([](Pos pos) {
        // Digging needs an empty shelf, but a blast takes a full one: the books are collected
        // first, while the node and its inventory still exist, and only then is the node removed.
        std::vector<ItemStack> drops;
        get_inventory_drops(pos, "books", drops);
        // The list from the inventory holds the contents alone, so the shelf itself is added by
        // hand.
        drops.push_back("default:bookshelf");
        remove_node(pos);
        return drops;
      })},
  };
  set_inventory_action_loggers(shelf, "bookshelf");
  register_node("default:bookshelf", shelf);
}

// Counted in bytes, as std::string does, so a letter that takes two bytes in UTF-8 counts twice. A
// text of 512 bytes still passes, one of 513 is refused.
constexpr std::size_t longest_sign_text = 512;

// Keeps a logged text on one line and its end recognizable: quotes and backslashes get a backslash
// in front, and a line break becomes the two characters \n. The text a"b is logged as "a\"b".
std::string in_quotes(const std::string& text) {
  std::string quoted = "\"";
  for (const char c : text) {
    if (c == '"' || c == '\\') quoted += '\\';
    quoted += c == '\n' ? "\\n" : std::string(1, c);
  }
  return quoted + '"';
}

// Each check returns before anything is written, so a refused text leaves the old one on the sign.
// Protection comes first, and a breach is recorded even when the form brought no text.
void write_on_sign(Pos pos, const FormFields& fields, Player writer) {
  if (is_protected(pos, writer.name())) return record_violation(pos, writer.name());
  const std::string* given = fields.find("text");
  if (!given) return;
  // The length is measured before the cleaning below, so control characters that would be dropped
  // still count.
  if (given->size() > longest_sign_text) return tell(writer.name(), S("Text too long").str());
  std::string text = *given;
  // Removes control characters except tab and line break. The parameter is unsigned because bytes
  // of 128 and more, which make up UTF-8 letters, could be negative as plain char and would then
  // be dropped as less than 32.
  std::erase_if(text, [](unsigned char c) { return (c < 32 && c != '\t' && c != '\n') || c == 127; });
  log_player_action(writer, "wrote", in_quotes(text), "to the sign at", pos);
  meta(pos).set("text", text);
  // An empty text clears the line shown for the sign; otherwise a bare pair of quotes would be
  // left there.
  meta(pos).set("infotext", text.empty() ? "" : S("\"@1\"", text));
}

// The material is part of the node's name and of both images: "steel" gives
// default:sign_wall_steel, default_sign_steel.png in the hand and default_sign_wall_steel.png on
// the wall. A new material needs both pictures under these names.
void register_sign(const char* material, const char* description, const Groups& groups, const Sounds& sounds) {
  const Text image = cat("default_sign_", material, ".png");
  ItemDef sign{
      .description = S(description),
      .groups = groups,
      .inventory_image = image,
      .wield_image = image,
      .sounds = sounds,
      .draw = Draw::boxes,
      .tiles = {Tile(cat("default_sign_wall_", material, ".png"))},
      .alpha = Alpha::opaque,
      .byte_kind = ByteKind::wall_mounted,
      .light_passes = true,
      .sunlight_passes = true,
      .walkable = false,
      .ground_content = false,
      .on_construct = [](Pos pos) { meta(pos).set("formspec", "field[text;;${text}]"); },
      .on_fields = write_on_sign,
  };
  // One box for each way to hang: ceiling, floor and wall. Each is a plate one sixteenth thick
  // against its surface, such as y from 7 to 8 for the top, and measures 14 by 10 sixteenths.
  sign.node_box.kind = Boxes::wall_mounted;
  sign.node_box.top = {sixteenths(-7, 7, -5, 7, 8, 5)};
  sign.node_box.bottom = {sixteenths(-7, -8, -5, 7, -7, 5)};
  sign.node_box.side = {sixteenths(-8, -5, -7, -7, 5, 7)};
  register_node(cat("default:sign_wall_", material), sign);
}

// Unlike a sign, a ladder uses one image for the item and the node. It has to be climbable and not
// walkable at once, so that a player can be inside the node while climbing.
void register_ladder(const char* material, const char* description, const Groups& groups, const Sounds& sounds) {
  const Text image = cat("default_ladder_", material, ".png");
  register_node(cat("default:ladder_", material),
      ItemDef{
          .description = S(description),
          .groups = groups,
          .inventory_image = image,
          .wield_image = image,
          .sounds = sounds,
          .draw = Draw::signlike,
          .tiles = {Tile(image)},
          .byte_kind = ByteKind::wall_mounted,
          .light_passes = true,
          .sunlight_passes = true,
          .walkable = false,
          .climbable = true,
          .ground_content = false,
          .selection_box = {Boxes::wall_mounted, {}},
      });
}

// One row supplies a fence, a rail and a lamp post, so a new wood needs just a row here and its
// images.
struct Wood {
  const char* id;
  Name planks;
  const char *fence, *rail, *post;
  // The ratings of fence and rail are kept apart because they can differ: aspen has 3 for the
  // fence and 2 for the rail.
  int choppy, fence_flammable, rail_flammable;
  // Written out in full because it does not follow from id: the post of the first wood has no
  // ending, while the others end in theirs.
  Name post_name;
};
constexpr Wood woods[] = {
    {"wood", "default:wood", "Apple Wood Fence", "Apple Wood Fence Rail", "Apple Wood Mese Post Light", 2, 2, 2,
        "default:mese_post_light"},
    {"acacia_wood", "default:acacia_wood", "Acacia Wood Fence", "Acacia Wood Fence Rail", "Acacia Wood Mese Post Light",
        2, 2, 2, "default:mese_post_light_acacia_wood"},
    {"junglewood", "default:junglewood", "Jungle Wood Fence", "Jungle Wood Fence Rail", "Jungle Wood Mese Post Light",
        2, 2, 2, "default:mese_post_light_junglewood"},
    {"pine_wood", "default:pine_wood", "Pine Wood Fence", "Pine Wood Fence Rail", "Pine Wood Mese Post Light", 3, 3, 3,
        "default:mese_post_light_pine_wood"},
    {"aspen_wood", "default:aspen_wood", "Aspen Wood Fence", "Aspen Wood Fence Rail", "Aspen Wood Mese Post Light", 3,
        3, 2, "default:mese_post_light_aspen_wood"},
};

// The fence's outline cut out of the planks.
FenceDef fence_of(const Wood& wood, const char* description, const char* kind, int flammable) {
  // The overlay lies below and above the planks, and makealpha then turns its colour 255,126,126
  // transparent, which leaves the planks only where the fence is. The kind chooses the overlay, so
  // "fence_rail" uses default_fence_rail_overlay.png.
  const Text image = cat(
      "default_", kind, "_overlay.png^default_", wood.id, ".png^default_", kind, "_overlay.png^[makealpha:255,126,126");
  return {cat("default_", kind, "_", wood.id, ".png"), wood.planks,
      {
          .description = S(description),
          .groups = {{"choppy", wood.choppy}, {"oddly_breakable_by_hand", 2}, {"flammable", flammable}},
          .inventory_image = image,
          .wield_image = image,
          .sounds = node_sound_wood_defaults(),
      }};
}

// Holds what the two glasses and the lamp share. Callers may still change the result before they
// register it, as the lamp does.
ItemDef glass(const char* description, const Groups& groups, List<Tile> tiles, Draw draw) {
  return {
      .description = S(description),
      .groups = groups,
      .sounds = node_sound_glass_defaults(),
      .draw = draw,
      .tiles = tiles,
      .alpha = Alpha::clip,
      .light_passes = true,
      .sunlight_passes = true,
      .ground_content = false,
  };
}

}  // namespace

void load_furnishings() {
  load_bookshelf();
  register_sign("wood", "Wooden Sign",
      {{"choppy", 2}, {"attached_node", 1}, {"flammable", 2}, {"oddly_breakable_by_hand", 3}},
      node_sound_wood_defaults());
  register_sign("steel", "Steel Sign", {{"cracky", 2}, {"attached_node", 1}}, node_sound_metal_defaults());
  register_ladder("wood", "Wooden Ladder", {{"choppy", 2}, {"oddly_breakable_by_hand", 3}, {"flammable", 2}},
      node_sound_wood_defaults());
  register_ladder("steel", "Steel Ladder", {{"cracky", 2}}, node_sound_metal_defaults());

  // Fences and rails go through the same table in two passes, so all the fences are registered
  // before the first rail.
  for (const Wood& wood : woods)
    register_fence(cat("default:fence_", wood.id), fence_of(wood, wood.fence, "fence", wood.fence_flammable));
  for (const Wood& wood : woods)
    register_fence_rail(
        cat("default:fence_rail_", wood.id), fence_of(wood, wood.rail, "fence_rail", wood.rail_flammable));

  register_node("default:glass",
      glass("Glass", {{"cracky", 3}, {"oddly_breakable_by_hand", 3}}, {"default_glass.png", "default_glass_detail.png"},
          Draw::framed_glass));
  register_node("default:obsidian_glass",
      glass("Obsidian Glass", {{"cracky", 3}}, {"default_obsidian_glass.png", "default_obsidian_glass_detail.png"},
          Draw::framed_glass));
  // The first tile is the brick image mirrored from left to right by transformFX; no second
  // picture is needed.
  register_node("default:brick",
      ItemDef{
          .description = S("Brick Block"),
          .groups = {{"cracky", 3}},
          .sounds = node_sound_stone_defaults(),
          .tiles = {"default_brick.png^[transformFX", "default_brick.png"},
          .byte_kind = ByteKind::facing,
          .place_byte = 0,
          .ground_content = false,
      });
  // The lamp starts as glass and then gets its own alpha and full light. Both changes have to come
  // before register_node.
  ItemDef lamp =
      glass("Mese Lamp", {{"cracky", 3}, {"oddly_breakable_by_hand", 3}}, {"default_meselamp.png"}, Draw::glasslike);
  lamp.alpha = Alpha::automatic;
  lamp.light_source = LIGHT_MAX;
  register_node("default:meselamp", lamp);
  // The post is drawn with the fence's image, such as default_fence_pine_wood.png, so it needs no
  // picture of its own.
  for (const Wood& wood : woods)
    register_mesepost(
        wood.post_name, {cat("default_fence_", wood.id, ".png"), wood.planks, {.description = S(wood.post)}});
  register_node("default:cloud",
      ItemDef{
          .description = S("Cloud"),
          .groups = {{"not_in_creative_inventory", 1}},
          .sounds = node_sound_defaults(),
          .tiles = {"default_cloud.png"},
          .ground_content = false,
      });
}

}  // namespace brenmoor::default_
