/*
 * Puts down an infested stone again and again, has it dug or simply removed, and counts the
 * silverfish. The creative name is changed in between, to show that only a creative world holds
 * them back, not a creative digger.
 */
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "tarnwick.h"

namespace tarnwick::kyr_monster_eggs {
namespace {

const Test silverfish{
    "a silverfish pops out of each infested block that somebody digs, but for creative worlds", [] {
      // Static, because the replacement for is_creative captures nothing and reads this variable
      // at each call.
      static std::string creative;
      Game game("tarnwick");
      Hand anna(game, "anna");
      is_creative.replace([](const std::string& name) { return name == creative; });
      const Pos pos{3, 9, 0};
      force_node(pos);
      // Removes the silverfish it counts, so that each round starts with none.
      const auto released = [&](const char* who, bool dug) {
        creative = who;
        set_node(pos, {"kyr_monster_eggs:monster_egg_stone"});
        if (dug) anna.aim(pos).dig();
        else remove_node(pos);
        int count = 0;
        for (Object object : all_entities())
          if (object.is("mobs_yrm:silverfish")) {
            object.remove();
            ++count;
          }
        return count;
      };
      SAME(released("nobody", true), 1);
      SAME(released("anna", true), 1);
      SAME(released("", true), 0);
      SAME(released("nobody", false), 0);
    }};

}  // namespace
}  // namespace tarnwick::kyr_monster_eggs
