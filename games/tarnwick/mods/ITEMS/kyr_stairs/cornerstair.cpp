// cornerstair.cpp: a stair becomes a corner where one at a right angle stands before or behind it.
#include "doc/doc.h"
#include "kyr_stairs/parts.h"
#include "kyr_util/kyr_util.h"
#include "screwdriver/screwdriver.h"

namespace tarnwick::kyr_stairs::cornerstair {
namespace {

enum Form { straight, inner, outer };
struct Kind {
  Name stair;
  Form form;
};
struct State {
  std::unordered_map<Name, Kind> kinds;
};
PerGame<State> state;

constexpr Pos sides[] = {{0, 0, 1}, {1, 0, 0}, {0, 0, -1}, {-1, 0, 0}};

// Where the upper half is: towards `facing`, in corners also towards the next side clockwise.
struct Stair {
  Name name;
  Form form;
  bool hangs;  // upside down
  int facing;
  bool faces(int side) const { return side == facing || (form != straight && side == (facing + 1) % 4); }
};

std::optional<Stair> stair_at(Pos pos) {
  const Node node = get_node(pos);
  const auto kind = state->kinds.find(node.name);
  if (kind == state->kinds.end()) return {};
  const bool hangs = node.byte >= 20;
  int facing = hangs ? kyr_util::upside_down(node.byte) : node.byte % 4;
  if (hangs && kind->second.form != straight) facing = (facing + 3) % 4;  // turned over, a corner is its mirror image
  return Stair{kind->second.stair, kind->second.form, hangs, facing};
}

void write(Pos pos, const Stair& stair) {
  const char* const suffix[] = {"", "_inner", "_outer"};
  const int facing = stair.hangs && stair.form != straight ? (stair.facing + 1) % 4 : stair.facing;
  swap_node(pos, {cat(stair.name, suffix[stair.form]), stair.hangs ? kyr_util::upside_down(facing) : facing});
}

// The stair to that side when it stands the same way up.
std::optional<Stair> beside(Pos pos, int side, const Stair& stair) {
  const auto other = stair_at(pos + sides[side]);
  return other && other->hangs == stair.hangs ? other : std::nullopt;
}

// What a straight stair becomes among its neighbours. A row that goes on to the side stays straight.
Stair shaped(Pos pos, Stair stair) {
  const int back = stair.facing;
  for (const Form form : {outer, inner}) {
    const auto other = beside(pos, form == outer ? back : (back + 2) % 4, stair);
    for (const int turn : {1, 3}) {
      const int side = (back + turn) % 4;
      if (!other || !other->faces(side) || other->faces(back)) continue;
      const auto row = beside(pos, form == outer ? (side + 2) % 4 : side, stair);
      if (row && row->faces(back)) continue;
      return {stair.name, form, stair.hangs, turn == 1 ? back : side};
    }
  }
  return stair;
}

void update(Pos pos) {
  const auto stair = stair_at(pos);
  if (!stair) return;
  Stair best{stair->name, straight, stair->hangs, stair->facing};
  if (stair->form != straight) {
    // It may have been made of either side: that which makes it a corner still, else that of the row it stands in.
    const Stair other{stair->name, straight, stair->hangs, (stair->facing + 1) % 4};
    const auto in_row = [&](const Stair& s) {
      for (const int turn : {1, 3})
        if (const auto next = beside(pos, (s.facing + turn) % 4, s); next && next->faces(s.facing)) return true;
      return false;
    };
    if (shaped(pos, best).form == straight && (shaped(pos, other).form != straight || (in_row(other) && !in_row(best))))
      best = other;
  }
  const Stair now = shaped(pos, best);
  if (now.form != stair->form || now.facing != stair->facing) write(pos, now);
}

void update_around(Pos pos) {
  for (const Pos side : sides) update(pos + side);
}

}  // namespace

void load() {
  on_place.add([](Pos pos, const Node& placed) {
    if (!state->kinds.contains(placed.name)) return;
    update(pos);
    update_around(pos);
  });
  on_dig.add([](Pos pos, const Node& old) {
    if (state->kinds.contains(old.name)) update_around(pos);
  });
}

void add(Name stair, Text texture_override) {
  constexpr Box lower{-0.5, -0.5, -0.5, 0.5, 0, 0.5}, quarter{0, 0, 0, 0.5, 0.5, 0.5}, back{-0.5, 0, 0, 0.5, 0.5, 0.5},
      side{0, 0, -0.5, 0.5, 0.5, 0};
  state->kinds[stair] = {stair, straight};
  ItemDef def = item_def(stair);
  def.groups.set("not_in_creative_inventory", 1);
  def.groups.set("not_in_craft_guide", 1);
  def.drop = stair;
  def.on_place = {};
  def.fields.set(on_rotate(screwdriver::disallow));
  def.fields.remove("_doc_items_longdesc");
  def.fields.set(_doc_items_create_entry(false));
  if (texture_override == std::string_view("woodlike") && def.tiles.size() == 6) {  // both fronts look alike
    std::vector<Tile> tiles(def.tiles.begin(), def.tiles.end());
    tiles[3] = tiles[5];
    def.tiles = tiles;
  }
  def.node_box = {lower, quarter};
  register_node(cat(":", stair, "_outer"), def);
  def.node_box = {lower, back, side};
  register_node(cat(":", stair, "_inner"), def);
  for (const char* form : {"_inner", "_outer"}) doc::add_entry_alias("nodes", stair, "nodes", cat(stair, form));
  state->kinds[cat(stair, "_outer")] = {stair, outer};
  state->kinds[cat(stair, "_inner")] = {stair, inner};
}

}  // namespace tarnwick::kyr_stairs::cornerstair
