/*
 * A player with a bucket acts on a small stone floor, and the cases compare what is left in the
 * hand, what node stands there and, in places, what the log or the chat says. Bank sets the scene;
 * its take lays fresh liquid, uses a bucket on it and returns hand and node as one text, so a
 * single comparison covers both sides of the exchange.
 */
#include "bucket/bucket.h"
#include "testing/meadow.h"

namespace brenmoor::bucket {
namespace {

constexpr Pos at = Meadow::at;

// One layer of five by five stone nodes lies a node lower than the position at. The floor ends at
// x + 2 and anna stands at x + 3, so no liquid set into it is under her feet.
struct Bank : Meadow {
  Bank() {
    cover(at - Pos{2, 1, 2}, at + Pos{2, -1, 2}, "default:stone");
    anna.go(at + Pos{3, 0, 0});
  }
  // Two neighbouring nodes of the floor become the liquid at each call, so a call doesn't depend
  // on what the last one took. Only the first is aimed at, from above; the second is the neighbour
  // that a force_renew liquid needs to stay.
  std::string take(Name liquid, const ItemStack& held) {
    for (const Pos pos : {at, at + Pos{1, 0, 0}}) set_node(pos.below(), {liquid});
    anna.holds(held).aim(at.below(), {0, 1, 0}).use();
    return cat(anna.player().wielded().to_text(), ", ", node_name(at.below()));
  }
};

const Test taking{
    "a bucket takes the source of a liquid; that of a river stays when it has another one", [] {
      Bank bank;
      Hand& anna = bank.anna;
      SAME(bank.take("default:water_source", "bucket:bucket_empty"), "bucket:bucket_water, air");
      SAME(log_lines().back().text, cat("anna picked up default:water_source at ", at.below(), " with a bucket"));
      // The second river node beside it is the reason this source stays, though the bucket is
      // filled all the same.
      SAME(bank.take("default:river_water_source", "bucket:bucket_empty"),
          "bucket:bucket_river_water, default:river_water_source");
      SAME(log_lines().back().text,
          cat("anna picked up default:river_water_source (force renewed) at ", at.below(), " with a bucket"));
      SAME(bank.take("default:lava_flowing", "bucket:bucket_empty"), "bucket:bucket_empty, default:lava_flowing");

      // With three in the hand only one gets filled: two empty ones stay there, and the filled one
      // has to go elsewhere in the inventory.
      SAME(bank.take("default:water_source", "bucket:bucket_empty 3"), "bucket:bucket_empty 2, air");
      CHECK(anna.player().inventory().contains("main", "bucket:bucket_water"));
      CHECK(!anna.player().inventory().contains("main", "bucket:bucket_empty 3"));
      Inventory& own = anna.player().inventory();
      // No slot has room now, so the filled bucket must fall to the ground instead of being lost.
      for (int slot = 1; slot <= own.size("main"); ++slot) own.set("main", slot, "default:dirt 64");
      SAME(bank.take("default:water_source", "bucket:bucket_empty 3"), "bucket:bucket_empty 2, air");
      SAME(bank.lying("bucket:bucket_water"), 1);
    }};

const Test spring{
    "who looks for water with a bucket aims at its source, not at what flows past", [] {
      Bank bank;
      Hand& anna = bank.anna;
      const Pos source = at + Pos{1, -1, 2};
      // The flowing node is nearer to her than the source, so aiming at the closest water would
      // pick the wrong one.
      set_node(at + Pos{2, -1, 0}, {"default:water_flowing", 7});
      set_node(source, {"default:water_source"});
      anna.holds("bucket:bucket_empty");
      anna.line("aim water");
      SAME(anna.target().under, source);
    }};

const Test punching{
    "an empty bucket punches what it can't take, and nothing doubles by that", [] {
      Bank bank;
      Hand& anna = bank.anna;
      const auto buckets = [&] {
        int count = 0;
        for (const ItemStack& stack : anna.player().inventory().list("main"))
          if (stack.name == "bucket:bucket_empty") count += stack.count;
        return count;
      };
      const Object lying = add_item(Vec(at), "bucket:bucket_empty 10");
      anna.wait(1);
      anna.holds("bucket:bucket_empty").aim(lying).use();
      anna.wait(0.2);
      // 1 in the hand and 10 from the pile: a hand written back as it was before the punch could
      // lose or double some.
      SAME(buckets(), 11);

      // The bones of the dead hold them again.
      const Pos grave = node_at(anna.player().pos());
      anna.say("/killme");
      anna.wait(0.2);
      anna.press("respawn");
      SAME(buckets(), 0);
      anna.go(grave + Pos{2, 0, 0}).holds("bucket:bucket_empty 3").aim(grave).use();
      anna.wait(0.2);
      // 3 new ones and the 11 from the bones make 14.
      SAME(buckets(), 14);
    }};

const Test placing{
    "a filled bucket puts its source down, also in creative mode, but not on other people's land", [] {
      Bank bank;
      Hand& anna = bank.anna;
      const auto place = [&](Pos node) {
        anna.holds("bucket:bucket_lava").aim(node, {0, 1, 0}).place();
        return anna.player().wielded().to_text();
      };
      is_protected.replace([](Pos, const std::string&) { return true; });
      // What was logged before has to go, since the first line is compared below.
      clear_log();
      SAME(place(at.below()), "bucket:bucket_lava");
      SAME(log_lines().front().text,
          cat("anna tried to place default:lava_source at protected position ", at, " with a bucket"));
      SAME(node_name(at), "air");
      is_protected.replace([](Pos, const std::string&) { return false; });
      is_creative.replace([](const std::string&) { return true; });
      SAME(place(at.below()), "bucket:bucket_empty");
      SAME(node_name(at), "default:lava_source");

      // Grass gives way: aimed at itself, its node becomes the lava.
      set_node(at, {"default:junglegrass"});
      place(at);
      SAME(node_name(at), "default:lava_source");
      set_node(at, {"default:bookshelf"});
      SAME(place(at), "bucket:bucket_lava");
      SAME(node_name(at.above()), "air");
    }};

const Test poured{
    "lava isn't poured away where lava stands", [] {
      Bank bank;
      Hand& anna = bank.anna;
      anna.told();
      const auto pour = [&] {
        anna.holds("bucket:bucket_lava").aim(at.below(), {0, 1, 0}).place();
        return cat(anna.player().wielded().to_text(), " ", join(anna.told(), "\n"));
      };
      SAME(pour(), "bucket:bucket_empty ");
      SAME(pour(), "bucket:bucket_lava Lava Source stands there already.");
    }};

const Test over_own_feet{
    "who would pour lava over their own feet is asked first", [] {
      Bank bank;
      bank.anna.holds("bucket:bucket_lava");
      for (const char* line : {"turn down 90", "place"}) refuses([&] { bank.anna.line(line); });
      SAME(bank.anna.player().wielded().to_text(), "bucket:bucket_lava");
    }};

const Test others{
    "other modules add their liquids, with or without a bucket", [] {
      Bank bank;
      register_liquid({"default:ice", "default:snow", "", false});
      CHECK(liquids().at("default:snow").source == "default:ice");
      SAME(bank.take("default:ice", "bucket:bucket_empty"), "bucket:bucket_empty, default:ice");
    }};

}  // namespace
}  // namespace brenmoor::bucket
