// furnace.cpp: a furnace cooks while its fire burns. One run of its timer covers all the time since the last one, from
// one event to the next: an item done, a fuel burnt out.
#include "default/parts.h"
#include "engine/server/wants.h"

namespace brenmoor::default_ {
namespace {

constexpr Name idle = "default:furnace", burning = "default:furnace_active";
constexpr Name lists[] = {"src", "fuel", "dst"};
constexpr std::size_t most_fire_sounds = 3;
constexpr double fire_sound_seconds = 11;

// What may still be heard of each fire, oldest first.
struct FurnaceFires {
  // An entry goes when its last sound is over or the fire goes out, so the map holds no empty
  // lists for long-cold furnaces.
  std::map<Pos, std::vector<SoundHandle>> furnace_fire_sounds;
};
PerGame<FurnaceFires> furnace_fires;

// For this and the next function, 0 seconds means that the stack can't be cooked or burnt. The
// code below relies on that for empty stacks too.
CraftResult cooks(const ItemStack& source) { return craft_result(Method::cooking, 1, {source}); }
CraftResult burns(const ItemStack& fuel) { return craft_result(Method::fuel, 1, {fuel}); }

void stop_fire_sounds(Pos pos) {
  // Takes the entry out as a whole, so the callbacks that play_fire left behind find nothing and
  // return.
  const auto sounds = furnace_fires->furnace_fire_sounds.extract(pos);
  if (!sounds) return;
  for (const SoundHandle sound : sounds.mapped()) fade_sound(sound, 1, 0);
}

void play_fire(Pos pos) {
  const SoundHandle sound = play_sound({"default_furnace_active", 0.25}, {.pos = pos, .distance = 16});
  std::vector<SoundHandle>& sounds = furnace_fires->furnace_fire_sounds[pos];
  sounds.push_back(sound);
  // Forgets the oldest handle without stopping its sound. With a run each second, sounds start at
  // runs 0, 4, 9 and 14, so three at most overlap within 11 seconds.
  if (sounds.size() > most_fire_sounds) sounds.erase(sounds.begin());
  // Looks the place up anew when the time is over, since the fire may have gone out meanwhile and
  // taken the entry with it.
  after(fire_sound_seconds, [pos, sound] {
    const auto found = furnace_fires->furnace_fire_sounds.find(pos);
    if (found == furnace_fires->furnace_fire_sounds.end()) return;
    std::erase(found->second, sound);
    if (found->second.empty()) furnace_fires->furnace_fire_sounds.erase(found);
  });
}

// The bucket that lava was in, and the like. What finds no room lies beside the furnace.
void keep_leftover(Pos pos, Inventory& own, const ItemStack& leftover) {
  // add returns what didn't fit. That goes into air near the node above, or into that node's place
  // if no air is found.
  const ItemStack rest = own.add("dst", leftover);
  if (!rest.empty()) add_item(find_node_near(pos.above(), 1, {"air"}).value_or(pos.above()), rest);
}

// In seconds.
struct Fire {
  // Seconds burnt out of the total of the present fuel, and seconds that the present item has
  // cooked. A total of 0 means no fire. Between two runs of the timer all three live in the
  // metadata.
  double burnt, total, cooked;
};

// Takes the next fuel. False: there is none, and the fire is out.
bool feed(Pos pos, Inventory& own, Fire& fire) {
  const CraftResult fuel = burns(own.at("fuel", 1));
  if (fuel.seconds == 0) return false;
  std::vector<ItemStack> leftovers = fuel.leftovers;
  ItemStack left = fuel.rest.at(0);
  // A rest that can't burn, such as an empty bucket, would block the fuel slot, so it joins the
  // leftovers. An empty rest takes this way too, hence the check for empty ones below.
  if (burns(left).seconds == 0) leftovers.push_back(std::exchange(left, {}));
  own.set("fuel", 1, left);
  for (const ItemStack& leftover : leftovers)
    if (!leftover.empty()) keep_leftover(pos, own, leftover);
  // Needs the old burnt time to carry over any difference, so cook sets burnt to 0 only
  // afterwards.
  fire.total = fuel.seconds + fire.total - fire.burnt;
  return true;
}

struct Result {
  CraftResult cooked{};
  bool had_source = false, output_full = false;
  int done = 0;
};

// Each pass goes to the next event. With 3 s for an item, 7 s for a fuel and 10 s elapsed from
// cold, the slices are 0 (fuel taken), 3, 3, 1, 0 (fuel taken), 2 and 1. Three items are done, the
// fourth has cooked for 1 s, and the second fuel has burnt for 3 of its 7 s.
Result cook(Pos pos, Inventory& own, Fire& fire, double elapsed) {
  Result result;
  for (bool again = true; elapsed > 0 && again;) {
    again = false;
    const ItemStack source = own.get("src", 1);
    result.had_source = !source.empty();
    result.cooked = cooks(source);
    const double needed = result.cooked.seconds;
    const bool cookable = needed != 0;
    // With the old fuel used up this is 0, so taking new fuel costs no time.
    double slice = std::min(elapsed, fire.total - fire.burnt);
    if (cookable) slice = std::min(slice, needed - fire.cooked);

    if (fire.burnt < fire.total) {
      fire.burnt += slice;
      if (cookable) {
        fire.cooked += slice;
        // An item that isn't finished asks for another pass, which takes new fuel if the old one
        // ran out. If the time is up instead, the loop ends anyway.
        again = fire.cooked < needed;
        if (!again) {
          ++result.done;
          // Room is checked before anything moves. Without it the item stays at its full time,
          // later slices are 0, and the fire stands still without burning fuel.
          again = own.has_room("dst", result.cooked.output);
          result.output_full = !again;
          if (again) {
            own.add("dst", result.cooked.output);
            own.set("src", 1, result.cooked.rest.at(0));
            fire.cooked -= needed;
          }
        }
      }
    } else {
      // Fuel is taken only for something that can be cooked. Otherwise the fire goes out, and the
      // progress of the item is lost with it.
      again = cookable && feed(pos, own, fire);
      if (!again) fire.total = fire.cooked = 0;
      fire.burnt = 0;
    }
    elapsed -= slice;
  }
  return result;
}

std::string item_state(const Result& result, int percent) {
  if (result.cooked.seconds != 0) return result.output_full ? S("100% (output full)").str() : S("@1%", percent);
  return (result.had_source ? S("Not cookable") : S("Empty")).str();
}

// Rounds down: 1 of 3 seconds gives 33. The whole must not be 0, which both callers check first.
int percent(double part, double whole) { return static_cast<int>(std::floor(part / whole * 100)); }

// Loads the state, lets cook use up the elapsed time, then writes state, form, text and node back.
// The result tells whether the timer goes on, which it does while the fire is lit. With 0 seconds
// nothing cooks, and only the display is set up.
bool furnace_node_timer(Pos pos, double elapsed) {
  Metadata& remembered = meta(pos);
  Inventory& own = inventory(pos);
  Fire fire{remembered.real("fuel_time"), remembered.real("fuel_totaltime"), remembered.real("src_time")};
  const long long runs = remembered.whole("timer_elapsed");
  remembered.set("timer_elapsed", runs + 1);

  const Result result = cook(pos, own, fire, elapsed);
  // One hiss for a run, however long it was: the gain is 0.14 for 2 done and stays at 0.49 from 7
  // on.
  if (result.done)
    play_sound({"default_cool_lava", 0.07 * std::min(result.done, 7)}, {.pos = pos, .distance = 16}, true);
  // Taking the source out loses its progress. With no time elapsed cook never looked at the slot,
  // so its answer doesn't count then.
  if (elapsed > 0 && !result.had_source) fire.cooked = 0;
  const int item = result.cooked.seconds == 0 ? 0 : percent(fire.cooked, result.cooked.seconds);

  const bool lit = fire.total != 0;
  std::string fuel_state = own.empty("fuel") ? S("Empty").str() : S("@1%", 0);
  if (lit) {
    const int left = 100 - percent(fire.burnt, fire.total);
    fuel_state = S("@1%", left);
    remembered.set("formspec", get_furnace_active_formspec(left, item));
    // runs starts at 0 again whenever the fire goes out, so a new fire is heard on its first run.
    if (runs == 0 || (runs + 1) % 5 == 0) play_fire(pos);
  } else {
    remembered.set("formspec", get_furnace_inactive_formspec());
    remembered.set("timer_elapsed", 0);
    stop_timer(pos);
    stop_fire_sounds(pos);
  }
  // swap_node keeps metadata and inventory, where setting the node would empty the furnace. It
  // doesn't run on_destruct either, so the sounds had to be stopped above.
  if (const Name node = lit ? burning : idle; node_name(pos) != node) swap_node(pos, {node});
  remembered.set("infotext",
      cat(lit ? S("Furnace active") : S("Furnace inactive"), "\n",
          S("(Item: @1; Fuel: @2)", item_state(result, item), fuel_state)));
  remembered.set("fuel_totaltime", fire.total);
  remembered.set("fuel_time", fire.burnt);
  remembered.set("src_time", fire.cooked);
  return lit;
}

// Returns how many may go in. The results can't be filled by hand, fuel must burn, and the source
// takes anything, even what will only show as not cookable.
int allow_put(Pos pos, Name list, int, const ItemStack& stack, Player player) {
  if (list == "dst" || is_protected(pos, player.name())) return 0;
  if (list != "fuel") return stack.count;
  if (burns(stack).seconds == 0) return 0;
  if (inventory(pos).empty("src")) meta(pos).set("infotext", S("Furnace is empty"));
  return stack.count;
}
// A click with shift lays coal into the fire, and ore where it is cooked.
bool has_use_for(Pos, Name list, const ItemStack& stack) {
  return (list == "fuel" && burns(stack).seconds > 0) || (list == "src" && cooks(stack).seconds > 0);
}
int allow_move(Pos pos, Name from, int from_slot, Name to, int to_slot, int count, Player player) {
  // allow_put answers for the whole stack in the old slot, so the count is cut to what is being
  // moved: 1 of 10 stays 1.
  return std::min(count, allow_put(pos, to, to_slot, inventory(pos).at(from, from_slot), player));
}
int allow_take(Pos pos, Name, int, const ItemStack& stack, Player player) {
  return is_protected(pos, player.name()) ? 0 : stack.count;
}

std::vector<ItemStack> blow_up(Pos pos) {
  std::vector<ItemStack> drops;
  // The stacks must be collected before remove_node, which takes the inventory away with the node.
  for (const Name list : lists) get_inventory_drops(pos, list, drops);
  drops.push_back(idle);
  remove_node(pos);
  return drops;
}

ItemDef furnace_def(const Tile& front) {
  const Tile side = "default_furnace_side.png";
  return {
      .description = S("Furnace"),
      .groups = {{"cracky", 2}},
      .sounds = node_sound_stone_defaults(),
      .tiles = {"default_furnace_top.png", "default_furnace_bottom.png", side, side, side, front},
      .byte_kind = ByteKind::facing,
      .ground_content = false,
      .can_dig =
          [](Pos pos) {
            return std::ranges::all_of(lists, [&own = inventory(pos)](Name list) { return own.empty(list); });
          },
      .on_timer = furnace_node_timer,
      .allow_move = allow_move,
      .allow_put = allow_put,
      .allow_take = allow_take,
      .fields = {wants(has_use_for), on_blast(blow_up)},
  };
}

// Both arguments are texture modifiers laid over the backgrounds, empty for a cold furnace. In the
// ring the player's list follows each furnace list, so a click with shift on a furnace slot leads
// to the player.
std::string form(const std::string& fire, const std::string& arrow) {
  return cat("size[8,8.5]list[context;src;2.75,0.5;1,1;]list[context;fuel;2.75,2.5;1,1;]"
             "image[2.75,1.5;1,1;default_furnace_fire_bg.png",
      fire,
      "]"
      "image[3.75,1.5;1,1;gui_furnace_arrow_bg.png",
      arrow,
      "^[transformR270]"
      "list[context;dst;4.75,0.96;2,2;]"
      "list[current_player;main;0,4.25;8,1;]list[current_player;main;0,5.5;8,3;8]"
      "listring[context;dst]listring[current_player;main]listring[context;src]listring[current_player;main]"
      "listring[context;fuel]listring[current_player;main]",
      get_hotbar_bg(0, 4.25));
}

}  // namespace

// lowpart shows the lower share of the bright image: 86 leaves the flames 86% high. The arrow is
// turned only after that, so it fills along its length.
std::string get_furnace_active_formspec(int fuel_percent, int item_percent) {
  return form(cat("^[lowpart:", fuel_percent, ":default_furnace_fire_fg.png"),
      cat("^[lowpart:", item_percent, ":gui_furnace_arrow_fg.png"));
}
std::string get_furnace_inactive_formspec() { return form("", ""); }

void load_furnace() {
  ItemDef def = furnace_def("default_furnace_front.png");
  // The lists get their sizes first; the run with 0 seconds then writes the first form and text.
  def.on_construct = [](Pos pos) {
    Inventory& own = inventory(pos);
    own.set_size("src", 1);
    own.set_size("fuel", 1);
    own.set_size("dst", 4);
    furnace_node_timer(pos, 0);
  };
  // A cold furnace has no timer, so these changes are what gets it going.
  const auto wake = [](Pos pos) { start_timer(pos, 1); };
  def.on_move = wake;
  def.on_put = wake;
  def.on_take = wake;
  // Comes after the handlers are set, because the loggers wrap around them.
  set_inventory_action_loggers(def, "furnace");
  register_node(idle, def);

  Tile fire("default_furnace_front_active.png", 16, 16, 1.5);
  fire.keep_back = true;
  // Comes about by swap_node with its lists and its timer in place, so it needs neither
  // on_construct nor wake.
  ItemDef active = furnace_def(fire);
  active.groups.set("not_in_creative_inventory", 1);
  active.light_source = 8;
  active.drop = idle;
  // Covers a burning furnace that is dug or blown up, where no further run of the timer could end
  // the sounds.
  active.on_destruct = stop_fire_sounds;
  set_inventory_action_loggers(active, "furnace");
  register_node(burning, active);

  constexpr Name s = "group:stone";
  register_shaped(idle, {{s, s, s}, {s, "", s}, {s, s, s}});
}

}  // namespace brenmoor::default_
