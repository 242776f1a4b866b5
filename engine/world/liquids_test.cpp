/*
 * Plays rounds of flowing liquid in a small world and checks how it spreads, dries up, washes
 * nodes away and points downhill. Each test first makes a `SmallWorld` with `define`, which
 * registers the nodes, then draws a vertical slice from text and calls `run_liquids` a fixed
 * number of times. The outcome is read back as text in the same signs, or asked for directly.
 * Handlers of the plants report through the shared `state`, so that tests can compare the order in
 * which they ran.
 */
#include "engine/base/per_game.h"
#include "engine/testing/small_world.h"

namespace engine {
namespace {

struct State {
  std::string seen;
};
PerGame<State> state;

// Both forms of a liquid name the same pair, and `is_source` tells which of the two this one is.
// "a:web" names itself twice and has range 0, so it has no separate flowing form.
ItemDef liquid(Name source, Name flowing, bool is_source, int range, bool renewable) {
  return ItemDef{
      .light_passes = true,
      .walkable = false,
      .buildable_to = true,
      .liquid = is_source ? Liquid::source : Liquid::flowing,
      .liquid_source = source,
      .liquid_flowing = flowing,
      .liquid_range = range,
      .renewable = renewable,
  };
}

void define() {
  register_node("a:stone", ItemDef{});
  register_node("a:water", liquid("a:water", "a:flow", true, 8, true));
  register_node("a:flow", liquid("a:water", "a:flow", false, 8, true));
  register_node("a:lava", liquid("a:lava", "a:lava_flow", true, 3, false));
  register_node("a:lava_flow", liquid("a:lava", "a:lava_flow", false, 3, false));
  register_node("a:web", liquid("a:web", "a:web", true, 0, false));
  register_node("a:flower",
      ItemDef{
          .floodable = true,
          .on_destruct = [](Pos pos) { state->seen += meta(pos).text("key"); },
          .on_flood =
              [](Pos, const Node&, const Node& by) {
                // Returning false lets the flood go on, so the flower gives way; the cork returns
                // true and stays.
                state->seen += cat(by.name, " ");
                return false;
              },
      });
  register_node("a:reed",
      ItemDef{
          .floodable = true,
          .on_destruct =
              [](Pos pos) {
                // Each half removes the other, whose handler tries to remove this one in turn.
                // That ends because a destruct handler that is already running isn't started again
                // for the same node.
                state->seen += "- ";
                for (const Pos other : {pos.above(), pos.below()})
                  if (node_name(other) == "a:reed") remove_node(other);
              },
          .after_destruct = [] { state->seen += "gone "; },
      });
  register_node("a:cork", ItemDef{.floodable = true, .on_flood = [](Pos, const Node&, const Node&) { return true; }});
}

// A slice through the world, its top row first. # stone, . air, W water, L lava, X web, F flower, C cork; flowing water
// as its level, or v when it falls; flowing lava as a to h for its levels 0 to 7, or V.
constexpr int top = 12, left = 1;
// Read in both directions: `draw` looks for the sign, `drawn` for the name. Flowing liquids aren't
// listed, so they can be read back but not drawn.
constexpr struct {
  char drawn;
  Name name;
} signs[] = {{'#', "a:stone"}, {'.', "air"}, {'W', "a:water"}, {'L', "a:lava"}, {'X', "a:web"}, {'F', "a:flower"},
    {'C', "a:cork"}};
// Row 0 lies at y = 12 and column 0 at x = 1. All rows must be as long as the first. Air is set
// like any other node, so a second drawing clears what the first one left.
void draw(const std::vector<std::string>& rows) {
  for (int y = 0; y < static_cast<int>(rows.size()); ++y)
    for (int x = 0; x < static_cast<int>(rows[0].size()); ++x) {
      const Pos pos{left + x, top - y, 5};
      // Stone in front and behind keeps the liquid within the slice; its left and right ends stay
      // open unless the drawing closes them.
      for (int beside : {-1, 1}) set_node(pos + Pos{0, 0, beside}, {"a:stone"});
      for (const auto& [drawn, name] : signs)
        if (drawn == rows[static_cast<std::size_t>(y)][static_cast<std::size_t>(x)]) set_node(pos, {name});
    }
}
char drawn(const Node& node) {
  // Bit 8 marks falling liquid, and without it the byte is the level: 6 gives '6' for water and
  // 'g' for lava.
  if (node.name == "a:flow") return node.byte & 8 ? 'v' : static_cast<char>('0' + node.byte);
  if (node.name == "a:lava_flow") return node.byte & 8 ? 'V' : static_cast<char>('a' + node.byte);
  for (const auto& [drawn, name] : signs)
    if (name == node.name) return drawn;
  return '?';
}
std::string picture(int width, int height) {
  std::string text;
  for (int y = 0; y < height; ++y) {
    // Breaks stand only between rows, as in the expected text, which therefore has none at its
    // end.
    if (y) text += '\n';
    for (int x = 0; x < width; ++x) text += drawn(get_node({left + x, top - y, 5}));
  }
  return text;
}

// `after` needs the size of `before`, which decides how much of the world is read back.
struct Case {
  const char* what;
  std::vector<std::string> before;
  int rounds;
  std::vector<std::string> after;
};

const Test slices{
    "liquids flow as drawn", [] {
      // In the case of the stronger flow, the fifth cell could get water of level 4 or lava of
      // level 5 ('f'), so lava takes it; the cell before it has water of level 5.
      const Case table[] = {
          {"water spreads one node a round", {"W.......", "########"}, 2, {"W76.....", "########"}},
          {"and eight nodes in the end", {"W..........", "###########"}, 20, {"W76543210..", "###########"}},
          {"at an edge it only falls, and spreads again below", {"W.......", "##......", "##......", "########"}, 20,
              {"W76.....", "##v.....", "##v76543", "########"}},
          {"what falls into a lake becomes part of it", {"W.....", "##....", "##WWWW", "######"}, 9,
              {"W76...", "##v...", "##WWWW", "######"}},
          {"two sources renew the water between them, but not lava", {"W.W#L.L", "#######"}, 3, {"WWW#LhL", "#######"}},
          {"lava flows as far as its range", {"L.....", "######"}, 9, {"Lhgf..", "######"}},
          {"the stronger flow takes a cell", {"W......L", "########"}, 20, {"W765fghL", "########"}},
          {"a liquid without range stays where it is", {"X..", "###"}, 3, {"X..", "###"}},
          {"a flower is washed away, a cork isn't", {"W.F.C.", "######"}, 9, {"W765C.", "######"}},
      };
      for (const Case& c : table) {
        SmallWorld world(define);
        draw(c.before);
        for (int i = 0; i < c.rounds; ++i) run_liquids();
        std::string after;
        for (const std::string& row : c.after) after += (after.empty() ? "" : "\n") + row;
        if (const std::string is = picture(static_cast<int>(c.before[0].size()), static_cast<int>(c.before.size()));
            is != after)
          check_failed(__FILE__, __LINE__, cat(c.what, ":\n", is, "\nnot\n", after));
      }
    }};

const Test dries{
    "water dries up when nothing feeds it any more", [] {
      SmallWorld world(define);
      draw({"#W.....#", "########", "#......#", "########"});
      for (int i = 0; i < 9; ++i) run_liquids();
      // Drops the changes up to here, so that the next call returns only those that follow the
      // opening of the floor.
      take_liquid_changes();
      remove_node({left + 3, top - 1, 5});
      for (int i = 0; i < 9; ++i) run_liquids();
      // Water now falls at column 3, so the cells beyond it on top have dried, and below it starts
      // again at 7 to both sides.
      SAME(picture(8, 4), "#W76...#\n###v####\n#67v765#\n########");
      remove_node({left + 1, top, 5});
      for (int i = 0; i < 20; ++i) run_liquids();
      SAME(picture(8, 4), "#......#\n###.####\n#......#\n########");
      const auto [changed, old] = take_liquid_changes();
      CHECK(!changed.empty() && changed.size() == old.size());
      // One more round without any change shows that the liquid has come to rest, rather than
      // switching to and fro.
      run_liquids();
      CHECK(take_liquid_changes().first.empty());
    }};

const Test flooded{
    "a flooded node hears of it first, then goes with all that it kept", [] {
      SmallWorld world(define);
      draw({"W.F", "###"});
      const Pos flower{left + 2, top, 5};
      meta(flower).set("key", "petals");
      // The water arrives beside the flower in the first round and floods it in the second; the
      // third would show a handler that runs twice.
      for (int i = 0; i < 3; ++i) run_liquids();
      SAME(state->seen, "a:flow petals");
      CHECK(!has_meta(flower));
    }};

const Test reeds{
    "halves of a plant that remove each other are washed away once each", [] {
      SmallWorld world(define);
      draw({"...", "W..", "###"});
      // Both halves are written in one call. Water reaches only the lower one, so the upper one
      // goes through the handler of its partner.
      set_nodes({{left + 1, top, 5}, {left + 1, top - 1, 5}}, {"a:reed"});
      run_liquids();
      SAME(state->seen, "- - gone gone ");
      SAME(picture(3, 2), "...\nW7.");
    }};

const Test direction{
    "a flow points downhill and away from where it is higher", [] {
      SmallWorld world(define);
      draw({"W.....", "######"});
      // Four rounds give "W7654.", so the cells asked about are one amid the flow, its last one,
      // and the air behind that.
      for (int i = 0; i < 4; ++i) run_liquids();
      SAME(flow_direction({left + 2, top, 5}), Vec(1, 0, 0));
      SAME(flow_direction({left + 4, top, 5}), Vec(1, 0, 0));
      SAME(flow_direction({left + 5, top, 5}), Vec(0, 0, 0));
      draw({"WWW", "###"});
      SAME(flow_direction({left + 1, top, 5}), Vec(0, 0, 0));
    }};

}  // namespace
}  // namespace engine
