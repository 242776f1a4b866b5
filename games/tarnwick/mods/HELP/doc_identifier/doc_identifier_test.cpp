/*
 * Plays through the lookup tool as a player would: a hand punches blocks and entities at one
 * position, and the text of the form that opens is compared. It then places the tool at nothing,
 * twice, to see it switch modes and back. The steps share one game and one hand, so their order
 * counts.
 */
#include "doc/doc.h"
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"

namespace tarnwick::doc {
namespace {

const Test lookup{
    "the lookup tool opens the help about blocks and items, and says when there is none", [] {
      Game game("tarnwick", [] {
        // The leading colon isn't part of the name: the block is used below as "try:known".
        register_node(":try:known", {.description = "Known"});
        register_node(":try:unsaid", {});
        register_entity(":try:thing", {});
      });
      Hand anna(game, "anna");
      const Pos pos{2, 9, 0};
      force_node(pos);
      anna.holds("doc_identifier:identifier");
      const auto punched = [&](Name node) {
        set_node(pos, {node});
        anna.aim(pos).use();
        return plain_text(anna.form());
      };
      // Shows that the punch is what makes the entry viewed.
      CHECK(!entry_revealed("anna", "nodes", "try:known"));
      CHECK(contains(punched("try:known"), "Help > Blocks > Known"));
      CHECK(entry_viewed("anna", "nodes", "try:known"));
      CHECK(contains(punched("try:unsaid"), "No help entry for this block could be found."));

      // Clears the block from the position where the entities are added next.
      set_node(pos, {"air"});
      anna.aim(add_entity(Vec(pos), "kyr_tnt:tnt")).use();
      CHECK(contains(plain_text(anna.form()), "Help > Blocks > TNT"));
      anna.aim(add_entity(Vec(pos), "try:thing")).use();
      CHECK(contains(plain_text(anna.form()), "No help entry for this object could be found."));

      anna.close();
      anna.aim_at_nothing().place();
      SAME(anna.player().wielded().name, "doc_identifier:identifier_liquid");
      anna.place();
      SAME(anna.player().wielded().name, "doc_identifier:identifier_solid");
    }};

}  // namespace
}  // namespace tarnwick::doc
