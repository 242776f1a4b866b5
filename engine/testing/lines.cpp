// What is typed in the terminal: one table of lines, each with what it answers.
#include <algorithm>
#include <stdexcept>
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/client/hud.h"
#include "engine/client/records.h"
#include "engine/mapgen/mapgen.h"
#include "engine/server/commands.h"
#include "engine/server/steps.h"
#include "engine/testing/hand.h"
#include "engine/testing/picture.h"
#include "engine/testing/words.h"

namespace engine {
namespace {

// The order must be that of the enum Key, because keys() casts the index found here to a Key.
constexpr const char* key_names[] = {"up", "down", "left", "right", "jump", "sneak", "aux1", "dig", "place", "zoom"};
struct Face { const char* name; Pos side; };
// The side is the step from a node to its neighbour before that face. aim() looks it up by name,
// aimed() finds the name by the step.
constexpr Face faces[] = {{"+x", {1, 0, 0}}, {"-x", {-1, 0, 0}}, {"+y", {0, 1, 0}}, {"-y", {0, -1, 0}}, {"+z", {0, 0, 1}}, {"-z", {0, 0, -1}}};

std::string lines_of(const std::vector<std::string>& lines, const char* none) { return lines.empty() ? none : join(lines, "\n"); }

// The node is forced into being first, so the answer never describes a place that isn't loaded
// yet. Where there is no light value the line says 0, the same as for darkness.
std::string node_line(Pos pos) {
  const Node node = force_node(pos);
  return cat("node ", pos, " ", quoted(node.name.str()), " light ", light_at(pos).value_or(0), " byte ", int(node.byte));
}
std::string stack_text(const ItemStack& stack) { return stack.empty() ? "nothing" : stack.to_text(); }
// A player is told by name, anything else by its id, which is the number that "aim object ID"
// takes. The item is added only for objects that carry an item string.
std::string object_line(Object object) {
  std::string line = cat(object.is_player() ? cat("player ", object.name()) : cat("object ", object.id(), " ", object.entity_name()), " at ", object.pos(), " health ", object.health());
  if (const std::string* item = object[item_entity::itemstring]) line += cat(" item ", *item);
  return line;
}

// Does something and tells what became of the hand, of the node aimed at and the one before it, and of the open form.
template <class F> std::string changes(Hand& hand, F act) {
  // A snapshot in the words of the answers, so that comparing two strings is enough to find a
  // change. The two node lines stay empty unless a node is aimed at.
  struct Seen {
    std::string held, under, above, form;
    explicit Seen(Hand& hand, const Pointed& what) : held(stack_text(hand.player().wielded())), form(hand.form_name()) {
      if (what.kind == Pointed::node) under = node_line(what.under), above = node_line(what.above);
    }
  };
  // Taken once, before the act, and used for both snapshots. After a node is placed the hand may
  // point at the new node, and a second look would compare different places.
  const Pointed what = hand.target();
  const Seen before(hand, what);
  act();
  const Seen after(hand, what);
  // Only what differs is told, and as it is now. Placing one of five stones gives the line of the
  // node that was air before, and "hand ground:stone 4".
  std::vector<std::string> lines;
  if (after.under != before.under) lines.push_back(after.under);
  if (after.above != before.above) lines.push_back(after.above);
  if (after.held != before.held) lines.push_back(cat("hand ", after.held));
  if (after.form != before.form) lines.push_back(cat("form ", quoted(after.form)));
  return lines_of(lines, "nothing changes");
}

std::string aimed(Hand& hand) {
  const Pointed what = hand.target();
  if (what.kind == Pointed::object) return cat("aims at ", object_line(what.target()));
  if (what.kind == Pointed::nothing) return "aims at nothing";
  // The face is the difference of the two positions: (0,9,0) before (0,8,0) gives (0,1,0), which
  // is +y.
  const Face* face = std::find_if(std::begin(faces), std::end(faces), [&](const Face& f) { return f.side == what.above - what.under; });
  return cat("aims at ", what.under, " ", face->name, " ", node_name(what.under));
}

// The answer comes from what the hand points at afterwards, not from the words typed.
std::string aim(Hand& hand, Words& words) {
  // A position takes three words, so exactly two can only mean "object ID".
  if (words.left() == 2) {
    if (words.word("object") != "object") refuse("aim at X Y Z or at object ID");
    const int id = words.whole("ID");
    const Object object(static_cast<std::uint64_t>(id));
    if (!object) refuse(cat("there is no object ", id));
    hand.aim(object);
    return aimed(hand);
  }
  const Pos pos = words.pos();
  // Zero on all axes means that no face was asked for.
  Pos side{0, 0, 0};
  if (words.left()) {
    const std::string name = words.word("the face");
    const Face* face = std::find_if(std::begin(faces), std::end(faces), [&](const Face& f) { return f.name == name; });
    if (face == std::end(faces)) refuse(cat("a face is one of +x -x +y -y +z -z, not \"", name, "\""));
    side = face->side;
  }
  // The node has to be there before the hand can be aimed at it.
  force_node(pos);
  hand.aim(pos, side);
  return aimed(hand);
}

// Each line starts from empty controls, so it replaces the keys held before, and "keys" alone lets
// go of all. The hand is changed only after every word is known, so a misspelt key leaves the old
// ones held.
std::string keys(Hand& hand, Words& words) {
  Controls controls;
  std::string names;
  while (words.left()) {
    const std::string name = words.word("KEY");
    const auto key = std::find_if(std::begin(key_names), std::end(key_names), [&](const char* known) { return known == name; });
    if (key == std::end(key_names)) refuse(cat("there is no key \"", name, "\": up down left right jump sneak aux1 dig place zoom"));
    controls.set(static_cast<Key>(key - std::begin(key_names)));
    names += " " + name;
  }
  hand.keys(controls);
  return cat("keys", names.empty() ? " none" : names);
}

// Empty slots are left out, but the numbers still count them from 1, as "move" expects: a stack in
// the third slot is "main 3" even when the first two are empty. A list without stacks tells its
// size instead.
std::string stacks(Hand& hand, Words& words) {
  const std::string list = words.left() ? words.word("LIST") : "main";
  const std::vector<ItemStack> all = hand.stacks(list);
  std::vector<std::string> lines;
  for (std::size_t i = 0; i < all.size(); ++i) if (!all[i].empty()) lines.push_back(cat(list, " ", i + 1, " ", all[i].to_text()));
  return lines_of(lines, cat(list, " empty, ", all.size(), " slots").c_str());
}

// The number of words picks the way. LIST SLOT alone leaves the target to the hand, like a click
// with shift; with a second LIST SLOT the stack goes there, and a missing COUNT is passed on as 0.
std::string move(Hand& hand, Words& words) {
  const std::string from = words.word("LIST");
  const int from_slot = words.whole("SLOT");
  if (!words.left()) return cat("moved ", hand.move(from, from_slot));
  const std::string to = words.word("LIST");
  const int to_slot = words.whole("SLOT"), count = words.left() ? words.whole("COUNT") : 0;
  return cat("moved ", hand.move(from, from_slot, to, to_slot, count));
}

std::string dig(Hand& hand, Words& words) {
  const bool now = words.left();
  if (now && words.word("now") != "now") refuse("write dig or dig now");
  const Pointed what = hand.target();
  // Name and age are read before the act, since digging removes the node and lets the world's time
  // run on. The difference of the two ages is the time the dig took.
  const Name name = node_name(what.under);
  const double before = exact_world_age();
  if (!(now ? hand.dig_now() : hand.dig())) refuse(cat(name, " at ", what.under, " can't be dug"));
  return cat("dug ", what.under, " ", name, " in ", exact_world_age() - before, " s");
}

// Words are taken in pairs, and only the last field may lack its value: "press name Ann ok"
// submits name as Ann and ok as empty text. A button before other fields therefore needs "" as its
// value. The answer names the form that is open afterwards.
std::string press(Hand& hand, Words& words) {
  std::vector<std::pair<std::string, std::string>> fields;
  while (words.left()) {
    const std::string field = words.word("FIELD");
    fields.emplace_back(field, words.left() ? words.word("VALUE") : "");
  }
  if (fields.empty()) refuse("FIELD is missing");
  hand.press(fields);
  return cat("form ", quoted(hand.form_name()));
}

std::string remembered(Words& words) {
  const Pos pos = words.pos();
  force_node(pos);
  std::vector<std::string> lines;
  // Fields and lists are read only where the node has metadata. The timer is asked for apart from
  // them, so a node with nothing but a timer still gets its line.
  if (has_meta(pos)) {
    for (const auto& [key, text] : meta(pos).fields()) lines.push_back(cat("meta ", pos, " ", quoted(key), " ", quoted(text)));
    const Inventory& inventory = engine::inventory(pos);
    for (const Name list : inventory.lists()) {
      // The list is written as node:X,Y,Z:LIST, which can be copied into "stacks" or "move" as it
      // stands.
      lines.push_back(cat("list node:", pos.x, ",", pos.y, ",", pos.z, ":", list, " ", inventory.size(list), " slots"));
      for (int slot = 1; slot <= inventory.size(list); ++slot)
        if (const ItemStack& stack = inventory.at(list, slot); !stack.empty()) lines.push_back(cat("stack ", list, " ", slot, " ", stack.to_text()));
    }
  }
  if (const auto timer = timer_at(pos)) lines.push_back(cat("timer ", timer->elapsed, " of ", timer->timeout, " s"));
  return lines_of(lines, cat("meta ", pos, " none").c_str());
}

std::string count(Words& words) {
  const Pos a = words.pos(), b = words.pos();
  const Name name(words.word("NAME"));
  const Pos low = low_corner(a, b), high = high_corner(a, b);
  // Both corners belong to the area, hence the 1 added on each axis: 0 to 9 is ten nodes. Since
  // 1.0 is a double, the product can't overflow an int before it is compared.
  if ((high.x - low.x + 1.0) * (high.y - low.y + 1.0) * (high.z - low.z + 1.0) > 1e8) refuse("that area is too large");
  // Touches one node in each block of 16, so that all are there before the count. The loops run up
  // to 16 beyond the far corner and are held back to it by min: from 10 to 35 they visit 10, 26
  // and 35. Stopping at 35 would leave out the block that begins at 32.
  for (int x = low.x; x < high.x + 16; x += 16)
    for (int y = low.y; y < high.y + 16; y += 16)
      for (int z = low.z; z < high.z + 16; z += 16) force_node({std::min(x, high.x), std::min(y, high.y), std::min(z, high.z)});
  return cat("count ", count_nodes(a, b, {name}));
}

std::string set(Words& words) {
  const Pos pos = words.pos();
  const Name name(words.word("NAME"));
  const ItemDef* def = find_item(name);
  // Tools and craft items have definitions too, so the kind is checked as well as the name.
  if (!def || def->kind != ItemKind::node) refuse(cat("there is no node \"", name, "\""));
  Byte byte{};
  if (words.left()) {
    const int given = words.whole("BYTE");
    if (given < 0 || given > 255) refuse("BYTE must be 0 to 255");
    byte = given;
  }
  force_node(pos);
  // The place is read again for the answer, so it shows what stands there once the node has been
  // set, not merely what was asked.
  if (!set_node(pos, {name, byte})) refuse(cat(pos, " lies outside the world"));
  return node_line(pos);
}

std::string objects(Hand& hand, Words& words) {
  const double radius = words.left() ? words.number("RADIUS") : 16;
  std::vector<std::string> lines;
  for (const Object object : objects_near(hand.player().pos(), radius)) lines.push_back(object_line(object));
  return lines_of(lines, "no objects");
}

// Indexed by the kind of the element, so the order must be that of the enum in HudElement.
constexpr const char* hud_kinds[] = {"image", "text", "statbar", "waypoint", "inventory", "compass", "minimap"};
std::string hud(Hand& hand) {
  std::vector<std::string> lines;
  for (const auto& [id, e] : hud_of(hand.player())) {
    std::string line = cat("hud ", id, " ", hud_kinds[e.kind], " ", quoted(e.content), " number ", e.number, " at ", e.x, ",", e.y);
    if (e.kind == HudElement::waypoint) line += cat(" world ", e.world_pos);
    if (!e.name.empty()) line += cat(" name ", quoted(e.name));
    lines.push_back(line);
  }
  return lines_of(lines, "no hud");
}

std::string log(Words& words) {
  const std::string wanted = words.left() ? words.word("LEVEL") : "";
  std::vector<std::string> lines;
  bool known = wanted.empty();
  // Goes through the levels from 0 to verbose, so verbose has to stay the last of them. An empty
  // word stands for all levels and counts as known from the start.
  for (int level = 0; level <= static_cast<int>(Level::verbose); ++level) known |= level_name(static_cast<Level>(level)) == wanted;
  if (!known) refuse("LEVEL is one of error warning action info verbose");
  for (const LogLine& line : log_lines())
    if (wanted.empty() || level_name(line.level) == wanted) lines.push_back(cat(level_name(line.level), ": ", line.text));
  // The whole log is emptied, not just the level shown: after "log error" the warnings that were
  // waiting are gone too. A misspelt level is refused before this point and loses nothing.
  clear_log();
  return lines_of(lines, "no log lines");
}

// One row a line. `run` gets the words behind the first one, at most `most` of them.
struct Row {
  // Only the name is matched against what is typed. The other three texts are for help, and words
  // is also shown when too much is written.
  const char *name, *words, *does, *answers;
  // Hand::line checks this limit before the call. Too few words are noticed only when run asks for
  // the next one.
  int most;
  // A plain function pointer, so a lambda in the table can't capture anything; all it needs comes
  // through the two parameters.
  std::string (*run)(Hand& hand, Words& words);
};
// Searched from the top by name, so names must be unique. The row "say" has no function, because
// Hand::line answers it before it reaches the table; it stands here for help alone.
constexpr Row rows[] = {
    {"look", "", "what the player sees, drawn in the terminal", "the picture, the hotbar and the bars", 0, [](Hand& hand, Words&) { return look(hand.player()); }},
    {"picture", "FILE.png", "the same as a file", "picture FILE.png", 1,
     [](Hand& hand, Words& words) {
       const std::string file = words.word("FILE.png");
       if (!write_png(file, take_picture(hand.player(), 960, 540))) refuse(cat("the file ", file, " can't be written"));
       return cat("picture ", file);
     }},
    {"join", "NAME", "a player joins; the next lines speak for NAME", "joined NAME at (0,9,0)", 1,
     [](Hand& hand, Words& words) { const Player player = hand.join(words.word("NAME")); return cat("joined ", player.name(), " at ", player.pos()); }},
    {"leave", "", "this player leaves", "left NAME", 0,
     [](Hand& hand, Words&) { const std::string name = hand.player().name(); hand.leave(); return cat("left ", name); }},
    {"as", "NAME", "the next lines speak for NAME", "as NAME", 1,
     [](Hand& hand, Words& words) { const std::string name = words.word("NAME"); hand.as(name); return cat("as ", name); }},
    {"wait", "SECONDS [STEP]", "time passes, in steps of 0.1 s unless told", "waited 5 s", 2,
     [](Hand& hand, Words& words) {
       // The two are read in the order they are declared, so the seconds must stay before the
       // step.
       const double seconds = words.number("SECONDS"), step = words.left() ? words.number("STEP") : 0.1;
       hand.wait(seconds, step);
       return cat("waited ", seconds, " s");
     }},
    {"go", "X Y Z", "be there, at once", "at (0,9,0)", 3, [](Hand& hand, Words& words) { hand.go(words.vec()); return cat("at ", hand.player().pos()); }},
    {"turn", "YAW PITCH", "look there, in degrees", "aims at nothing", 2,
     [](Hand& hand, Words& words) { const double yaw = words.number("YAW"); hand.turn(yaw, words.number("PITCH")); return aimed(hand); }},
    {"aim", "X Y Z [+x -x +y -y +z -z] | object ID", "aim at a node's face or at an object", "aims at (0,8,0) +y ground:grass", 4, aim},
    {"keys", "[KEY ...]", "hold these keys until the next keys: up down left right jump sneak aux1 dig place zoom", "keys up jump", 99, keys},
    {"slot", "N", "choose a slot of the hotbar", "slot 2 ground:pick", 1,
     [](Hand& hand, Words& words) { const int slot = words.whole("N"); hand.slot(slot); return cat("slot ", slot, " ", stack_text(hand.player().wielded())); }},
    {"give", "ITEM", "get an item: its name, or an item string in quotes", "got ground:stone 5", 99,
     [](Hand& hand, Words& words) {
       // An item string may be typed without quotes: the words of "give ground:stone 5" are joined
       // again with single blanks before they are read.
       std::string item = words.word("ITEM");
       while (words.left()) item += " " + words.word("ITEM");
       const ItemStack stack = ItemStack::read(item);
       if (stack.empty()) refuse(cat("\"", item, "\" is no item"));
       hand.give(stack);
       return cat("got ", stack.to_text());
     }},
    {"stacks", "[LIST]", "what a list holds: main, node:X,Y,Z:LIST, detached:NAME:LIST", "main 1 ground:stone 5", 1, stacks},
    {"move", "LIST SLOT [LIST SLOT [COUNT]]", "move items: to a slot, or wherever a click with shift takes them. Out of craftpreview it crafts", "moved 5", 5, move},
    {"drop", "[COUNT]", "throw away what is in the hand", "hand nothing", 1,
     [](Hand& hand, Words& words) { hand.drop(words.left() ? words.whole("COUNT") : 0); return cat("hand ", stack_text(hand.player().wielded())); }},
    {"dig", "[now]", "dig what is aimed at for as long as it takes, or at once", "dug (0,8,0) ground:grass in 0.5 s", 1, dig},
    {"place", "", "the place key; tells what changes", "node (0,9,0) ground:stone light 0 byte 0", 0,
     [](Hand& hand, Words&) { return changes(hand, [&] { hand.place(); }); }},
    {"use", "", "use what is in the hand; tells what changes", "hand ground:bucket_water", 0, [](Hand& hand, Words&) { return changes(hand, [&] { hand.use(); }); }},
    {"hit", "", "one punch; tells what changes", "nothing changes", 0, [](Hand& hand, Words&) { return changes(hand, [&] { hand.hit(); }); }},
    {"say", "TEXT", "a chat line or a /command: the rest of the line as it stands", "what the command answers, else: said", 99, nullptr},
    {"form", "", "the open form, else the one of the inventory", "form \"NAME\", then a line for each thing on it; \"at 2,6\" tells how the items of a recipe lie", 0,
     [](Hand& hand, Words&) { return cat("form ", quoted(hand.form_name()), "\n", draw_form(hand.player())); }},
    {"press", "FIELD [VALUE] [FIELD VALUE ...]", "fill in and submit", "form \"NAME OF THE FORM THAT IS OPEN NOW\"", 99, press},
    {"close", "", "leave the form with escape", "closed", 0, [](Hand& hand, Words&) { hand.close(); return std::string("closed"); }},
    {"node", "X Y Z", "what stands there", "node (0,8,0) ground:grass light 0 byte 0", 3, [](Hand&, Words& words) { return node_line(words.pos()); }},
    {"meta", "X Y Z", "what the node remembers, its lists and its timer", "meta (0,8,0) infotext \"Chest\"", 3, [](Hand&, Words& words) { return remembered(words); }},
    {"count", "X Y Z X Y Z NAME", "how many nodes of a name or group:NAME", "count 12", 7, [](Hand&, Words& words) { return count(words); }},
    {"set", "X Y Z NAME [BYTE]", "put a node there", "node (0,8,0) ground:stone light 0 byte 0", 5, [](Hand&, Words& words) { return set(words); }},
    {"objects", "[RADIUS]", "players and entities within 16 nodes, unless told", "object 7 __builtin:item at (0,9,0) health 1 item ground:stone", 1, objects},
    {"hud", "", "what lies over the view", "hud 1 text \"Level 3\" number 0 at 0.5,0.5", 0, [](Hand& hand, Words&) { return hud(hand); }},
    {"heard", "", "sounds and particles since the last time", "sound dig gain 0.5 at (0,8,0)", 0, [](Hand& hand, Words&) { return lines_of(hand.heard(), "heard nothing"); }},
    {"told", "", "chat lines since the last time", "the lines", 0, [](Hand& hand, Words&) { return plain_text(lines_of(hand.told(), "told nothing")); }},
    {"log", "[LEVEL]", "log lines since the last time, all or of one level: error warning action info verbose", "action: NAME digs ground:grass at (0,8,0)", 1,
     [](Hand&, Words& words) { return log(words); }},
    {"clock", "TIME", "set the time of day, 0 to 1", "clock 0.5 day 0", 1,
     [](Hand&, Words& words) {
       const double time = words.number("TIME");
       // The end is left out: 0.999 passes, 1 is refused.
       if (time < 0 || time >= 1) refuse("TIME must be 0 to 1");
       set_time_of_day(time);
       return cat("clock ", time, " day ", day_count());
     }},
    {"random", "SEED", "seed the random numbers that the rules draw", "random 5", 1,
     [](Hand&, Words& words) { const int seed = words.whole("SEED"); seed_random(seed), seed_periodic(seed); return cat("random ", seed); }},
    {"restart", "", "save, stop and start the same world again", "restarted", 0, [](Hand& hand, Words&) { hand.restart(); return std::string("restarted"); }},
    {"quit", "", "save and stop", "bye", 0, [](Hand&, Words&) { request_shutdown(); return std::string("bye"); }},
};

// Built from the table itself, so a new row appears here without further work. Each row gives
// three lines: how it is written, what it does and what it answers.
std::string help() {
  std::vector<std::string> lines{"Words are separated by blanks; one in double quotes may hold blanks, \\\" and \\n. # starts a comment."};
  for (const Row& row : rows) {
    lines.push_back(cat(row.name, *row.words ? " " : "", row.words));
    lines.push_back(cat("    ", row.does));
    lines.push_back(cat("    -> ", row.answers));
  }
  return join(lines, "\n");
}

}  // namespace

// Writes text so that it reads as one word when typed again. Plain words stay bare; empty text, or
// text with blanks, quotes, # or a backslash, goes in double quotes. Inside them quotes and
// backslashes get a backslash and a line break becomes \n, so say "hi" turns into "say \"hi\"".
std::string quoted(std::string_view text) {
  if (!text.empty() && text.find_first_of(" \t\r\n\"#\\") == text.npos) return std::string(text);
  std::string all = "\"";
  for (const char c : text) {
    if (c == '"' || c == '\\') all += '\\';
    c == '\n' ? all += "\\n" : all += c;
  }
  return all + '"';
}

// Answers one typed line. Anything wrong ends in refuse, which doesn't return, so a caller who
// wants to go on has to catch it.
std::string Hand::line(const std::string& line) {
  const std::string_view trimmed = trim(line);
  // Cut at a blank or a #, so an empty line and a line with only a comment both leave nothing and
  // get an empty answer.
  const std::string_view first = trimmed.substr(0, trimmed.find_first_of(" \t#"));
  if (first.empty()) return "";
  // Handled before the line is split into words, so quotes, # and repeated blanks inside a chat
  // text survive. Only the blanks at its ends are trimmed.
  if (first == "say") {
    const std::string answer = say(std::string(trim(trimmed.substr(first.size()))));
    return answer.empty() ? "said" : plain_text(answer);
  }
  Words words(trimmed);
  const std::string name = words.word("a line");
  if (name == "help") return help();
  for (const Row& row : rows) {
    if (name != row.name) continue;
    // The name has been taken already, so this counts only the words behind it. "go 1 2 3 4" has
    // four where three are allowed, and is refused before anything moves.
    if (words.left() > row.most) refuse(cat("too much: write ", row.name, " ", row.words));
    return row.run(*this, words);
  }
  refuse(cat("there is no line \"", name, "\"; help lists them"));
}

}  // namespace engine
