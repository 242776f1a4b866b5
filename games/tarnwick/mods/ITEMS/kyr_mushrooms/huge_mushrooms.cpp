// huge_mushrooms.cpp: the blocks of huge mushrooms. Each side of a cap shows skin or pores: the six digits at the end
// of its name are 1 for skin on the top, the bottom, +x, -x, +z and -z.
#include "doc/doc.h"
#include "kyr_sounds/kyr_sounds.h"
#include "kyr_mushrooms/parts.h"

namespace tarnwick::kyr_mushrooms {
namespace {

// Six bits, one for each side, all set: 63 is 111111 in binary. A cap's sides fit in a number from
// 0 to 63, so a species has 64 caps.
constexpr int sides = 6, full_skin = 63;

// The color goes into node and texture names, so it must match both. The other strings are plain
// English that passes through S() at registration.
struct Species {
  const char *color, *cap, *stem, *full_stem, *longdesc_cap, *longdesc_stem, *longdesc_full_stem;
};
// The place in this table decides the species number, red 1 and brown 2, by which join_caps tells
// caps apart.
constexpr Species all_species[] = {
    {"red", "Huge Red Mushroom Block", "Huge Red Mushroom Stem", "Huge Red Mushroom All-Faces Stem",
        "Huge red mushroom blocks are the cap parts of huge red mushrooms: a red skin, which can have pores on each of "
        "its sides.",
        "The stem part of a huge red mushroom.",
        "An ornamental block like the stem of a huge red mushroom, with the stem texture on all sides."},
    {"brown", "Huge Brown Mushroom Block", "Huge Brown Mushroom Stem", "Huge Brown Mushroom All-Faces Stem",
        "Huge brown mushroom blocks are the cap parts of huge brown mushrooms: a brown skin, which can have pores on "
        "each of its sides.",
        "The stem part of a huge brown mushroom.",
        "An ornamental block like the stem of a huge brown mushroom, with the stem texture on all sides."},
};

// Writes the highest bit first, so that digit 0, the top, is bit 5. For example 47, which is 32 +
// 15, gives "101111": skin everywhere but on the bottom.
std::string digits_of(int faces) {
  std::string digits(sides, '0');
  for (int i = 0; i < sides; ++i)
    if (faces >> (sides - 1 - i) & 1) digits[i] = '1';
  return digits;
}
std::string block_name(const char* color, std::string_view kind) {
  return cat("kyr_mushrooms:", color, "_mushroom_block_", kind);
}
Name cap_name(const char* color, std::string_view digits) { return block_name(color, cat("cap_", digits)); }

// The same cap with pores on one side; nothing when they are there already.
std::optional<Name> with_pores(Name cap, int side) {
  // The digits are the last six characters of the name, so this works on cap names and on no
  // others. Side 1 of a name ending in 111111 is its fifth character from the end, and the result
  // ends in 101111.
  std::string name = cap.str();
  char& face = name[name.size() - sides + side];
  if (face != '1') return {};
  face = '0';
  return Name(name);
}

// Where two caps of one species touch, both turn to pores.
void join_caps(Pos pos) {
  // The order is that of the digits in the name, and opposite directions stand in pairs, 0 with 1,
  // 2 with 3 and 4 with 5. The side ^ 1 below relies on both.
  constexpr Pos ways[sides] = {{0, 1, 0}, {0, -1, 0}, {1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}};
  Name cap = node_name(pos);
  const int species = group(cap, "huge_mushroom");
  for (int side = 0; side < sides; ++side) {
    const Pos beside = pos + ways[side];
    const Name neighbour = node_name(beside);
    // Stems carry the huge_mushroom group too, so the cap group is asked for first; otherwise
    // with_pores would write into the name of a stem.
    if (!group(neighbour, "huge_mushroom_cap") || group(neighbour, "huge_mushroom") != species) continue;
    // The neighbour is touched on its opposite side: a cap above (side 0) loses the skin of its
    // bottom (side 1). The new name holds at least one 0, and the full cap alone has join_caps as
    // on_construct, so this does not set off another round.
    if (const auto joined = with_pores(neighbour, side ^ 1)) set_node(beside, {*joined});
    // The new name is kept in cap so that later sides build on it. With neighbours above and at
    // +x, 111111 becomes 011111 and then 010111; without the assignment the second change would
    // undo the first.
    if (const auto joined = with_pores(cap, side)) set_node(pos, {cap = *joined});
  }
}

// Holds what stems and caps share; the callers add description, tiles and their own groups. The
// species number lands in the huge_mushroom group, and the drop is the small mushroom of the same
// color.
ItemDef block_def(const char* color, int species, int compostability) {
  const Text mushroom = cat("kyr_mushrooms:mushroom_", color);
  return ItemDef{
      .groups = {{"handy", 1}, {"axey", 1}, {"building_block", 1}, {"material_wood", 1}, {"flammable", -1},
          {"compostability", compostability}, {"huge_mushroom", species}},
      .sounds = kyr_sounds::node_sound_wood_defaults(),
      .ground_content = false,
      .drop = {0, {{{mushroom}, 2}, {{mushroom}, 2}}},
      .fields = {_kyr_hardness(0.2), _kyr_blast_resistance(0.2), _kyr_silk_touch_drop(true)},
  };
}

// One definition serves both stems in turn, so whatever differs between them has to be set again
// before the second registration.
void register_stems(const Species& kind, int species, const Tile& pores) {
  const Tile skin = "kyr_mushrooms_mushroom_block_skin_stem.png";
  ItemDef def = block_def(kind.color, species, 65);
  def.description = S(kind.full_stem);
  def.tiles = {skin};
  def.groups.set("huge_mushroom_stem", 2);
  def.fields.set(_doc_items_longdesc(S(kind.longdesc_full_stem)));
  register_node(block_name(kind.color, "stem_full"), def);

  def.description = S(kind.stem);
  // Tiles go top, bottom, then the sides, and the last one given covers the rest: pores at both
  // ends and skin around.
  def.tiles = {pores, pores, skin};
  def.groups.set("huge_mushroom_stem", 1);
  def.fields.set(_doc_items_longdesc(S(kind.longdesc_stem)));
  register_node(block_name(kind.color, "stem"), def);
}

void register_caps(const Species& kind, int species, const Tile& pores) {
  const Tile skin = cat("kyr_mushrooms_mushroom_block_skin_", kind.color, ".png");
  const Name full = cap_name(kind.color, digits_of(full_skin));
  for (int faces = 0; faces <= full_skin; ++faces) {
    const std::string digits = digits_of(faces);
    const Name name = cap_name(kind.color, digits);
    ItemDef def = block_def(kind.color, species, 85);
    // Digits and tiles run through the sides in the same order, so the tiles can be added one by
    // one as the name is read.
    for (const char digit : digits) def.tiles.add(digit == '1' ? skin : pores);
    def.groups.add({"huge_mushroom_cap", faces});
    // The full cap alone is listed, documented and joins when it is set. A cap that has pores
    // already lacks join_caps and therefore keeps its pattern wherever it is put down.
    if (faces == full_skin) {
      def.description = S(kind.cap);
      def.on_construct = join_caps;
      def.fields.add(_doc_items_longdesc(S(kind.longdesc_cap)));
      def.fields.add(_doc_items_usagehelp(S(
          "Huge mushroom blocks of one species that are placed next to each other "
          "turn the sides where they touch into pores, for good.")));
    } else {
      def.short_description = S(kind.cap);
      def.groups.add({"not_in_creative_inventory", 1});
      def.groups.add({"not_in_craft_guide", 1});
      def.fields.add(_doc_items_create_entry(false));
      // Help for any partly pored cap leads to the entry of the full one, which is registered in
      // the last round of this loop.
      doc::add_entry_alias("nodes", full, "nodes", name);
    }
    register_node(name, def);
  }
}

// Older worlds had one cap for the corners and one for the sides, turned by the parameter byte.
struct OldCap {
  const char* kind;
  // Every pattern here has at least one 0, so a replaced cap does not run join_caps and leaves its
  // neighbours alone.
  const char* digits[5];  // by the byte; the last one for any other
};
constexpr OldCap old_caps[] = {
    {"cap_side", {"100001", "100100", "100010", "101000", "101111"}},
    {"cap_corner", {"101001", "100101", "100110", "101010", "101111"}},
};

void replace_old_cap(Pos pos, const Node& old) {
  for (const Species& kind : all_species)
    for (const OldCap& cap : old_caps)
      if (old.name == Name(block_name(kind.color, cap.kind))) {
        // A red cap_side with byte 2 becomes 100010, skin on the top and +z. Bytes above 4 are cut
        // to 4, which keeps the index inside the five patterns and gives 101111.
        set_node(pos, {cap_name(kind.color, cap.digits[std::min<int>(old.byte, 4)])});
        return;
      }
}

}  // namespace

void load_huge_mushrooms() {
  const Tile pores = "kyr_mushrooms_mushroom_block_inside.png";
  List<Name> old_names{};
  for (const Species& kind : all_species) {
    // The loop variable refers into the table, so the difference of addresses is its index.
    // Counting starts at 1 because a group value of 0 reads as not being in the group.
    const int species = static_cast<int>(&kind - all_species) + 1;
    register_stems(kind, species, pores);
    register_caps(kind, species, pores);
    register_alias(block_name(kind.color, "cap_full"), cap_name(kind.color, "111111"));
    register_alias(block_name(kind.color, "cap_top"), cap_name(kind.color, "100000"));
    register_alias(block_name(kind.color, "pores_full"), cap_name(kind.color, "000000"));
    // These two kinds cannot be aliases like the three above, since their new name also depends on
    // the parameter byte. They are collected for the load action, which sees the whole node.
    for (const OldCap& cap : old_caps) old_names.add(block_name(kind.color, cap.kind));
  }
  register_fuel("group:huge_mushroom", 15);
  register_load_action({
      .name = "kyr_mushrooms:replace_legacy_mushroom_caps",
      .label = "Replace legacy mushroom cap blocks",
      .nodes = old_names,
      .action = replace_old_cap,
  });
}

}  // namespace tarnwick::kyr_mushrooms
