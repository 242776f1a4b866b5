/*
 * Plays through the launcher as a user would and checks what it shows, stores and starts. A test
 * usually lays out games and worlds in a House, opens a Menu with open_launcher, and sends
 * presses, typed text and keys to fields by name. It then reads the outcome from the form, the
 * settings, the log or the worlds' files. The order of steps matters, since a press works on the
 * form and the choice that the one before left behind. Some tests change folders while the menu is
 * open, to check that it goes by a world's name and not by its row.
 */
#include <filesystem>
#include "builtin/mainmenu/mainmenu.h"
#include "builtin/mainmenu/pkgmgr.h"
#include "builtin/mainmenu/test_house.h"
#include "engine/base/log.h"
#include "engine/base/settings.h"
#include "engine/menu/look.h"
#include "engine/server/game.h"
#include "engine/server/server.h"
#include "engine/testing/check.h"
#include "engine/terminal/menu_lines.h"
#include "engine/world/folder_lock.h"

namespace mainmenu {
namespace {

// The list of worlds as one line for comparing: the rows with commas between them, a space, and
// the chosen row counted from 1. "b,C,d 2" means that C is chosen, and " 0" is a list without
// rows. A form that lacks the field gives "no list", which can't be mistaken for an empty one.
std::string worlds(const Menu& menu) {
  for (const FormElement& e : menu.form())
    if (e.name == "sp_worlds") return cat(join(e.items, ","), " ", e.chosen);
  return "no list";
}

const Test all_the_way{
    "from choosing a game over a new world to playing it, and back", [] {
      // By title the order is aardvark, Alpha, zeta, so trialbox would come first. That brenmoor
      // is chosen below therefore can't come from taking the first of the list.
      House house{{"proving", "title = zeta"}, {"brenmoor", "title = Alpha"}, {"trialbox", "title = aardvark"}};
      StartRequest request;
      {
        Menu menu(open_launcher);
        SAME(settings().text("menu_last_game"), "brenmoor");
        menu.press("play");
        SAME(error_of(menu), "No world created or selected!");
        menu.press("game_btnbar_proving");
        SAME(menu_look().title, "zeta");
        menu.press("world_create");
        menu.press("dd_mapgen", "flat");
        // Pressing a flag turns it over. This one gives the "hills" that is looked for in
        // mgflat_spflags once the game runs.
        menu.press("flag_flat_hills");
        // A negative seed is taken modulo 2^64: -2 becomes 18446744073709551614, which is what
        // world_seed() has to return.
        menu.type("te_seed", "-2");
        // A press with a text stands for Enter in that field, which confirms the dialog without
        // its button.
        menu.press("te_world_name", "Mine");
        SAME(worlds(menu), "Mine 1");
        menu.press("sp_worlds", "DBL:1");  // still the Enter key of the dialog
        CHECK(!menu.starts());
        // Mine is the chosen world now, so the switch is stored for it, and the game started from
        // it has to be creative.
        menu.press("cb_creative_mode");
        menu.press("sp_worlds", "DBL:1");
        CHECK(menu.starts() && !menu.is_open());
        // Copied out, since the menu ends with this block and the game is opened after it.
        request = start_request();
      }
      {
        Game game({.game = request.world.gameid, .world = request.world.path});
        SAME(map_setting("mg_name"), "flat");
        SAME(map_setting("mgflat_spflags"), "nocaverns,hills,nolakes");
        // None of v7's flags was touched in the dialog, and choosing flat must not change them.
        SAME(map_setting("mgv7_spflags"), "caverns,nofloatlands,mountains,ridges");
        CHECK(world_seed() == static_cast<std::uint64_t>(-2) && is_creative("") && single_player());
      }
      // The second argument is the error of a game that ended. It is shown at once, and Mine is
      // still the chosen world behind it.
      Menu menu(open_launcher, "The game fell over.");
      SAME(error_of(menu), "The game fell over.");
      SAME(worlds(menu), "Mine 1");
      menu.close();
      CHECK(!menu.is_open() && !menu.starts());
    }};

const Test names{
    "new worlds get free names, and none that leads out of their folder", [] {
      House house{{"brenmoor", ""}, {"tarnwick", ""}};
      // Just world1 and world7 count as numbered names here, so the next free one is 7 + 1 =
      // world8. World9 has a capital, world12b ends in a letter, and the last number is larger
      // than 64 bits can hold.
      for (const char* name : {"world1", "world7", "World9", "world12b", "world99999999999999999999"})
        house.add_world(name, "gameid = tarnwick");
      Menu menu(open_launcher);
      const auto create = [&](const std::string& name) {
        menu.press("world_create");
        menu.type("te_world_name", name);
        menu.press("world_create_confirm");
        return error_of(menu);
      };
      SAME(create(""), "");
      SAME(worlds(menu), "world8 1");
      SAME(create("  "), "");  // nobody could read that in the list
      SAME(worlds(menu), "world8,world9 2");
      // world7 belongs to tarnwick and isn't in the list shown, but worlds of all games share one
      // folder, so the name is taken.
      SAME(create("world7"), "A world named \"world7\" already exists");
      // Slashes of both kinds, a dot at either end, and a line break. As a path, "../x" would lead
      // out of the folder of worlds.
      for (const char* name : {"../x", "a/b", "a\\b", ".x", "x.", "a\nb"})
        CHECK(contains(create(name), "begins or ends with a dot"));
      CHECK(contains(create(std::string(121, 'x')), "can't have this name"));
      // Five worlds were there and two were made, 5 + 2 = 7: the refused names left no entry
      // behind.
      SAME(menudata().worldlist.all().size(), 7);
      menu.press("world_create");
      // This closes the dialog and not the launcher, whose list is shown again with the same
      // choice.
      menu.close();
      SAME(worlds(menu), "world8,world9 2");
    }};

const Test chosen_worlds{
    "the chosen world's switches are shown, changed and stored", [] {
      House house{{"brenmoor", ""}, {"tarnwick", ""}};
      house.add_world("a", "gameid = tarnwick");
      house.add_world("b", "gameid = brenmoor\ncreative_mode = true\nother = 5");
      house.add_world("C", "gameid = brenmoor");
      house.add_world("d", "gameid = brenmoor\ncreative_mode = false");
      Menu menu(open_launcher);
      // a is left out because it belongs to tarnwick. C stands between b and d since case doesn't
      // count in the order; by plain bytes it would come first.
      SAME(worlds(menu), "b,C,d 0");
      struct {
        const char *key, *list, *creative;
      } keys[] = {{"down", "b,C,d 1", "true"}, {"up", "b,C,d 1", "true"}, {"down", "b,C,d 2", "true"},
          {"down", "b,C,d 3", "false"}, {"down", "b,C,d 1", "true"}};
      // Up on the first row stays there, and down on the last goes round to the first. C has no
      // creative_mode of its own, so on row 2 the value true, which came from b, stays in the
      // engine's settings.
      for (const auto& k : keys) {
        menu.key(k.key);
        SAME(worlds(menu), k.list);
        SAME(settings().text("creative_mode"), k.creative);
      }
      // Passing over C with the keys wrote nothing into its file.
      SAME(house.world("C"), "gameid = brenmoor");
      menu.press("sp_worlds", "C");
      // A press, unlike the keys, gives C the switches that it lacks, with the values in force.
      // creative_mode was true at that moment, as b on row 1 had set it.
      SAME(Settings(menudata().worldlist.entry(2)->path + "/world.vq").text("creative_mode"), "true");
      menu.press("cb_creative_mode");
      SAME(house.world("C"), "gameid = brenmoor\ncreative_mode = false\nenable_damage = true\n");
      menu.press("sp_worlds", "b");
      // b kept its own value while that of C was turned off.
      SAME(settings().text("creative_mode"), "true");

      // Worlds are numbered among those of all games.
      SAME(settings().text("mainmenu_last_selected_world"), menudata().worldlist.raw_index_of("b"));
      menu.press("world_delete");
      menu.press("world_delete_cancel");
      SAME(worlds(menu), "b,C,d 1");
      menu.press("world_delete");
      menu.press("world_delete_confirm");
      // a and C are looked at too: by name they are next to b, so an index that is off by one
      // would hit one of them.
      CHECK(house.world("b").empty() && !house.world("a").empty() && !house.world("C").empty());
      menu.press("game_btnbar_tarnwick");
      CHECK(worlds(menu).starts_with("a "));
    }};

const Test damaged_file{
    "a world whose own file was lost or damaged stands in the list, and is as before", [] {
      House house{{"proving", ""}};
      for (const char* world : {"damaged", "lost"}) {
        // The game below makes the world and is gone again before the file is spoilt, because its
        // block ends first. A game still running could write the file anew.
        const std::string path = cat(std::string(house.folder), "/voxel-games/worlds/", world);
        { Game game({.game = "proving", .world = path}); }
        if (world == std::string("lost")) std::remove((path + "/world.vq").c_str());
        else write_file(path + "/world.vq", "gibberish");
      }
      Menu menu(open_launcher);
      SAME(worlds(menu), "damaged,lost 0");
      // The file no longer said which game the world belongs to, so opening the menu has to find
      // that out and put the line back.
      for (const char* world : {"damaged", "lost"}) CHECK(contains(house.world(world), "gameid = proving"));
    }};

const Test after_deleting{
    "once a world is deleted its neighbour in the list is chosen, whatever worlds other games have", [] {
      House house{{"brenmoor", ""}, {"tarnwick", ""}};
      for (const char* name : {"a", "b", "c", "d", "e"}) house.add_world(name, "gameid = brenmoor");
      // By name these sort before and between the worlds of brenmoor, so a row of the shown list
      // can't be used as a raw index.
      for (const char* name : {"1", "2", "3", "a2", "b2", "c2"}) house.add_world(name, "gameid = tarnwick");
      Menu menu(open_launcher);
      // An empty name deletes whatever is chosen. The later calls thereby check that the neighbour
      // chosen after a deletion is a real choice and not just a marked row.
      const auto remove = [&](const char* world) {
        if (*world) menu.press("sp_worlds", world);
        menu.press("world_delete");
        menu.press("world_delete_confirm");
        return worlds(menu);
      };
      // The next world moves up into the row, so c takes row 2. When e goes there is no next one,
      // and d, the last that remains, is chosen on row 3.
      SAME(remove("b"), "a,c,d,e 2");
      SAME(remove("e"), "a,c,d 3");
      SAME(remove("a"), "c,d 1");
      SAME(remove(""), "d 1");
      SAME(remove(""), " 0");
    }};

const Test own_switches{
    "a switch counts for the world and the game that it was set for", [] {
      House house{{"brenmoor", ""}, {"proving", ""}};
      { Game game({.game = "proving", .world = house.folder / "voxel-games/worlds/E"}); }  // without the launcher
      // This file has no creative_mode, unlike those of the worlds that a game or the dialog made.
      house.add_world("Old", "gameid = proving");
      Menu menu(open_launcher);
      const auto create = [&](const std::string& name) {
        menu.press("world_create");
        menu.type("te_world_name", name);
        menu.press("world_create_confirm");
      };
      const auto creative = [&](const char* world) {
        // The worlds lie side by side in one folder, so the path of the first leads to the others
        // through "..". The file is read from disk, and not the setting that the menu shows.
        return Settings(cat(all_worlds()[0].path, "/../", world, "/world.vq")).text("creative_mode");
      };
      create("A");
      create("B");
      menu.press("cb_creative_mode");
      menu.press("sp_worlds", "A");
      menu.press("sp_worlds", "B");
      create("C");  // with the switch as it is shown
      menu.press("game_btnbar_proving");
      SAME(settings().text("creative_mode"), "false");
      create("D");
      std::string all;
      for (const char* world : {"A", "B", "C", "D", "E", "Old"}) all += creative(world) + " ";
      // The values stand in the order of the loop. Old still has none, so its text is empty and
      // its space directly follows that of E, which makes two at the end.
      SAME(all, "false true true false false  ");
      menu.press("sp_worlds", "Old");  // the third, as C is there
      menu.press("game_btnbar_brenmoor");
      SAME(settings().text("creative_mode"), "false");  // of new worlds, and not of C
      // The switch is kept for each game by itself: proving still shows false after this press,
      // and coming back to brenmoor brings true again.
      menu.press("cb_creative_mode");
      menu.press("game_btnbar_proving");
      SAME(settings().text("creative_mode"), "false");
      menu.press("game_btnbar_brenmoor");
      SAME(settings().text("creative_mode"), "true");
    }};

const Test neighbours{
    "the chosen world stays chosen when others come and go, and none is deleted while somebody plays there", [] {
      House house{{"brenmoor", ""}, {"tarnwick", ""}};
      house.add_world("home", "gameid = brenmoor");
      house.add_world("test", "gameid = brenmoor");
      {
        Menu menu(open_launcher);
        menu.press("sp_worlds", "test");
      }
      // Its name sorts before home and test, so the raw index that the first menu stored may now
      // be another world's. The choice has to be found again all the same.
      house.add_world("a", "gameid = tarnwick");
      Menu menu(open_launcher);
      SAME(worlds(menu), "home,test 2");
      house.add_world("copy", "gameid = brenmoor");  // while the launcher is open
      // Drawing the form anew finds the added folder. copy goes to row 1, so test moves from row 2
      // to row 3 and stays chosen.
      CHECK(contains(menu_line(menu, "form"), "copy"));
      SAME(worlds(menu), "copy,home,test 3");
      // Row 1 is copy. Its folder goes behind the launcher's back, and the next press has to
      // notice this and keep test chosen, on row 2 again.
      delete_folder(menudata().worldlist.entry(1)->path);
      menu.press("cb_creative_mode");
      SAME(worlds(menu), "home,test 2");
      menu.press("game_btnbar_tarnwick");
      menu.press("sp_worlds", "a");
      const std::string path = menudata().worldlist.entry(1)->path;
      menu.press("game_btnbar_brenmoor");
      const std::size_t logged = log_lines().size();
      // The world chosen last in tarnwick gets another name while brenmoor's worlds are shown.
      // Going back to tarnwick must add nothing to the log.
      std::filesystem::rename(path, path + "2");
      menu.press("game_btnbar_tarnwick");
      SAME(log_lines().size(), logged);
      menu.press("game_btnbar_brenmoor");
      menu.press("sp_worlds", "test");
      const auto delete_chosen = [&] {
        menu.press("world_delete");
        menu.press("world_delete_confirm");
        return error_of(menu);
      };
      {
        // Stands for another program that has the world test open. The lock ends with the block,
        // and the same deletion then succeeds.
        const FolderLock somebody_plays(menudata().worldlist.entry(2)->path);
        CHECK(contains(delete_chosen(), "is in use by another program."));
      }
      SAME(worlds(menu), "home,test 2");
      SAME(delete_chosen(), "");
      CHECK(worlds(menu).starts_with("home "));
      menu.press("sp_worlds", "home");
      // The folder goes while home is chosen. Play has to tell its name, and the list is empty
      // afterwards.
      delete_folder(menudata().worldlist.entry(1)->path);
      menu.press("play");
      SAME(error_of(menu), "The world \"home\" isn't there any more.");
      SAME(worlds(menu), " 0");
    }};

const Test lost_world{
    "when the folder of the chosen world was renamed, this is told, and nothing happens to the next one", [] {
      House house{{"brenmoor", ""}};
      const std::string folder = cat(std::string(house.folder), "/voxel-games/worlds/");
      house.add_world("next", "gameid = brenmoor");
      // Each button is tried on a form from before the renaming, and play and world_delete also on
      // one that was drawn after it: 4 + 2 = 6 rounds.
      for (const bool is_drawn_anew : {false, true})
        for (const char* button : {"play", "world_delete", "cb_creative_mode", "sp_worlds"}) {
          if (is_drawn_anew && !contains("play world_delete", button)) continue;
          house.add_world("mine", "gameid = brenmoor");
          Menu menu(open_launcher);
          menu.press("sp_worlds", "mine");
          // mine was on row 1 and next on row 2. From here on next is on row 1, so going by the
          // row would play, change or delete the wrong world.
          std::filesystem::rename(folder + "mine", folder + "yours");
          if (is_drawn_anew) menu_line(menu, "form");
          menu.press(button, button == std::string_view("sp_worlds") ? "mine" : "");
          SAME(values(button, error_of(menu)), values(button, "The world \"mine\" isn't there any more."));
          // Nothing is chosen in place of the lost world, so the next press of play finds none and
          // gives the ordinary message.
          SAME(worlds(menu), "next,yours 0");
          menu.press("play");
          SAME(error_of(menu), "No world created or selected!");
          // Leaves next as the single world for the following round, which makes mine anew.
          delete_folder(folder + "yours");
        }
      CHECK(!house.world("next").empty());
    }};

const Test ground{
    "no game offers land in which one falls for ever, nor creative mode where it puts the portals to sleep", [] {
      // No House makes up the games here. The folder is empty and stands in for the user's own,
      // which keeps his games, worlds and settings out of the test. The variables have to be set
      // before the menu opens.
      TestFolder folder;
      for (const char* variable : {"XDG_DATA_HOME", "XDG_CONFIG_HOME", "XDG_CACHE_HOME"})
        setenv(variable, std::string(folder).c_str(), 1);
      Menu menu(open_launcher);
      for (const char* game : {"brenmoor", "tarnwick", "lumquist"}) {
        const bool has_levels = game == std::string_view("lumquist");
        menu.press(cat("game_btnbar_", game));
        // Comparing with != demands exactly one of the two: either the creative switch is shown or
        // has_levels is true. enable_damage is shown in each of the three games.
        CHECK(shows(menu, "cb_creative_mode") != has_levels && shows(menu, "cb_enable_damage"));
        menu.press("world_create");
        // singlenode is the generator without ground, so it may be offered just where has_levels
        // is true.
        for (const FormElement& e : menu.form())
          if (e.name == "dd_mapgen") CHECK(contains(join(e.items, ","), "singlenode") == has_levels);
        menu.press("world_create_cancel");
      }
    }};

const Test offered_land{
    "a new world has no land that its game doesn't offer, whatever the settings for all games say", [] {
      // wanted is the setting for all games, land is what the new world gets, and told is whether
      // an error about it is logged. lumquist turns both flat and v7 into singlenode but reports
      // just flat.
      const struct {
        const char *game, *wanted, *land;
        bool told;
      } rows[] = {{"brenmoor", "singlenode", "v7", true}, {"tarnwick", "singlenode", "v7", true},
          {"brenmoor", "flat", "flat", false}, {"lumquist", "flat", "singlenode", true},
          {"lumquist", "v7", "singlenode", false}};
      for (const auto& row : rows) {
        settings().set("mg_name", row.wanted);
        // Drops the lines of earlier rounds, which would otherwise count as told in this one.
        clear_log();
        const Game game(GameOptions{.game = row.game});
        const auto tells = [](const LogLine& line) {
          return line.level == Level::error && contains(line.text, "mg_name");
        };
        SAME(values(row.game, map_setting("mg_name"), std::ranges::any_of(log_lines(), tells)),
            values(row.game, row.land, row.told));
      }
    }};

const Test games_decide{
    "a game hides switches, generators and flags, and forces settings", [] {
      // Game a allows v6 and singlenode and then takes singlenode away, so v6 remains. A bare name
      // in disabled_settings forces the switch off, and "!creative_mode" forces it on. The comma
      // at the end of allowed_mapgens does no harm, and the unknown lava is logged.
      House house{
          {"a", "disabled_settings = !creative_mode, enable_damage, ! enable_server, lava\n"
                "allowed_mapgens = v6, singlenode,\ndisallowed_mapgens = singlenode\n"
                "disallowed_mapgen_settings = seed, mg_flags"},
          {"b", "disabled_settings = !enable_server\nallowed_mapgens = none"}};
      house.add_world("one", "gameid = a");
      house.add_world("two", "gameid = b");
      Menu menu(open_launcher);
      CHECK(!shows(menu, "cb_creative_mode") && !shows(menu, "cb_enable_damage"));
      bool logged = false;
      for (const LogLine& line : log_lines()) logged |= line.text == "Invalid disabled setting in game.conf: lava";
      CHECK(logged);
      menu.press("world_create");
      // The fields for seed and mg_flags are gone because the game lists them, while the flags of
      // v6 itself stay.
      CHECK(!shows(menu, "te_seed") && !shows(menu, "flag_main_caves") && shows(menu, "flag_v6_biomeblend"));
      menu.press("mgv6_biomes", "3");
      menu.press("flag_v6_biomeblend");
      menu.press("world_create_confirm");
      // Row 1 is one. Row 2 is the new world, which got a name by itself because none was typed.
      const Settings map(menudata().worldlist.entry(2)->path + "/map_meta.txt");
      SAME(map.text("mg_name"), "v6");
      SAME(map.text("mgv6_spflags"), "nobiomeblend,noflat,nojungles,mudflow,nosnowbiomes,temples,trees");
      // The field for the seed was hidden, but the world still has to get one.
      CHECK(map.number("seed"));

      menu.press("game_btnbar_b");
      menu.press("world_create");
      // "none" isn't the name of a generator here, and the dialog shows the flags of v7 all the
      // same.
      CHECK(shows(menu, "flag_v7_ridges"));
      menu.close();
      menu.press("sp_worlds", "two");
      menu.press("play");
      // Game b wants enable_server forced on, which is refused. The menu stays open, so the steps
      // below can go on from it.
      SAME(error_of(menu), "Setting 'enable_server' cannot be force-enabled! The game.conf needs to be fixed.");
      menu.press("game_btnbar_a");
      menu.press("sp_worlds", "one");
      menu.press("play");
      // The fallbacks are the opposite of what is wanted, so values that were merely missing would
      // fail this check.
      CHECK(menu.starts() && settings().flag("creative_mode", false) && !settings().flag("enable_damage", true));
    }};

const Test looks{
    "the menu wears the images and the music of its game", [] {
      // The same few bytes serve for each file, the music too, because the test goes by names and
      // never shows a picture.
      constexpr const char* picture = "\x89PNG\r\n\x1a\n";
      House house{{"a", ""}, {"b", ""}, {"c", ""}};
      // Game a has no background.2.png, so the numbered search stops there and background.3.png
      // must not be seen. The overlay of b drives out its background. Game c has a number 2
      // without a number 1 before it.
      for (const char* file :
          {"a/menu/background.png", "a/menu/background.1.png", "a/menu/background.3.png", "a/menu/theme.ogg",
              "b/menu/overlay.png", "b/menu/background.png", "b/menu/header.png", "c/menu/background.2.png"})
        house.add(cat("games/", file), picture);
      house.add("textures/base/pack/menu_bg.png", picture);
      Menu menu(open_launcher);
      std::map<std::string, int> seen;
      // A reference, so that it shows the look after each press without being fetched again.
      const MenuLook& look = menu_look();
      // An even choice between two pictures gives about 50 of each in 100 rounds, so the bound of
      // 20 below leaves ample room for chance.
      for (int i = 0; i < 100; ++i) {
        CHECK(look.music.ends_with("a/menu/theme.ogg") && !look.clouds);
        const std::string shown = look.images.at("background").path;
        ++seen[shown.substr(shown.rfind('/') + 1)];
        // Pressing the game that is already chosen must keep the picture. Leaving for b and coming
        // back is what chooses anew.
        menu.press("game_btnbar_a");
        SAME(look.images.at("background").path, shown);
        menu.press("game_btnbar_b");
        // The last round stops at b, whose look is checked after the loop.
        if (i < 99) menu.press("game_btnbar_a");
      }
      CHECK(seen.size() == 2 && seen["background.png"] > 20 && seen["background.1.png"] > 20);
      CHECK(look.music.empty() && look.clouds);
      CHECK(look.images.contains("overlay") && look.images.contains("header") && !look.images.contains("background"));
      settings().set("menu_clouds", false);
      menu.press("game_btnbar_c");
      CHECK(!look.clouds && look.images.size() == 1 && look.images.at("background").tile == 128);
    }};

const Test typed{
    "the menu is used by typing names or numbers", [] {
      House house{{"brenmoor", "title = Brenmoor"}, {"lumquist", "title = Lumquist"}};
      // The name holds commas, brackets and a semicolon, the marks that divide a form, and still
      // has to come through as one row.
      house.add_world("my, [own]; world", "gameid = brenmoor");
      house.add_world("other", "gameid = brenmoor");
      Menu menu(open_launcher);
      SAME(draw_menu(menu),
          "Brenmoor\n1: tabs maintab [\"Start Game\"] \"Join Game\"\n2: button open_settings Settings\n"
          "In new worlds:\n"
          "3: checkbox cb_creative_mode \"Creative Mode\" = false\n"
          "4: checkbox cb_enable_damage \"Enable Damage\" = true\n"
          "Select World:\n5: lines sp_worlds\n  1 my, [own]; world\n  2 other\n"
          "6: button world_delete Delete\n7: button world_create New\n"
          "8: button how \"How to Play\"\n9: button play \"Play Game\"\n"
          "10: button game_btnbar_brenmoor Brenmoor\n11: button game_btnbar_lumquist Lumquist");
      CHECK(menu_line(menu, "press lumquist").starts_with("Lumquist\n"));
      CHECK(refuses([&] { menu_line(menu, "choose sp_worlds 1"); }));  // it has none
      CHECK(menu_line(menu, "press brenmoor").starts_with("Brenmoor\n"));
      // A field can be told by part of its name, its number or its label, and a row by its number
      // or part of its text. Row 1 is chosen before each line, so that the step to row 2 can be
      // seen.
      for (const char* line : {"choose worlds 2", "choose 5 oth", "choose \"select world\" 2"}) {
        CHECK(contains(menu_line(menu, "choose 5 1"), "* 1 my, [own]; world"));
        CHECK(contains(menu_line(menu, line), "* 2 other"));
      }
      CHECK(contains(menu_line(menu, "choose world own"), "* 1 my, [own]; world"));
      const std::pair<const char*, const char*> begun[] = {
          {"pre", "press"}, {"press lum", "lumquist"}, {"choose worlds ot", "other"}, {"press game_btnbar_x", ""}};
      for (const auto& [typed, words] : begun) SAME(join(complete_menu_line(menu, typed).words, " "), words);
      // With a world chosen the heading names it too, where it was "In new worlds:" before.
      CHECK(contains(draw_menu(menu), "In \"my, [own]; world\" and new worlds:\n3: checkbox cb_creative_mode"));
      CHECK(contains(menu_line(menu, "press 4"), "\"Enable Damage\" = false"));
      CHECK(contains(menu_line(menu, "press 6"), "Delete World \"my, [own]; world\"?"));
      CHECK(contains(menu_line(menu, "close"), "Select World:"));
      // The semicolon divides two commands, and type puts the rest of the line, spaces included,
      // into field 1.
      CHECK(contains(menu_line(menu, "press new; type 1 Mill on the Lake"), "= \"Mill on the Lake\""));
      menu_line(menu, "close");
      SAME(menu_line(menu, "tips sp_worlds"), "there is nothing more to tell about it");
      CHECK(menu_line(menu, "help press").starts_with("press FIELD"));
      CHECK(contains(menu_line(menu, "press join"), "[\"Join Game\"]"));
      CHECK(contains(menu_line(menu, "press start"), "[\"Start Game\"]"));
      const std::pair<const char*, const char*> wrong_lines[] = {{"press", "missing"}, {"press 99", "no 99"},
          {"choose sp_worlds 3", "no row 3"}, {"choose sp_worlds x", "no row x"}, {"choose play 1", "press play"},
          {"type play x", "no text field"}, {"jump", "help lists them"}, {"play game", "write press play game"}};
      for (const auto& [line, why] : wrong_lines) {
        std::string refusal;
        try {
          menu_line(menu, line);
        } catch (const std::runtime_error& error) {
          refusal = error.what();
        }
        // On a match both sides are equal. Otherwise the whole refusal stands against the expected
        // words, which tells more than a plain false.
        SAME(contains(refusal, why) ? why : refusal, why);
      }
      menu_line(menu, "double sp_worlds 2");
      SAME(start_request().world.name, "other");
      SAME(settings().text("mainmenu_last_selected_world"), start_request().selected_world);
    }};

const Test titles{
    "games keep their order when their titles are translated", [] {
      House house{{"a", "title = zebra"}, {"b", "title = Yak"}};
      house.add("games/b/locale/b.de.txt", "Yak = Zz, Grunzochse\n");
      settings().set("language", "de");
      Menu menu(open_launcher);
      std::string titles;
      for (const FormElement& e : menu.form())
        if (e.type == "tooltip" && e.name.starts_with("game_")) titles += e.text + "|";
      // Yak sorts before zebra. Going by the translation would turn the two round, as "zz" comes
      // after "ze".
      SAME(titles, "Zz, Grunzochse|zebra|");
    }};

const Test without_games{
    "without a game the menu says what is missing", [] {
      House house{};
      Menu menu(open_launcher);
      CHECK(!shows(menu, "sp_worlds") &&
            contains(draw_menu(menu), "You need to install a game before you can create a world.\n"));
      menu.press("game_install");
      menu.press("ok");
      // There is no row that the key could go to, which must do no harm. Enter then ends in the
      // same message as play without a world.
      menu.key("down");
      menu.key("enter");
      SAME(error_of(menu), "No world created or selected!");
    }};

}  // namespace
}  // namespace mainmenu
