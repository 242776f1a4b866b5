// kyr_fishing.cpp: fish, and the rod that catches them and other things. A bobber flies, then floats; when it dips
// there is something to reel in.
#include "kyr_achievements/kyr_achievements.h"
#include "kyr_colors/kyr_colors.h"
#include "kyr_enchanting/kyr_enchanting.h"
#include "kyr_experience/kyr_experience.h"
#include "kyr_hunger/kyr_hunger.h"
#include "kyr_loot/kyr_loot.h"
#include "kyr_luck/kyr_luck.h"
#include "kyr_potions/kyr_potions.h"
#include "kyr_throwing/kyr_throwing.h"
#include "kyr_util/kyr_util.h"
#include "tt/tt.h"
#include "wex_projectile/wex_projectile.h"

namespace tarnwick::kyr_fishing {
namespace {

using kyr_loot::Entry, kyr_loot::Pool;

constexpr Name rod = "kyr_fishing:fishing_rod", thrown = "kyr_fishing:flying_bobber";
// Two entities share the work: the flying one is a projectile, and settle() puts the floating one
// in its place when it meets a liquid.
constexpr Name flying = "kyr_fishing:flying_bobber_entity", floating = "kyr_fishing:bobber_entity";
// Names the thrower on the floating bobber; the flying one has its owner from wex_projectile.
constexpr Field<std::string> player_of{"player"};
constexpr Field<Name> objtype{"objtype"};
constexpr Name fishing = "fishing";    // that of both bobbers
constexpr Field<bool> _dive{"_dive"};  // something bites
constexpr Field<bool> _lies{"_lies"};  // on the ground, as its thrower knows
// How long the present state lasts, how much of it has passed, and the height at which the bobber
// rests. A wait of 0 means that none has been drawn yet.
constexpr Field<double> _waittime{"_waittime"}, _time{"_time"}, _oldy{"_oldy"};
constexpr int uses = 65;
// A throw of 15 slowed to 0.96 of that leaves at 14.4, the speed that the rod's definition states.
constexpr double bite = 0.8, throw_speed = 15, slowed = 0.96;  // the bobber, as it leaves the rod
// At this level the longest wait, 30 - 5 * 6, is down to 0, which would read as no wait drawn.
constexpr int no_bite_at_lure = 6;
constexpr Name bite_sound = "bloop", landing_sound = "bobber_lands";

int rod_level(const ItemStack& held, Name enchantment) { return kyr_enchanting::get_enchantment(held, enchantment); }
// Height is rounded down, unlike the other two axes: a bobber at rest at y = 10.5 belongs to the
// water node at 10, not to the air at 11.
Pos water_below(Vec pos) { return node_at({pos.x, std::floor(pos.y), pos.z}); }

// The catch

struct Shares {
  double fish, junk;
};
// Treasure gets the rest: 5 of a hundred with a plain rod, then 7.1, 9.2 and 11.3.
constexpr Shares shares[] = {{85, 10}, {84.8, 8.1}, {84.7, 6.1}, {84.5, 4.2}};  // of a hundred, by the luck of the rod

// The weights add up to 100, so they read as percentages of the fish caught.
Pool fish() {
  return {1, 1,
      {{.itemstring = Text("kyr_fishing:fish_raw"), .weight = 60},
          {.itemstring = Text("kyr_fishing:salmon_raw"), .weight = 25},
          {.itemstring = Text("kyr_fishing:clownfish_raw"), .weight = 2},
          {.itemstring = Text("kyr_fishing:pufferfish_raw"), .weight = 13}}};
}
// These weights add up to 93, not 100, so a rod comes up in 2 of 93 draws of junk. Rods and boots
// come with at least a tenth of their life used.
Pool junk() {
  return {1, 1,
      {
          {.itemstring = Text("kyr_core:bowl"), .weight = 10},
          {.itemstring = Text(rod), .weight = 2, .wear_min = 6554, .wear_max = 65535},
          {.itemstring = Text("kyr_mobitems:leather"), .weight = 10},
          {.itemstring = Text("kyr_armor:boots_leather"), .weight = 10, .wear_min = 6554, .wear_max = 65535},
          {.itemstring = Text("kyr_mobitems:rotten_flesh"), .weight = 10},
          {.itemstring = Text("kyr_core:stick"), .weight = 5},
          {.itemstring = Text("kyr_mobitems:string"), .weight = 5},
          {.itemstring = Text("kyr_potions:water"), .weight = 10},
          {.itemstring = Text("kyr_mobitems:bone"), .weight = 10},
          {.itemstring = Text("kyr_mobitems:ink_sac"), .weight = 1, .amount_min = 10, .amount_max = 10},
          {.itemstring = Text("kyr_mobitems:string"), .weight = 10},
          {.itemstring = Text("kyr_bamboo:bamboo"), .weight = 10},
      }};
}
Pool treasure() {
  // Makes the function that enchants a drawn item. It keeps the flag by value, because it runs
  // long after this call has ended, and it uses the random source of the draw.
  const auto enchanted = [](bool full_bonus) {
    return [full_bonus](ItemStack& stack, Random& random) {
      stack = kyr_enchanting::enchant_randomly(
          stack, 30, {.treasure = true, .no_reduced_bonus_chance = !full_bonus, .random = &random});
    };
  };
  return {1, 1,
      {
          {.itemstring = Text("kyr_bows:bow"), .wear_min = 49144, .wear_max = 65535, .func = enchanted(true)},
          {.itemstring = Text("kyr_books:book"), .func = enchanted(false)},
          {.itemstring = Text(rod), .wear_min = 49144, .wear_max = 65535, .func = enchanted(true)},
          {.itemstring = Text("kyr_mobs:nametag")},
          {.itemstring = Text("kyr_mobitems:saddle")},
          {.itemstring = Text("kyr_flowers:waterlily")},
          {.itemstring = Text("kyr_mobitems:nautilus_shell")},
          {.itemstring = Text("kyr_mobitems:spectre_membrane")},
          {.itemstring = Text("kyr_mobitems:crystalline_drop")},
      }};
}

void land_catch(Player player, const ItemStack& held) {
  Random random(wall_time() * random_int(1, 100));
  const double luck = kyr_luck::get_luck(player.name());
  // The clamp keeps an enchantment above level 3 from reading past the table.
  const Shares& share = shares[std::clamp(rod_level(held, "luck_of_the_sea"), 0, 3)];
  // Luck lowers both limits, and junk loses twice, as its limit builds on that of fish. With a
  // plain rod and luck 1, fish goes up to 84 and junk up to 93, which leaves 94 to 100 for
  // treasure: seven numbers in place of five.
  const double most_fish = share.fish - luck, most_junk = share.junk + most_fish - luck;
  const auto drawn = random.next(1, 100);
  if (drawn <= most_fish) kyr_achievements::unlock(player.name(), "kyr:fishyBusiness");
  // Only the function is chosen here; the next line builds the one pool that was drawn.
  const auto other_loot = drawn <= most_junk ? junk : treasure;
  const std::vector<ItemStack> loot = kyr_loot::get_loot(drawn <= most_fish ? fish() : other_loot(), random);
  const Vec pos = player.pos();
  if (!loot.empty()) {
    // With a full inventory the catch falls at the player's feet instead of being lost.
    if (player.inventory().has_room("main", loot[0])) {
      player.inventory().add("main", loot[0]);
      if (loot[0].name == "kyr_mobitems:leather") kyr_achievements::unlock(player.name(), "kyr:killCow");
    } else {
      add_item(pos, loot[0]);
    }
  }
  // The position is copied, since the player may be gone when the experience appears.
  after(0.7, [pos] { kyr_experience::throw_xp(pos, random_int(1, 6)); });
}

void wear(ItemStack& held, Player player, int times) {
  if (is_creative(player.name())) return;
  // Each level of unbreaking adds the full number of uses once more: 65 without it, 260 at level
  // 3.
  held.wear_by_uses(uses * (rod_level(held, "unbreaking") + 1), times);
  // An empty stack has just broken, so there is no description left to renew.
  if (held.empty()) {
    play_sound({"default_tool_breaks", 0.5}, {.pos = player.pos()}, true);
    return;
  }
  tt::reload_itemstack_description(held);
}

// The caller says which field holds the owner, as the two bobbers keep it in different ones. The
// type is checked first, so another projectile of the same player doesn't pass.
bool is_bobber_of(Object object, const Field<std::string>& owner, Player player) {
  const Name* type = object[objtype];
  const std::string* name = type && *type == fishing ? object[owner] : nullptr;
  return name && *name == player.name();
}

void reel_in(Object bobber, Player player, ItemStack& stack) {
  // Only a bobber that is being bitten brings a catch; reeling in too early or too late costs no
  // wear on water.
  if (bobber[_dive]) {
    land_catch(player, stack);
    wear(stack, player, 1);
  }
  const ItemDef* on = find_item(node_name(water_below(bobber.pos())));
  // Pulling the bobber off solid ground wears the rod twice. The wear before may have broken it
  // already, hence the check for an empty stack.
  if (on && on->walkable && !stack.empty()) wear(stack, player, 2);
  bobber.remove();
  play_sound({"fishing_rod_reel", 0.1}, {.object = player, .distance = 16}, true);
}

Answer cast(ItemStack& stack, Object user, const Pointed& pointed) {
  const Player player(user);
  if (!player) return {};
  // A block that answers a right click gets it before the rod does.
  if (pointed.kind == Pointed::node)
    if (const Answer clicked = kyr_util::call_on_rightclick(stack, user, pointed)) return clicked;
  // A player has one bobber at a time. A floating one is reeled in, a flying one is just taken
  // back, and only when neither is near is a new one thrown. The search reaches well beyond the
  // distance at which swim() gives up a bobber.
  const std::vector<Object> around = objects_near(player.pos(), 125);
  for (const Object object : around) {
    if (!is_bobber_of(object, player_of, player)) continue;
    reel_in(object, player, stack);
    // The stack is handed back here, since reeling in may have worn it.
    return stack;
  }
  for (const Object object : around) {
    if (!is_bobber_of(object, wex_projectile::_owner, player)) continue;
    kyr_util::remove_entity(object);
    tell(player.name(), S("You pull in your old bobber.").str());
    return {};
  }
  kyr_throwing::throw_item(thrown, player.pos() + Vec{0, 1.5, 0}, player.look_dir(), player, throw_speed);
  return {};
}

// The bobber

// On the ground it lies still. On a liquid it floats, at the surface of the node that it fell into.
void settle(Object self, Vec pos, const Node& node) {
  const std::string* owner = self[wex_projectile::_owner];
  const ItemDef* def = find_item(node.name);
  const std::optional<Pos> in = wex_projectile::node_hit(self);
  // Without an owner, a known node or a place that was hit, the bobber is left as it is.
  if (!owner || !def || !in) return;
  if (def->liquid == Liquid::none) {
    // The projectile survives its collision, so this can run again while it lies there; the mark
    // keeps the sound to the first time.
    if (!self[_lies]) play_sound({landing_sound, 0.2}, {.to = *owner}, true);
    self.set(_lies, true);
    self.set_velocity({0, 0, 0});
    return self.set_acceleration({0, 0, 0});
  }
  // Just under half a node, so the new bobber stays in the column that was hit: over a node at x =
  // 10, a position of 10.7 becomes 10.499. Its height of half a node up makes water_below() find
  // the same node.
  constexpr double inside = 0.499;
  const auto into = [](double at, int node) { return std::clamp(at, node - inside, node + inside); };
  const Object made = add_entity({into(pos.x, in->x), in->y + 0.5, into(pos.z, in->z)}, floating);
  // The name is copied over before the old bobber is removed, because `owner` points into that
  // one's fields.
  made.set(player_of, *owner);
  kyr_util::remove_entity(self);
}

// Sums of two axes count as well as single ones: 20 along x and 20 along z make 40, which is too
// far, though neither reaches 33 alone.
bool is_far(Vec way) {
  constexpr double most = 33;
  const double reaches[] = {way.x, way.y, way.z, way.x + way.z, way.x + way.y, way.y + way.z};
  return std::ranges::any_of(reaches, [](double reach) { return std::abs(reach) >= most; });
}

void bubble(Pos pos) {
  for (int i = 0; i < 2; ++i) {
    // Gives a shift of at most half a node to either side, so the bubbles rise from within the
    // bobber's node.
    const auto beside = [] { return random_int(-1, 1) * random_real(0, 1) / 2; };
    add_particle({
        .pos = Vec(pos) + Vec{beside(), 0.1, beside()},
        .velocity = Vec{0, 4, 0},
        .acceleration = Vec{0, -5, 0},
        .life = random_real(0, 0.5),
        .size = random_real(0, 1),
        .collides = true,
        .texture = "kyr_particles_bubble.png",
    });
  }
}

// It comes to rest at this height, and comes back to it after a bite.
void float_up(Object self, Vec pos, Pos place) {
  // The first step afloat sets the resting height once. From then on the value is there, and only
  // the return from a bite is handled below.
  if (!self[_oldy]) {
    const double y = std::floor(pos.y) + 0.5;
    self.set_pos({pos.x, y, pos.z});
    self.set(_oldy, y);
    play_sound({"watersplash", 0.25}, {.pos = Vec(place)}, true);
  }
  // Below its resting height the bobber is still in its dip and must move on freely.
  if (self.pos().y <= *self[_oldy]) return;
  self.set_pos({pos.x, *self[_oldy], pos.z});
  self.set_velocity({0, 0, 0});
  self.set_acceleration({0, 0, 0});
}

// True: the time set for this state is over.
bool has_waited(Object self, double seconds) {
  // The time is compared before it is added to, so a wait ends on the step after the one that
  // fills it.
  double& time = self.get(_time);
  if (time >= self[_waittime].value_or(0)) return true;
  time += seconds;
  return false;
}

// The passed time must go back to 0 with each change, or the new state would end at once.
void begin(Object self, bool bites, double seconds) {
  self.set(_dive, bites);
  self.set(_waittime, seconds);
  self.set(_time, 0);
}

void wait_for_fish(Object self, Player player, Pos place, double seconds) {
  if (self[_waittime].value_or(0) <= 0) {
    const int lure = rod_level(player.wielded(), "lure");
    // Without lure the wait is 5 to 30 seconds, at level 1 it is 0 to 25, at level 2 it is 0 to
    // 20. A draw of 0 is simply drawn again on the next step.
    if (lure < no_bite_at_lure) self.set(_waittime, random_int(std::max(0, 5 - 5 * lure), 30 - 5 * lure));
    return;
  }
  if (!has_waited(self, seconds)) return;
  begin(self, true, bite);
  play_sound({bite_sound, 0.4}, {.pos = Vec(place)}, true);
  // Down at 2 and pulled up at 5, the bobber is deepest after 0.4 seconds, 0.4 below its rest, and
  // back after 0.8, just when the bite ends. Change one of the three numbers and the others must
  // follow.
  self.set_velocity({0, -2, 0});
  self.set_acceleration({0, 5, 0});
}

void be_bitten(Object self, Pos place, double seconds) {
  bubble(place);
  // A wait of 0 makes wait_for_fish() draw a new one, so a missed bite isn't the last.
  if (has_waited(self, seconds)) begin(self, false, 0);
}

void swim(Object self, double seconds) {
  const std::string* name = self[player_of];
  const Player player = name ? find_player(*name) : Player();
  const Vec pos = self.pos();
  // The bobber goes when its thrower has left, holds no rod any more or has walked too far away.
  if (!player || !group(player.wielded().name, "fishing_rod") || is_far(player.pos() - pos)) return self.remove();
  const Pos place = water_below(pos);
  const ItemDef& in = def_at(place);
  // Fish bite in water sources only; in other liquids and in flowing water nothing happens.
  if (in.liquid != Liquid::source || !in.groups["water"]) return;
  // This must come before the bite: it sets the resting height at first and ends the dip later.
  float_up(self, pos, place);
  if (self[_dive]) be_bitten(self, place, seconds);
  else wait_for_fish(self, player, place, seconds);
}

// Both kinds go, so no bobber stays behind for a player who has left or died.
void remove_bobbers(Player player) {
  for (Object object : objects_near(player.pos(), 250))
    if (is_bobber_of(object, player_of, player) || is_bobber_of(object, wex_projectile::_owner, player))
      object.remove();
}

// Items

std::string why_not_cast(Object, const Pointed& aimed) {
  // An empty text means that nothing stands in the way of the cast.
  return aimed.target() ? "who is clicked at keeps you from casting it: aim water" : "";
}

// An empty `cooked` means that the fish can't be cooked, and a saturation of 0 marks the poisonous
// one.
struct Fish {
  const char *name, *description;
  int points;
  double saturation;
  const char* cooked;
  const char* help;
};
constexpr Fish kinds[] = {
    {"fish_raw", "Raw Fish", 2, 0.4, "fish_cooked",
        "Raw fish is obtained by fishing and is a food item which can be eaten safely. Cooking it improves its "
        "nutritional value."},
    {"fish_cooked", "Cooked Fish", 5, 6, "", "Mmh, fish! This is a healthy food item."},
    {"salmon_raw", "Raw Salmon", 2, 0.4, "salmon_cooked",
        "Raw salmon is obtained by fishing and is a food item which can be eaten safely. Cooking it improves its "
        "nutritional value."},
    {"salmon_cooked", "Cooked Salmon", 6, 9.6, "", "This is a healthy food item which can be eaten."},
    {"clownfish_raw", "Clownfish", 1, 0.2, "",
        "Clownfish may be obtained by fishing (and luck) and is a food item which can be eaten safely."},
    {"pufferfish_raw", "Pufferfish", 1, 0, "",
        "Pufferfish are a common species of fish and can be obtained by fishing. They can technically be eaten, but "
        "they are very bad for humans. Eating a pufferfish only restores 1 hunger point and will poison you very badly "
        "(which drains your health non-fatally) and causes serious food poisoning (which increases your hunger)."},
};

void register_fish(const Fish& fish) {
  const Name item = cat("kyr_fishing:", fish.name);
  const Text image = cat("kyr_fishing_", fish.name, ".png");
  // The points are kept by value, as the handler is used long after registration. It serves for
  // clicks on a block and into the air alike.
  const auto eat = [points = fish.points](ItemStack& stack, Object user, const Pointed& pointed) {
    return kyr_hunger::delayed_item_eat(stack, user, pointed, points, {});
  };
  ItemDef def{
      .description = S(fish.description),
      .groups = {{"food", 2}, {"eatable", fish.points}},
      .inventory_image = image,
      .wield_image = image,
      .stack_max = 64,
      .on_place = eat,
      .on_secondary_use = eat,
      .fields = {_doc_items_longdesc(S(fish.help))},
  };
  if (fish.saturation > 0) def.fields.add(_kyr_saturation(fish.saturation));
  else {
    // Only the pufferfish gets here. This adds the warning and its use in brewing; the poison
    // itself comes from the handler in load().
    def.groups.add({"brewitem", 1});
    def.fields.add(_tt_help(colored(kyr_colors::YELLOW, S("Very poisonous"))));
  }
  // Raw fish that has a cooked form can go into a smoker, on a campfire or through the cooking
  // recipe.
  if (*fish.cooked) {
    for (const Group& group : {Group{"smoker_cookable", 1}, Group{"campfire_cookable", 1}}) def.groups.add(group);
    register_cooking(cat("kyr_fishing:", fish.cooked), item, 10);
  }
  register_craftitem(item, def);
}

void load() {
  const Text image = "kyr_fishing_fishing_rod.png";
  register_tool(rod,
      ItemDef{
          .description = S("Fishing Rod"),
          .groups = {{"tool", 1}, {"fishing_rod", 1}, {"enchantability", 1}},
          .inventory_image = image,
          .wield_image = cat(image, "^[transformFY^[transformR90"),
          .wield_scale = Vec{1.5, 1.5, 1},
          .stack_max = 1,
          .sounds = {.breaks = {"default_tool_breaks"}},
          .on_place = cast,
          .on_secondary_use = cast,
          .fields = {why_in_vain(why_not_cast), casts_at(throw_speed * slowed), kyr_util::_kyr_uses(uses),
              _kyr_toollike_wield(true), _tt_help(S("Catches fish in water")),
              _doc_items_longdesc(S("Fishing rods can be used to catch fish.")),
              _doc_items_usagehelp(S("Rightclick to launch the bobber. When it sinks right-click again to reel in an "
                                     "item. Who knows what you're going to catch?"))},
      });
  const Properties bobber{
      .collides_with_objects = false,
      .pointable = false,
      .visual = Visual::sprite,
      .visual_size = Vec{0.5, 0.5, 0.5},
      .textures = {"kyr_fishing_bobber.png"},
  };
  Properties in_flight = bobber, afloat = bobber;
  // The flying bobber must hit the ground to come to rest, so it alone is physical.
  in_flight.physical = true;
  in_flight.collision_box = Box{-0.1, -0.1, -0.1, 0.1, 0.1, 0.1};
  afloat.collision_box = Box{0, 0, 0, 0, 0, 0};
  // A floating bobber isn't stored with the map, so none turns up later without its player.
  afloat.saved = false;
  // Liquids don't stop a projectile as solid nodes do, so they are named here; otherwise settle()
  // would never see water.
  wex_projectile::register_(flying,
      EntityDef{
          .properties = in_flight,
          .fields = {objtype(fishing),
              wex_projectile::_wex_projectile({
                  .behaviors = {wex_projectile::collides_with_solids},
                  .collides_with = {"group:liquid"},
                  .survive_collision = true,
                  .on_collide_with_solid = settle,
              })},
      });
  kyr_throwing::register_throwable_object(thrown, flying, 5);
  caption_sound(bite_sound, S("Something bites!"));
  caption_sound(landing_sound, S("Your bobber lies on the ground: pull it in."));
  for (const Name sound : {bite_sound, landing_sound}) await_sound(sound);
  register_entity(floating, EntityDef{.properties = afloat, .on_step = swim, .fields = {objtype(fishing)}});

  for (const Fish& fish : kinds) register_fish(fish);
  constexpr Name k = "kyr_core:stick", s = "kyr_mobitems:string";
  // The second recipe mirrors the first, so the rod can be laid out leaning either way: three
  // sticks and two strings.
  register_shaped(rod, {{"", "", k}, {"", k, s}, {k, "", s}});
  register_shaped(rod, {{k, "", ""}, {s, k, ""}, {s, "", k}});
  register_fuel("group:fishing_rod", 15);
  on_leave.add(remove_bobbers);
  on_die.add(remove_bobbers);
  // The empty answers let the meal go on as usual; the effects only come on top of it.
  on_eat.add([](double, const ItemStack&, ItemStack&, Object user, const Pointed&, const ItemStack& eaten) {
    if (eaten.name != "kyr_fishing:pufferfish_raw") return Answer();
    kyr_potions::give_effect_by_level("poison", user, 3, 60);
    kyr_potions::give_effect_by_level("nausea", user, 2, 20);
    return Answer();
  });
}

const Module module{"kyr_fishing",
    {
        .needs = {"kyr_enchanting", "kyr_experience", "kyr_hunger", "kyr_loot", "kyr_luck", "kyr_potions",
            "kyr_throwing", "kyr_util", "wex_projectile", "kyr_achievements", "tt"},
    },
    load};

}  // namespace
}  // namespace tarnwick::kyr_fishing
