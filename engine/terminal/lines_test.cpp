// The lines that are typed in the terminal.
#include "engine/module_api.h"
#include "engine/testing/check.h"
#include "engine/terminal/completing.h"
#include "engine/terminal/hand.h"
#include "engine/terminal/look.h"
#include "engine/terminal/person.h"
#include "engine/testing/test_folder.h"

namespace engine {
namespace {

// Turns a thrown std::runtime_error into an ordinary answer with "! " in front, so that a table
// can list refusals next to successes and compare both as text. Exceptions of other types pass
// through and aren't turned into an answer.
std::string typed(Hand& hand, const std::string& line) {
  try {
    return hand.line(line);
  } catch (const std::runtime_error& error) {
    return cat("! ", error.what());
  }
}

const Test new_land{
    "what is set in new land stays, also where something is built in it", [] {
      constexpr auto build = [](Pos low, Pos high) {
        // The callback can run more than once for an area. Only the call with left at 0 sets the
        // stone, so it comes when the whole area has been dealt with.
        emerge(low, high, [=](Pos, Emerged, int left) {
          if (!left) set_node(high, {"ground:stone"});
        });
      };
      Game game({.game = "proving", .define = [] { register_on_generated(build); }});
      Hand hand(game);
      // This takes the high corner of the chunk because build puts its stone on the high corner of
      // the area it is given. Both then want the same node, and a build that comes too late would
      // show as stone.
      const Pos site = chunk_at({1000, 0, 0}).high;
      hand.line(cat("set ", site.x, " ", site.y, " ", site.z, " ground:dirt"));
      // The building may still be under way when the set line has answered. Without this wait the
      // check could pass before the stone had a chance to replace the dirt.
      hand.line("wait 1");
      SAME(node_name(site), "ground:dirt");
    }};

// All rows share one game and one Hand, so their order matters: a row starts from the place, aim,
// slot and stacks that the rows before it left. A row put in or taken out can change answers much
// further down. The last rows depend on who is still in the game: once ben has left, objects
// points to ann, and once she has left too, it says that nobody has joined.
const Test session{
    "a session in the terminal, line by line", [] {
      Game game("proving");
      // No name is given here, so nobody is in the game yet. The first dig has to be refused until
      // the row with join ann.
      Hand hand(game);
      // Some answers are sums over earlier rows. Of 5 Stone one is placed and later dug again, so
      // moving 4 into the chest leaves the single Stone that form shows in main 1. The grass dug
      // at (0,8,0) gives the Dirt in main 3, lowers the ground there from 8.5 to 7.5 for go 0 0,
      // and makes count find 15 grass in a field of 4 by 4.
      const struct {
        const char *line, *answer;
      } lines[] = {
          {"", ""},
          {"   # nothing", ""},
          {"dig", "! nobody has joined; join NAME does it"},
          {"join ann", "joined ann at (0,9,0)"},
          {"go 0 8.5 0", "at (0,8.5,0)"},
          {"set 2 9 0 chest:chest", "node (2,9,0) chest:chest light 0 byte 0"},
          {"set 2 9 0 no:such", "! there is no node \"no:such\""},
          {"give ground:stone 5", "got 5 Stone (ground:stone)"},
          {"give \"ground:pick 1 300\"", "got Pick, 100% left (ground:pick)"},
          {"give no:such", "! there is no item \"no:such\""},
          {"stacks", "main 1: 5 Stone (ground:stone)\nmain 2: Pick, 100% left (ground:pick)"},
          {"tips main 2", "Pick"},
          {"tips main 40", "! main has the slots 1 to 32"},
          {"aim 0 8 40", "looks at Grass, 40 ahead, out of reach"},
          {"aim 0 8 2 +y", "aims at Grass at (0,8,2) from above"},
          {"aim 0 8 2 up", "! a face is one of +x -x +y -y +z -z, not \"up\""},
          {"place", "Stone at (0,9,2)\nin the hand: 4 Stone"},
          // The hand is too weak for what was just placed.
          {"dig now", "! Stone at (0,9,2) can't be dug with Stone; take Pick into the hand first"},
          {"set 0 9 3 ground:dirt", "node (0,9,3) ground:dirt light 0 byte 0"},
          {"aim dirt", "aims at Dirt at (0,9,3) from above"},
          {"aim the nearest dirt", "aims at Dirt at (0,9,3) from above"},
          {"aim (0,9,3)", "aims at Dirt at (0,9,3) from above"},  // as answers write it
          {"place 0", "! SECONDS must be more than 0 and at most 60"},
          {"use", "! Stone has no use of its own; try place"},
          {"slot 2", "slot 2 Pick, 100% left"},
          {"aim stone", "aims at Stone at (0,9,2) from the south"},
          {"aim gold", "! no gold can be seen from here"},
          {"dig", "dug Stone at (0,9,2) in 1 s; aims at Grass at (0,8,2) from above"},
          {"turn down 90", "at (0,8.5,0), facing 0 (north), 90 down; aims at Grass at (0,8,0) from above"},
          {"slot 3", "slot 3 nothing"},
          {"dig now", "dug Grass at (0,8,0) in 0 s; aims at Dirt at (0,7,0) from above"},
          {"turn 0 -90", "at (0,8.5,0), facing 0 (north), 90 up; aims at nothing"},
          {"dig", "! there is nothing to dig"},
          {"turn sideways", "! \"sideways\" is no direction: north north-west ... left right back up down, or degrees "
                            "to the left from north"},
          {"go 0 8.5 0", "at (0,8.5,0)"},
          {"go 0 60 0", "at (0,60,0), in the air, 52 above the ground"},
          {"go 0 5 0", "at (0,5,0), inside Dirt"},
          {"go 0 3e9 0", "! that lies outside the world"},
          {"aim 1e300 0 0", "! that lies outside the world"},
          {"place 9999999999 0 0", "! that lies outside the world"},
          {"walk 0 9999999999 0", "! that lies outside the world"},
          {"go 0 0", "at (0,7.5,0)"},
          {"KEYS UP", "keys up"},
          {"keys", "keys none"},
          {"TURN 90 Left", "at (0,7.5,0), facing 90 (west), 90 up; aims at nothing"},
          {"slot 2", "slot 2 Pick, 97% left"},
          {"aim 2 9 0 # the chest", "aims at Chest at (2,9,0) from the west"},
          {"place", "form node:2,9,0"},
          {"move main 1 node:main 3 4", "4 Stone: chest"},
          {"form", "form node:2,9,0\nChest\nlist chest slots 1 to 8\n  3: 4 Stone\nlist main slots 1 to 32, 4 rows "
                   "of 8\n  1: Stone\n  2: Pick, 97% left\n  3: Dirt"},
          {"move main 9", "! main 9 is empty"},
          {"close", "closed"},
          {"stacks node:2,9,0:main", "node:2,9,0:main 3: 4 Stone (ground:stone)"},
          {"stacks craft", "craft empty, 9 slots"},
          {"count 0 8 0 3 8 3 ground:grass", "count 15"},
          {"meta 0 8 0", "meta (0,8,0) none"},
          {"walk 0", "! NODES must be 1 to 200"},
          {"walk back 300", "! NODES must be 1 to 200"},
          {"keys up jump", "keys up jump"},
          {"keys none", "keys none"},
          {"keys fly", "! there is no key \"fly\": up down left right jump sneak aux1 dig place zoom"},
          {"keys", "keys none"},
          {"wait x", "! SECONDS must be a number, not \"x\""},
          {"wait", "! write wait SECONDS [STEP]; help wait tells more"},
          {"wait 1 0.1 2", "! too much: write wait SECONDS [STEP]"},
          {"wait -1", "! time only goes forward"},
          {"picture /tmp/world.sqlite", "! the name of a picture must end in .png"},
          {"Say \"hello\" # all", "said"},
          {"told", "<ann> \"hello\" # all"},
          {"clock 0.5", "clock 0.5 day 0"},
          {"random 5", "random 5"},
          {"give \"ground", "! a quote has no end"},
          {"fly", "! there is no line \"fly\"; help lists them"},
          {"help fly", "! there is no line \"fly\"; help lists them"},
          {"help open", "aim door; place opens it, as it does with all that can be opened"},
          {"restart", "! this world lives in memory only and can't start again"},
          {"as bob", "! bob isn't in the game"},
          {"join ben", "joined ben at (0,9,0)"},
          {"leave", "left ben; join ben comes back, quit ends the game"},
          {"objects", "! you have left, and ann is still in the game; as ann goes on for them"},
          {"as ann", "as ann"},
          {"leave", "left ann; join ann comes back, quit ends the game"},
          {"objects", "! nobody has joined; join NAME does it"},
      };
      // The typed line stands in front of both texts, so that a difference also tells which row it
      // belongs to.
      for (const auto& l : lines) SAME(cat(l.line, "\n", typed(hand, l.line)), cat(l.line, "\n", l.answer));
    }};

// A number repeats all that stands behind it, not just the next line: in wait 5; 2 wait 1; wait 3
// both waits are done twice, and the answer keeps only the last one, waited 3 s. A second number
// is therefore refused, and that refusal covers the whole input, with no word of the first wait.
const Test several{
    "several lines in one are done one after the other, and again and again, up to the first that can't", [] {
      Game game("proving");
      // A Person hands back a refusal as text that starts with "can't: ", where a Hand throws.
      // That is why the loop below calls line directly and not through typed.
      Person ann(game);
      ann.line("join ann");
      ann.line("go 0 8.5 0");
      // The first row puts down three dirt, so 8 aim dirt;dig ends after 3 rounds and names what
      // stopped it. Its wait x stands behind a # and isn't read, or it would be refused. A
      // semicolon doesn't part lines inside quotes or in what is said, so say a; b # c is said
      // whole. The empty last row gives the answer of wait 2 again, while an empty line typed to a
      // Hand in the session gives nothing.
      const struct {
        const char *line, *answer;
      } lines[] = {
          {"set 0 9 2 ground:dirt; set 1 9 2 ground:dirt ; set -1 9 2 ground:dirt # three; wait x",
              "node (0,9,2) "
              "ground:dirt light 0 byte 0; node (1,9,2) ground:dirt light 0 byte 0; node (-1,9,2) ground:dirt light 0 "
              "byte 0"},
          {"8 aim dirt;dig", "3 times; you get 3 Dirt; no dirt can be seen from here"},
          {"wait 3; 2 wait 1", "waited 3 s; 2 times; waited 1 s"},
          {"wait 1;;wait 2", "waited 1 s; waited 2 s"},
          {"fly; 2 wait 1", "can't: there is no line \"fly\"; help lists them"},
          {"wait 5; 2 wait 1; wait 3", "waited 5 s; 2 times; waited 3 s"},
          {"set 0 9 2 ground:dirt; 9 aim dirt; dig",
              "node (0,9,2) ground:dirt light 0 byte 0; once; you get Dirt; no dirt can be seen from here"},
          {"wait 1; 2 wait 1; 3 dig",
              "can't: one number is enough: it repeats all that stands behind it, as in slot axe; 8 dig wood"},
          {"2 fly; dig", "can't: there is no line \"fly\"; help lists them"},
          {"wait 1; say a; b # c", "waited 1 s; <ann> a; b # c"},
          {"give \"ground:stone;2\"", "can't: there is no item \"ground:stone;2\""},
          {"0 dig", "can't: a number before a line is 1 to 1000"},
          {"3", "can't: write what to do 3 times, as in 3 dig"},
          {"wait 1;2 wait 1", "waited 1 s; 2 times; waited 1 s"},
          {"wait 2", "waited 2 s"},
          {"", "waited 2 s"},
      };
      for (const auto& l : lines) SAME(cat(l.line, "\n", ann.line(l.line)), cat(l.line, "\n", l.answer));
    }};

const Test farewell{
    "who ends the server reads that it ends", [] {
      // The column later holds what is read after the first answer. It is empty where the server
      // stops at once; with a delay it is the farewell, which is the bare reason if one was given.
      const struct {
        const char *command, *answer, *later;
      } ends[] = {
          {"/shutdown", "*** The server shuts down.", ""},
          {"/shutdown lunch", "*** The server shuts down: lunch", ""},
          {"/shutdown 2", "*** The server shuts down in 2 seconds.", "waited 3 s\n*** The server shuts down."},
          {"/shutdown 2 lunch", "*** The server shuts down in 2 seconds: lunch", "waited 3 s\nlunch"},
      };
      for (const auto& end : ends) {
        // Each row needs a game of its own, because the command ends the one it is typed in.
        Game game("proving");
        Person ann(game, false);
        ann.line("join ann");
        SAME(ann.line(end.command), end.answer);
        // A game that already wants to stop gets no further line. Otherwise 3 seconds are waited,
        // which is past the delay of 2. If a shutdown without delay left the game running, the
        // wait would answer with some text and differ from the empty one.
        SAME(game.wants_to_stop() ? "" : ann.line("wait 3"), end.later);
      }
    }};

const Test offers{
    "Tab offers names of lines, what is in sight and what one carries", [] {
      Game game("proving");
      // With a name given, ann can act at once and needs no join line.
      Hand ann(game, "ann");
      // These lines supply what is offered below: a chest in sight, grass underfoot, and stone and
      // a pick to carry.
      for (const char* line :
          {"go 0 8.5 0", "set 2 9 0 chest:chest", "give ground:stone 5", "give \"ground:pick 1 300\""})
        ann.line(line);
      // Only the last word is completed, also behind a semicolon and a number, as in dig; 3 aim
      // ch. With nothing begun, as after slot, all that is carried is offered; what is said gets
      // no offers. The words are joined in the order they come, so a changed order fails as well.
      // Inside this loop typed is the row's text and hides the function of that name.
      for (const auto& [typed, words] :
          std::initializer_list<std::pair<const char*, const char*>>{{"wa", "wait walk"}, {"dig; 3 aim ch", "chest"},
              {"walk gr", "grass"}, {"slot ", "pick stone"}, {"move st", "stone"}, {"move stone cr", "craft"},
              {"move stone pi", "pick"}, {"turn nor", "north north-east north-west"}, {"say he", ""}})
        SAME(cat(typed, ": ", join(complete_line(ann, typed).words, " ")), cat(typed, ": ", words));
    }};

const Test carrying{
    "things are moved and taken into the hand by what they are called", [] {
      Game game("proving");
      Hand ann(game, "ann");
      // The closing aim and place open the chest, which is what makes the list chest known to
      // move. The things given lie in main 1 to 3 in this order: stone, dirt, pick.
      for (const char* line : {"go 0 8.5 0", "set 2 9 0 chest:chest", "give ground:stone 9", "give ground:dirt 5",
               "give \"ground:pick 1 300\"", "aim chest", "place"})
        ann.line(line);
      // The counts follow from row to row. With chest 3 5 one Dirt goes into each of these two
      // slots, and main 2 sends the other 3 to slot 8. Moving 9 Stone onto chest 3 then sends its
      // Dirt back to main, so move all finds 1 and 3, the 4 Dirt of its answer. Near the end the
      // chest is empty and takes 500 Stone, but only 12 of the next 100: 512 is 64 for each of its
      // 8 slots.
      const struct {
        const char *line, *answer;
      } lines[] = {
          {"move stone craft 1-3", "! there is no list \"craft\" here; there are chest, main"},
          {"move 4 stone into the chest", "4 Stone: chest"},
          {"move dirt chest 3 5", "2 Dirt: chest"},
          {"move main 2 chest 8", "3 Dirt: chest"},
          {"move 2 stone chest 5", "! chest 5 holds Dirt"},
          {"move main 1 chest 90", "! chest has the slots 1 to 8"},
          {"move stone", "! you carry some, too; write also to which list: there are chest, main"},
          {"move stone main", "4 Stone: main"},
          {"move stone chest 3", "9 Stone: chest; Dirt: main"},
          {"move all", "9 Stone, 4 Dirt: main"},
          {"move all chest", "5 Dirt, 9 Stone, Pick, 100% left: chest"},
          {"move pick 3 main 4", "Pick, 100% left: main"},
          {"move gold chest", "! there is no gold here to move; the lists are chest, main"},
          {"move stone nowhere", "! there is no list \"nowhere\" here; there are chest, main"},
          {"move box 1", "! write also to which list: there are chest, main"},
          {"move chest", "5 Dirt, 9 Stone: main"},
          {"move chest", "! chest is empty"},
          {"close", "closed"},
          {"move stone main 30", "9 Stone: main"},
          {"slot stone", "slot 2 9 Stone"},
          {"slot gold", "! you carry no gold"},
          {"place dirt 0 9 2", "placed 1 Dirt"},
          {"aim chest", "aims at Chest at (2,9,0) from the west"},
          {"place dirt", "Dirt at (1,9,0)\nin the hand: 3 Dirt"},
          {"dig dirt", "dug Dirt at (1,9,0) in 0.7 s; aims at Chest at (2,9,0) from the west"},
          {"drop 2 stone", "you drop 2 Stone; in the hand: 7 Stone"},
          {"tips pick", "Pick"},
          {"give \"ground:stone 900\"", "got 900 Stone (ground:stone)"},
          {"aim chest", "aims at Chest at (2,9,0) from the west"},
          {"place", "form node:2,9,0"},
          {"move 500 stone chest", "500 Stone: chest"},
          {"move 100 stone chest", "12 Stone: chest; there is no room for the rest"},
          {"move 12 stone main", "12 Stone: main"},
          {"move stone chest", "12 Stone: chest; there is no room for the rest"},
      };
      for (const auto& l : lines) SAME(cat(l.line, "\n", typed(ann, l.line)), cat(l.line, "\n", l.answer));
    }};

const Test the_dead{
    "the dead neither walk nor strike, and read why", [] {
      Game game("proving");
      Hand hand(game, "ann");
      // Aiming at nothing makes the order of checks visible: the living would read that there is
      // nothing to dig, so the dead get the right answer only if death is looked at first.
      hand.go({0, 8.5, 0}).aim_at_nothing();
      hand.player().set_health(0);
      for (const char* line : {"walk 3", "walk grass", "hit", "dig", "drop"})
        SAME(typed(hand, line), "! ann is dead; press respawn");
      // Looking still works for the dead. The line breaks on both sides make sure that the notice
      // has a line to itself.
      CHECK(contains(hand.line("look"), "\nyou are dead; press respawn\n"));
    }};

const Test clicks{
    "a click is heard as a key that goes down and comes up", [] {
      // Declared before the game, so that it is still there for as long as the game can call the
      // handlers that write into it.
      std::string heard;
      Game game("proving");
      Hand hand(game, "ann");
      on_press.add([&](Player, Key key) { heard += cat("down ", static_cast<int>(key), " "); });
      on_hold.add([&](Player, Key key) { heard += cat("held ", static_cast<int>(key), " "); });
      on_release.add([&](Player, Key key) { heard += cat("up ", static_cast<int>(key), " "); });
      // The keys are heard as numbers, counted from 0 in the order in which the refusal of keys
      // fly lists them: dig is 7 and place is 8.
      hand.go({0, 8.5, 0}).holds("ground:stone").aim({0, 8, 2}).place();
      // The key comes up only as time goes on. Even over 0.3 s no hold is heard, which shows that
      // placing is a short click.
      hand.wait(0.3);
      // Taking the text out and leaving it empty keeps the placing out of what is compared after
      // the digging.
      SAME(std::exchange(heard, ""), "down 8 up 8 ");
      // This is the stone that was just placed on top of (0,8,2). It takes a while to dig, so the
      // key is heard as held between going down and coming up.
      hand.holds("ground:pick").aim({0, 9, 2});
      hand.dig();
      hand.wait(0.1);
      SAME(heard, "down 7 held 7 held 7 held 7 held 7 held 7 held 7 held 7 held 7 held 7 up 7 ");
    }};

const Test wrapping{
    "long lines break between words, and colours take no room", [] {
      // The first line would be 13 wide. It breaks after "one two", which is 7, and the rest is
      // set in by two blanks, which count too: "  three" is again 7 of the 8 allowed. The line
      // break already in the text stays, and what follows it isn't set in.
      SAME(wrapped("one two three\nfour", 8), "one two\n  three\nfour");
      // Without the colour codes this is 7 wide and just fits; if they were counted, it would
      // break.
      SAME(wrapped("\x1b[1;31mone\x1b[0m two", 7), "\x1b[1;31mone\x1b[0m two");
      // Width is counted in characters, not bytes: each block takes three bytes in UTF-8, so these
      // 9 characters are 25 bytes long.
      SAME(wrapped("▀▀▀▀ ▀▀▀▀", 9), "▀▀▀▀ ▀▀▀▀");
    }};

const Test drawing{
    "a form is drawn so that it can be used", [] {
      std::string sent;  // also when the game ends, which closes what is open
      Game game("proving");
      Hand hand(game, "ann");
      on_form.add([&](Player, const std::string& form, const FormFields& fields) {
        for (const auto& [name, value] : fields.all) sent += cat(name, "=", value, " ");
        return true;
      });
      // Only what can be used gets a number, so the label and the picture have none. The button
      // next shows nothing but an image and is called by its tooltip. The table has three columns,
      // so its six cells make two rows; the colour cells aren't written, and the line break inside
      // a cell becomes a blank, which gives a a | b.
      show_form(hand.player(), "all things",
          "size[8,8]tabheader[0,0;tab;One,Two;2]label[0,1;Your name:]"
          "field[3,1;4,1;name;Name;ann b]button[0,2;2,1;go;Go!]"
          "image_button[2,2;1,1;arrow.png;next;]tooltip[next;Next page]"
          "exit_button[4,2;2,1;out;Leave]checkbox[0,3;sure;Sure;true]"
          "drop_down[0,4;3,1;color;red,dark blue;2]text_list[0,5;4,2;lines;first,second\nname;1]"
          "table_columns[color;text;text]"
          "table[0,7;8,2;table;#fff,a\na,b,#fff,c,d;2]image[5,5;1,1;picture.png]");
      SAME(hand.line("form"),
          "form \"all things\"\n1: tabs tab One [Two]\nYour name:\n2: field name Name = \"ann b\"\n3: button go "
          "Go!\n4: button next \"Next page\"\n"
          "5: button out Leave closes\n6: checkbox sure Sure = true\n7: choice color red [\"dark blue\"]\n8: lines "
          "lines\n* 1 first\n  2 second name\n"
          "9: table table\n  1 a a | b\n* 2 c | d");
      // One line can fill in a field by its number and then press a button by its name. The
      // backslash and n reach the terminal as two characters and arrive in the form as a real line
      // break.
      SAME(hand.line("press 2 \"bob the\\n1st\" go"), "form \"all things\"");
      SAME(replace_all(std::exchange(sent, ""), "\n", "|"), "name=bob the|1st color=dark blue go=Go! ");
      SAME(hand.line("press two"), "form \"all things\"");
      CHECK(contains(sent, "tab=2 "));  // by what stands on it
      SAME(hand.line("press next page"), "form \"all things\"");
      CHECK(contains(sent, "next="));
      SAME(typed(hand, "press go hello"), "! go is a button and takes no text; write press 2 hello");
      SAME(typed(hand, "press name Ann Lee"),
          "! there is no Lee here; form shows what there is; a text with blanks "
          "stands in double quotes");
      // The start of a choice is enough, so dark picks dark blue. The name stands behind go and is
      // still sent with it, so the button is pressed after the whole line has been read.
      SAME(hand.line("press color dark go name Ann"), "form \"all things\"");
      CHECK(contains(sent, "name=Ann color=dark blue go=Go!"));
      SAME(hand.line("press leave"), "the form closes");
      // Both buttons fit the word equally well, so neither is pressed and the answer gives their
      // numbers. The label between them isn't counted.
      show_form(hand.player(), "two", "size[8,8]button[0,0;1,1;a;Reset size]label[0,1;x]button[0,2;1,1;b;Reset name]");
      SAME(typed(hand, "press reset"), "! several are called reset: press 1 or 2");
      show_form(
          hand.player(), "kinds", "size[8,8]text_list[0,0;4,2;kinds;Baby Zombie,Zombie,Zombie Horse,4 - Tanner;1]");
      // The presses before have left their fields in here, and the loop compares the whole text.
      sent.clear();
      // A row that is called exactly Zombie wins over Baby Zombie and Zombie Horse, which only
      // contain the word. Part of a name is enough where just one row has it, as with tanner. The
      // name of the list may be left out.
      for (const auto& [line, row] : {std::pair{"press kinds zombie", "2"}, {"press zombie", "2"},
               {"press kinds tanner", "4"}, {"press tanner", "4"}, {"press kinds 4", "4"}}) {
        hand.line(line);
        SAME(std::exchange(sent, ""), cat("kinds=CHG:", row, " "));
      }
    }};

const Test slant{
    "a slanting walk leads past a hole that it only touches", [] {
      Game game("proving");
      Hand hand(game, "ann");
      // Nodes reach half a node to each side of their middle. Going north-west from x -0.3, the
      // walk enters the column of the hole at x -0.5, z 0.2 and leaves it at x -0.8, z 0.5, so it
      // only cuts a corner.
      hand.go({-0.3, 8.5, 0});
      // This digs the column from the surface at 8 down to 1. Whoever fell in would end far below
      // the height of 8.5 that the answer must still show.
      for (int y = 8; y > 0; --y) set_node({-1, y, 0}, {"air"});
      hand.line("turn north-west");
      SAME(hand.line("walk 3"), "at (-2,8.5,2), facing 45 (north-west)");
    }};

const Test back{
    "who has just come back can look at what stands there", [] {
      const TestFolder folder;
      // The world has to lie in a folder, since one that lives in memory only refuses to restart.
      // The folder is declared first and so goes away after the game that uses it.
      Game game(GameOptions{.game = "proving", .world = folder / "world", .settings = {{"mg_name", "flat"}}});
      Hand hand(game);
      for (const char* line : {"join ann", "go 0 8.5 0", "set 2 9 0 chest:chest", "aim chest", "restart", "join ann"})
        hand.line(line);
      // Turning by 0 leaves the view as it is and just asks what is in front, so the chest must be
      // seen right after joining, with no new aim.
      CHECK(contains(hand.line("turn down 0"), "aims at Chest at (2,9,0)"));
      // After the second restart the chest is looked for by name in the very first line after
      // joining, when what stands around has to be known already.
      for (const char* line : {"restart", "join ann"}) hand.line(line);
      SAME(typed(hand, "aim chest"), "aims at Chest at (2,9,0) from the west");
    }};

}  // namespace
}  // namespace engine
