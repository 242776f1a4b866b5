/*
 * A node that stores one disc, while the music belongs to the player who put it in. A click either
 * throws out the disc inside or hands the held one to play_record, which starts a sound for that
 * player and shows its title. What a player hears is kept by player name, not by jukebox, so a
 * player has one track at a time. Discs enter a shared table through register_record, and playing
 * looks them up there by item name.
 */
#include "kyr_jukebox/kyr_jukebox.h"
#include "kyr_colors/kyr_colors.h"
#include "kyr_sounds/kyr_sounds.h"
#include "kyr_util/containers.h"

namespace tarnwick::kyr_jukebox {
namespace {

constexpr Name jukebox = "kyr_jukebox:jukebox";

// What a player hears, wherever the disc turns.
struct Listener {
  // Zero means that there is no sound, and likewise no text on the screen for hud.
  SoundHandle track = 0;
  // messages counts the titles shown, so that a late timer can tell whether a newer one has
  // replaced its own.
  int hud = 0, messages = 0;
};
struct State {
  // By the full item name, such as "kyr_jukebox:record_13".
  std::map<Name, Record> records{};
  std::map<std::string, Listener> listeners{};
};
PerGame<State> state;

void stop(Player player) {
  const auto found = state->listeners.find(player.name());
  if (found == state->listeners.end()) return;
  Listener& listener = found->second;
  // The handle is set to zero as it is taken, so stopping twice does nothing the second time.
  if (const SoundHandle track = std::exchange(listener.track, 0)) stop_sound(track);
  if (const int hud = std::exchange(listener.hud, 0)) remove_hud(player, hud);
}

void now_playing(Player player, const Record& record) {
  Listener& listener = state->listeners[player.name()];
  const std::string text = S("Now playing: @1—@2", record.author, record.title);
  // A title that is still on the screen is rewritten, so two never lie on top of each other.
  if (HudElement* shown = find_hud(player, listener.hud)) shown->content = text;
  else
    listener.hud = add_hud(player,
        {
            .kind = HudElement::text,
            .x = 0.5,
            .y = 0.8,
            .name = "Now playing",
            .content = text,
            .number = 0x55FFFF,
            .z_index = 100,
        });
  // With discs at 0 and 3 seconds, the first timer fires at 5, finds count 2 instead of 1 and
  // leaves the text. The second removes it at 8.
  const int message = ++listener.messages;
  // Holds the name, not the player, who may have left within the five seconds.
  after(5, [name = player.name(), message] {
    const Player player = find_player(name);
    const auto found = state->listeners.find(name);
    if (!player || found == state->listeners.end() || found->second.messages != message || !found->second.hud) return;
    remove_hud(player, std::exchange(found->second.hud, 0));
  });
}

bool play_record(const ItemStack& stack, Player player) {
  // Resolving the name first lets numbered aliases play too: record_1 leads to record_13.
  const auto found = state->records.find(resolve(stack.name));
  if (stack.empty() || found == state->records.end()) return false;
  Listener& listener = state->listeners[player.name()];
  // Stops the player's earlier track even if it came from another jukebox.
  if (listener.track) stop_sound(listener.track);
  listener.track = play_sound({found->second.sound}, {.to = player.name(), .gain = 1});
  now_playing(player, found->second);
  return true;
}

void throw_out(Vec pos, const ItemStack& disc) {
  if (Object thrown = add_item(pos, disc)) thrown.set_yaw(M_PI / 2);
}

Answer use(Pos pos, const Node&, Object clicker, ItemStack& stack) {
  const Player player(clicker);
  if (!player || kyr_util::check_position_protection(pos, player)) return stack;
  // Written with its namespace because the variable of the same name hides the function.
  Inventory& inventory = engine::inventory(pos);
  // A filled jukebox just gives its disc back; a held disc goes in with the next click. The list
  // is emptied before the disc is thrown, so it can't be there twice.
  if (const ItemStack disc = inventory.get("main", 1); !disc.empty()) {
    inventory.set("main", 1, {});
    throw_out(Vec(pos.above()), disc);
    stop(player);
  } else if (play_record(stack, player)) {
    // Reached just if the held item is a record and has begun to play, so other items stay in the
    // hand.
    inventory.set("main", 1, stack.take());
  }
  return stack;
}

void register_jukebox() {
  ItemDef def{
      .description = S("Jukebox"),
      .groups = {{"handy", 1}, {"axey", 1}, {"container", 1}, {"deco_block", 1}, {"material_wood", 1},
          {"flammable", -1}},
      .sounds = kyr_sounds::node_sound_wood_defaults(),
      .tiles = {"kyr_jukebox_top.png", "kyr_jukebox_side.png", "kyr_jukebox_side.png"},
      .ground_content = false,
      .on_construct = [](Pos pos) { inventory(pos).set_size("main", 1); },
      .on_rightclick = use,
      .fields = {_kyr_hardness(2), _kyr_blast_resistance(6), _tt_help(S("Uses music discs to play music")),
          _doc_items_longdesc(S("Jukeboxes play music when they're supplied with a music disc.")),
          _doc_items_usagehelp(S(
              "Place a music disc into an empty jukebox to insert the music disc and play music. If "
              "the jukebox already has a music disc, you will retrieve this music disc first. The "
              "music can only be heard by you, not by other players."))},
  };
  // True for a record in the hand or a filled jukebox, the two cases in which use() has something
  // to do.
  def.fields.add(clicked_with([](const ItemStack& held, Pos pos) {
    return state->records.contains(resolve(held.name)) || !inventory(pos).at("main", 1).empty();
  }));
  kyr_util::guard_container(def, "jukebox");
  def.fields.add(on_blast([](Pos pos, double, bool drops) { kyr_util::blow_up(pos, drops, {"main"}); }));
  // The node is already gone here, so the disc comes from the metadata saved before digging.
  def.after_dig = [](Pos pos, const Node&, const OldMeta& old, Object digger) {
    const std::vector<ItemStack>& disc = old.list("main");
    if (disc.empty() || disc[0].empty()) return;
    // Each offset lies between -0.5 and 0.5 in steps of 0.1, so the disc stays over the node's own
    // square.
    throw_out(Vec(pos) + Vec{random_int(0, 10) / 10.0 - 0.5, 0, random_int(0, 10) / 10.0 - 0.5}, disc[0]);
    if (const Player player(digger); player) stop(player);
  };
  register_node(jukebox, def);
}

void load() {
  // Sound and screen handles mean nothing once the player has left, and timers still waiting find
  // no entry and stop.
  on_leave.add([](Player player) { state->listeners.erase(player.name()); });
  constexpr Name w = "group:wood";
  register_shaped(jukebox, {{w, w, w}, {w, "kyr_core:diamond", w}, {w, w, w}});
  register_jukebox();
  register_fuel(jukebox, 15);
  struct Row {
    Text title, author;
    const char* identifier;
  };
  // The place in the table names the sound file and the alias: the third row plays
  // kyr_jukebox_track_3, and record_3 stands for record_blocks. Moving a row would change both.
  int number = 0;
  for (const Row& row : {Row{"The Well at Night", "Ada Fenwick", "13"}, {"Slow Lantern", "Ada Fenwick", "wait"},
           {"Two Hills (Miller's remix)", "Joren Miller", "blocks"}, {"Beyond the Reeds", "Ada Fenwick", "far"},
           {"Wren on the Wire (evening remix)", "Tilda Rook", "chirp"}, {"Old Cobbles", "Joren Miller", "strad"},
           {"Honeywater (river remix)", "Tilda Rook", "mellohi"},
           {"The Long Arcade (dance remix)", "Joren Miller", "mall"}}) {
    ++number;
    register_record(row.title, row.author, row.identifier, cat("kyr_jukebox_record_", row.identifier, ".png"),
        cat("kyr_jukebox_track_", number));
    register_alias(cat("kyr_jukebox:record_", number), cat("kyr_jukebox:record_", row.identifier));
  }
}

const Module module{"kyr_jukebox", {.needs = {"kyr_sounds", "kyr_util"}}, load};

}  // namespace

const std::map<Name, Record>& registered_records() { return state->records; }

void register_record(Text title, Text author, Name identifier, Text image, Name sound) {
  const Name item = cat("kyr_jukebox:record_", identifier);
  // Registering an identifier again replaces the earlier record.
  state->records[item] = {title, author, identifier, image, sound};
  register_craftitem(cat(":", item),
      {
          .description = cat(colored(kyr_colors::AQUA, S("Music Disc").str()), "\n",
              colored(kyr_colors::GRAY, S("@1—@2", author, title))),
          .groups = {{"music_record", 1}},
          .inventory_image = image,
          .stack_max = 1,
          .fields = {_doc_items_create_entry(true), _doc_items_entry_name(S("Music Disc")),
              _doc_items_longdesc(
                  S("A music disc holds a single music track which can be used in a jukebox to play music.")),
              _doc_items_usagehelp(S(
                  "Place a music disc into an empty jukebox to play the music. Use the jukebox again to retrieve the "
                  "music disc. The music can only be heard by you, not by other players."))},
      });
}

}  // namespace tarnwick::kyr_jukebox
