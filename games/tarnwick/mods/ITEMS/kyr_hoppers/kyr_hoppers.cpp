// kyr_hoppers.cpp: items that move on their own, one at a time:
// from above into the hopper, and out where its spout points.
#include "kyr_hoppers/kyr_hoppers.h"
#include "doc/doc.h"
#include "corvels/corvels.h"
#include "kyr_entity_invs/kyr_entity_invs.h"
#include "kyr_formspec/kyr_formspec.h"
#include "kyr_minecarts/kyr_minecarts.h"
#include "kyr_sounds/kyr_sounds.h"
#include "kyr_util/containers.h"
#include "screwdriver/screwdriver.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_hoppers {
namespace {

constexpr Name hopper = "kyr_hoppers:hopper", side_hopper = "kyr_hoppers:hopper_side";
// Held by hoppers that are switched on. Through it act finds out whether the node at its spout is
// one that has to move first.
constexpr Field<Handler<void(Pos, const Node&, int, int)>> _kyr_hopper_act{"_kyr_hopper_act"};
constexpr Name chest_boat = "kyr_boats:chest_boat";

struct State {
  kyr_util::Logger log = kyr_util::make_kyr_logger("kyr_logging_hoppers", "[Hoppers]");
};
PerGame<State> state;

// For the log, when the setting asks for it.
template <class... P> void note(const P&... parts) {
  // The text is put together only when logging is on, but the arguments are evaluated at the call
  // either way.
  if (state->log.enabled()) state->log(cat(parts...));
}

// Group value 1 is the upright hopper. For the side hopper the byte picks the direction: 0 is -x,
// 1 is +z, 2 is +x, 3 is -z. A byte of 4 or more has no target, and act then only pulls.
std::optional<Pos> spout(Pos pos, const Node& node) {
  if (group(node, "hopper") == 1) return pos.below();
  constexpr Pos sides[] = {{-1, 0, 0}, {0, 0, 1}, {1, 0, 0}, {0, 0, -1}};
  return node.byte < 4 ? std::optional(pos + sides[node.byte]) : std::nullopt;
}

// Each hopper moves once a second, however it is reached: its timer runs meanwhile. The one that it fills moves first.
void act(Pos pos, const Node& node, int objects, int around) {
  if (timer_at(pos)) return;
  // Must start before the next hopper is called: in a ring of hoppers the call comes back here,
  // finds the timer running and ends.
  start_timer(pos, 1);
  // Asked before the next hopper acts, because that one may fill this hopper. A side hopper that
  // began empty does not pass such an item on in the same turn.
  const bool had_nothing = node.name == side_hopper && inventory(pos).empty("main");
  if (const auto target = spout(pos, node)) {
    const Node next = get_node(*target);
    if (const auto* its_act = item_def(next).fields[_kyr_hopper_act]) (*its_act)(*target, next, objects, around);
    // Pushing comes after the target has had its chance to make room, and before pulling, so what
    // is pulled from above below this point stays here until a later turn.
    if (!had_nothing) kyr_util::hopper_push(pos, *target);
  }
  kyr_util::hopper_pull(pos, pos.above());
}

// Half beside the hopper, with nothing under its middle that is as high: a field is lower. Those that have joined lie a
// little above the rim.
bool hangs_on_rim(Object item, Pos hopper) {
  // Heights count from the hopper's middle, so the rim is at 0.5 and the item's bottom may lie
  // between 0.499 and 0.75. Sideways the item's half width is added: one with x1 = 0.25 still
  // touches the rim when its middle is less than 0.75 away.
  constexpr double rim = 0.5, touch = 0.001, joined = 0.25;
  constexpr Box middle{-touch, 0, -touch, touch, touch, touch};
  const Box box = item.collision_box();
  const Vec from = item.pos() - Vec(hopper);
  const double bottom = from.y + box.y0;
  return bottom > rim - touch && bottom < rim + joined && std::max(std::abs(from.x), std::abs(from.z)) < rim + box.x1 &&
         !can_stand(hopper + Vec{from.x, rim, from.z}, middle);
}

// In the bowl, above it on something lower than a block, or between the walls, where it lay before the hopper came.
bool lies_inside(Object item, Pos hopper) {
  // Reaches from the hopper's bottom at -0.5 to the top of the node above at 1.5, measured at the
  // item's underside for the upper limit.
  const Vec from = item.pos() - Vec(hopper);
  return std::abs(from.x) <= 0.5 && std::abs(from.z) <= 0.5 && from.y >= -0.5 && from.y + item.collision_box().y0 < 1.5;
}

void pick_up(Pos pos) {
  const ItemDef* above = find_item(get_node(pos.above()).name);
  // A container above is left to act, which pulls from it; an unknown node above stops the search
  // as well.
  if (!above || above->groups["container"]) return;
  for (Object object : objects_near(Vec(pos), 2)) {
    const std::string* held = object[item_entity::itemstring];
    if (!held || held->empty() || object[kyr_util::_removed]) continue;
    const ItemStack stack = ItemStack::read(*held);
    if (!lies_inside(object, pos) && !hangs_on_rim(object, pos)) continue;
    // A dropped stack goes in whole or stays where it is. Room is asked for anew each time, since
    // the item before may have used it up.
    if (stack.empty() || !inventory(pos).has_room("main", stack)) continue;
    inventory(pos).add("main", stack);
    // Emptied before removal, so that anything that still comes upon the object sees an empty
    // itemstring and skips it, as the check above does. Otherwise the items could be taken twice.
    object.set(item_entity::itemstring, "");
    object.remove();
  }
}

// One item from the first slot that the other one takes. True when one moved.
bool move_first(Inventory& from, Inventory& to) {
  for (int slot = 1; slot <= from.size("main"); ++slot) {
    const ItemStack& stack = from.at("main", slot);
    if (stack.empty()) continue;
    // Serves the log alone; move_item decides for itself whether the item goes over.
    const bool has_room = to.has_room("main", stack.peek());
    note("Slot ", slot, ": ", stack.name, ", count ", stack.count, " of ", stack.stack_max(), ", room: ", has_room);
    if (kyr_util::move_item(from, "main", slot, to, "main")) return true;
  }
  return false;
}

// What a cart carries, when it is time for the hopper to try it again in this direction.
Inventory* cargo(Object cart, Pos hopper, const char* timer) {
  if (!kyr_util::metadata_last_act(meta(hopper), timer, 1)) return nullptr;
  Inventory* carried = kyr_util::get_inventory(cart, true);
  if (!carried) note("No inventory in ", cart.entity_name());
  return carried;
}

void push_into_minecart(Object cart, Pos hopper) {
  Inventory* carried = cargo(cart, hopper, "hopper_push_timer");
  if (!carried) return;
  note("Pushing into ", cart.entity_name(), ", slots: ", carried->size("main"));
  move_first(inventory(hopper), *carried);
}

void exchange(Pos pos, Object cart, bool pulls) {
  // Needed because the disabled nodes keep the cart callbacks of the enabled ones, so a passing
  // cart still calls them.
  if (node_name(pos).str().ends_with("_disabled")) return;
  if (pulls) pull_from_minecart(cart, pos);
  else push_into_minecart(cart, pos);
}

void serve_carts(Pos pos) {
  note("Looking for carts around ", pos);
  // A radius of 3 covers the farthest match: a boat 1.5 off on both axes and 1.8 lower is about
  // 2.8 away.
  for (Object object : objects_near(Vec(pos), 3)) {
    const Name name = object.entity_name();
    if (name != "kyr_minecarts:hopper_minecart" && name != "kyr_minecarts:chest_minecart" && name != chest_boat)
      continue;
    const Vec from = object.pos() - Vec(pos);
    // A boat does not sit at a whole height, so it is rounded: at y 10.35, floor(11.15) = 11 is
    // one above a hopper at 10. Carts are compared as they are and must be exactly one higher or
    // lower.
    const double height = name == chest_boat ? std::floor(object.pos().y + 0.8) - pos.y : from.y;
    const bool near = std::abs(from.x) <= 1.5 && std::abs(from.z) <= 1.5;
    note("Found ", name, " at ", object.pos(), near ? ", near enough" : ", too far away");
    if (near && std::abs(height) == 1) exchange(pos, object, height > 0);
  }
}

// Carts that carry items are served while they are near, from the moment they come to a rail beside the hopper.
using kyr_minecarts::CartData;
// Passes over carts without an entity or without the container group. For the others it adds the
// watch that cart_left takes away again, and makes the first exchange at once.
void begin(Pos pos, Object cart, CartData& record, bool pulls) {
  const Groups* kinds = cart ? cart[kyr_minecarts::groups] : nullptr;
  if (!kinds || !(*kinds)["container"]) return;
  kyr_minecarts::add_node_watch(record, pos);
  exchange(pos, cart, pulls);
}
void cart_above(Pos pos, Object cart, Pos, Pos, CartData& record) { begin(pos, cart, record, true); }
void cart_below(Pos pos, Object cart, Pos, Pos, CartData& record) { begin(pos, cart, record, false); }
void cart_beside(Pos pos, Object cart, Pos, Pos rail, CartData& record) {
  // A rail beside the hopper counts only where the spout points. A hopper without a target matches
  // no rail.
  if (spout(pos, get_node(pos)) == rail) begin(pos, cart, record, false);
}
void cart_left(Pos pos, Object, Pos, Pos, CartData& record) { kyr_minecarts::remove_node_watch(record, pos); }

// False when the cart has no entity, no position, or is more than 1.5 away. A cart higher than the
// hopper is pulled from, others are pushed into, except that a side hopper leaves a lower one
// alone here.
bool serve(Pos pos, Object cart, double, CartData& record) {
  const bool upright = group(get_node(pos), "hopper") == 1;
  if (!cart) {
    if (upright) log_warning("[kyr_hoppers] The cart #", record.uuid, " has no entity");
    return false;
  }
  const auto there = kyr_minecarts::get_cart_position(record);
  if (!there || distance(*there, Vec(pos)) > 1.5) return false;
  const double height = there->y - pos.y;
  if (upright || height >= 0) exchange(pos, cart, height > 0);
  return true;
}

Answer place_hopper(ItemStack& stack, Object placer, const Pointed& pointed) {
  if (!find_item(get_node(pointed.under).name)) return stack;
  if (const Answer clicked = kyr_util::call_on_rightclick(stack, placer, pointed)) return clicked;
  // Points from the placer's side into the clicked node, so that is where the spout will lead. A
  // click on a floor or ceiling has neither x nor z and keeps the upright hopper.
  const Pos way = pointed.under - pointed.above;
  ItemStack chosen = stack;
  Byte byte = 0;
  if (way.x || way.z) {
    chosen.rename(side_hopper);
    // Matches the order in spout: x of -1 and 1 gives 0 and 2, z of 1 and -1 gives 1 and 3.
    byte = way.x ? 1 + way.x : 2 - way.z;
  }
  ItemStack rest = place_node(chosen, placer, pointed, byte).stack;
  // The rest may carry the side hopper's name and gets the item's own name back; an empty stack is
  // not given one.
  if (!rest.empty()) rest.rename(hopper);
  return rest;
}

// The listring pair lets a shift-click move items between the hopper and the player's inventory.
std::string form() {
  using namespace kyr_formspec;
  return cat(container_form(S("Hopper"), 8.175), slots("context", "main", 2.875, 0.75, 5, 1), player_slots(8.175),
      "listring[context;main]listring[current_player;main]");
}

// With power, or without it, the hopper becomes another node.
using Change = Handler<void(Pos, const Node&, const corvel::Rule&)>;
Change becomes(Name node) {
  // swap_node leaves the metadata in place, so the five slots keep their items; set_node would
  // clear them.
  return [node](Pos pos) { swap_node(pos, {node}); };
}
// Takes one handler for power arriving and one for power going. An enabled hopper fills in the
// first, a disabled one the second, so each reacts just to the change that concerns it.
FieldValue reacts(Change to_power, Change to_its_end) {
  const corvel::Effector effector{.action_on = to_power, .action_off = to_its_end, .action_change = {}, .rules = {}};
  return corvel::corvels({.effector = effector});
}

void register_hopper(Name name, Text description, ItemDef def) {
  const Name disabled = cat(name, "_disabled");
  kyr_util::keep_given_name(def);
  // Copied before the act handler and the reaction to power are added. The disabled node therefore
  // has no _kyr_hopper_act, and a hopper that points at it does not set it moving.
  ItemDef idle = def;
  def.description = description;
  def.fields.add(_kyr_hopper_act(act));
  def.fields.add(reacts(becomes(disabled), {}));
  register_node(name, def);
  idle.description = name == hopper ? S("Disabled Hopper") : S("Disabled Side Hopper");
  idle.inventory_image = {};
  idle.on_place = {};
  // Uses set here and for the doc entry below, as the side hopper's definition already carries
  // both.
  idle.groups.set("not_in_creative_inventory", 1);
  for (const Name help : {"_tt_help", "_doc_items_longdesc", "_doc_items_usagehelp"}) idle.fields.remove(help);
  idle.fields.set(_doc_items_create_entry(false));
  idle.fields.add(reacts({}, becomes(name)));
  register_node(disabled, idle);
}

constexpr const char* longdesc =
    "Hoppers are containers with 5 inventory slots. They collect dropped items from above, take items from a container "
    "above and attempt to put their items into an adjacent container. Hoppers can go either downwards or sideways. "
    "Hoppers interact with chests, droppers, dispensers, shulker boxes, furnaces and hoppers.\n\n"
    "Hoppers interact with containers the following way:\n"
    "• Furnaces: Hoppers from above will put items into the source slot. Hoppers from below take items from the output "
    "slot. They also take items from the fuel slot when they can't be used as a fuel. Sideway hoppers which point to "
    "the furnace put items into the fuel slot\n"
    "• Ender chests: No interaction.\n"
    "• Other containers: Normal interaction.\n\n"
    "Hoppers can be disabled when supplied with redstone power. Disabled hoppers don't move items.";
constexpr const char* usagehelp =
    "To place a hopper vertically, place it on the floor or a ceiling. To place it "
    "sideways, place it at the side of a block. Use the hopper to access its inventory.";

// Both kinds have a funnel; only the spout lies elsewhere.
void shape(ItemDef& def, const Box& spout) {
  const Box funnel{-0.5, 0, -0.5, 0.5, 0.5, 0.5}, neck{-0.3, -0.3, -0.3, 0.3, 0, 0.3};
  def.node_box = {
      {-0.5, 0, -0.5, 0.5, 0.1, 0.5},
      {-0.5, 0.1, -0.5, -0.4, 0.5, 0.5},
      {0.4, 0.1, -0.5, 0.5, 0.5, 0.5},
      {-0.4, 0.1, -0.5, 0.4, 0.5, -0.4},
      {-0.4, 0.1, 0.4, 0.4, 0.5, 0.5},
      neck,
      spout,
  };
  def.selection_box = {funnel, neck, spout};
}

// Holds what both kinds share. The drop is the upright hopper's item, so side hoppers and disabled
// ones give that one back too.
ItemDef any_hopper() {
  ItemDef def{
      .sounds = kyr_sounds::node_sound_metal_defaults(),
      .draw = Draw::boxes,
      .tiles = {"kyr_hoppers_hopper_inside.png^kyr_hoppers_hopper_top.png", "kyr_hoppers_hopper_outside.png"},
      .light_passes = true,
      .ground_content = false,
      .drop = hopper,
      .on_construct =
          [](Pos pos) {
            // The form is stored with each hopper when it is built, so a later change to form does
            // not reach hoppers that already stand.
            meta(pos).set("formspec", form());
            inventory(pos).set_size("main", 5);
          },
      .after_dig = [](Pos pos, const Node&, const OldMeta& old) { kyr_util::scatter(pos, old, {"main"}); },
      .fields = {_kyr_hardness(3), _kyr_blast_resistance(4.8),
          on_blast([](Pos pos, double, bool drops) { kyr_util::blow_up(pos, drops, {"main"}); })},
  };
  kyr_util::guard_container(def, "kyr_hoppers");
  return def;
}

ItemDef upright_hopper() {
  ItemDef def = any_hopper();
  shape(def, {-0.1, -0.5, -0.1, 0.1, -0.3, 0.1});
  def.groups = {{"pickaxey", 1}, {"container", 2}, {"deco_block", 1}, {"hopper", 1}};
  def.inventory_image = "kyr_hoppers_item.png";
  def.wield_image = "kyr_hoppers_item.png";
  def.on_place = place_hopper;
  // The field names say where the hopper is as seen from the cart, the functions where the cart is
  // as seen from the hopper: "enter_below" goes with cart_above.
  for (const FieldValue& field : Fields{
           kyr_minecarts::_kyr_minecarts_on_enter_below(cart_above),
           kyr_minecarts::_kyr_minecarts_on_enter_above(cart_below),
           kyr_minecarts::_kyr_minecarts_on_leave_above(cart_left),
           kyr_minecarts::_kyr_minecarts_node_on_step(serve),
           _tt_help(cat(S("5 inventory slots"), "\n", S("Collects items from above, moves items to container below"),
               "\n", S("Can be disabled with redstone power"))),
           _doc_items_longdesc(S(longdesc)),
           _doc_items_usagehelp(S(usagehelp)),
       })
    def.fields.add(field);
  return def;
}

ItemDef sideways_hopper() {
  ItemDef def = any_hopper();
  // The spout reaches to -x, which is the direction that byte 0 has in spout. Facing turns the
  // drawn box along with the byte.
  shape(def, {-0.5, -0.3, -0.1, 0.1, -0.1, 0.1});
  def.groups = {{"pickaxey", 1}, {"container", 2}, {"not_in_creative_inventory", 1}, {"hopper", 2}};
  def.byte_kind = ByteKind::facing;
  // There is no callback for a cart underneath, as this spout does not lead down.
  for (const FieldValue& field : Fields{
           kyr_minecarts::_kyr_minecarts_on_enter_below(cart_above),
           kyr_minecarts::_kyr_minecarts_on_leave_below(cart_left),
           kyr_minecarts::_kyr_minecarts_on_enter_side(cart_beside),
           kyr_minecarts::_kyr_minecarts_on_leave_side(cart_left),
           kyr_minecarts::_kyr_minecarts_node_on_step(serve),
           on_rotate(screwdriver::rotate_simple),
           _doc_items_create_entry(false),
       })
    def.fields.add(field);
  return def;
}

void load() {
  register_hopper(hopper, S("Hopper"), upright_hopper());
  register_hopper(side_hopper, S("Side Hopper"), sideways_hopper());
  doc::add_entry_alias("nodes", hopper, "nodes", side_hopper);

  const List<Name> both{hopper, side_hopper};
  // The periodic actions name the enabled nodes, so disabled hoppers neither suck in items nor
  // start a move.
  register_periodic({
      .label = "Hoppers pull from minecart hoppers",
      .nodes = both,
      .interval = 0.5,
      .action = serve_carts,
  });
  register_periodic({.label = "Hoppers suck in dropped items", .nodes = both, .interval = 1, .action = pick_up});
  // Hoppers are in the container group themselves, so a hopper whose only neighbour is another
  // hopper is reached too. Being reached both here and through a chain does no double work,
  // because act checks its timer.
  register_periodic({
      .label = "Hopper/container item exchange",
      .nodes = {hopper},
      .neighbours = {"group:container"},
      .interval = 1,
      .action = act,
  });
  register_periodic({
      .label = "Side-hopper/container item exchange",
      .nodes = {side_hopper},
      .neighbours = {"group:container"},
      .interval = 1,
      .action = act,
  });
  // Renews the stored form of standing hoppers, disabled ones included, since they share the
  // group. Such an action runs once under its name, so another change to the form needs a new
  // name.
  register_load_action({
      .name = "kyr_hoppers:update_formspec_0_60_0",
      .label = "Update hopper formspecs (0.60.0)",
      .nodes = {"group:hopper"},
      .action = [](Pos pos) { meta(pos).set("formspec", form()); },
  });
  constexpr Name i = "kyr_core:iron_ingot";
  register_shaped(hopper, {{i, "", i}, {i, "kyr_chests:chest", i}, {"", i, ""}});
  register_alias("kyr_hoppers:hopper_item", hopper);
}

const Module module{"kyr_hoppers",
    {
        .needs = {"corvels", "kyr_entity_invs", "kyr_formspec", "kyr_minecarts", "kyr_sounds", "kyr_util", "doc",
            "screwdriver"},
    },
    load};

}  // namespace

// Moves at most one item and returns true if it did. False also covers a call that comes too early
// and a cart without an inventory.
bool pull_from_minecart(Object cart, Pos hopper) {
  Inventory* carried = cargo(cart, hopper, "hopper_pull_timer");
  if (!carried) return false;
  note("Pulling from ", cart.entity_name(), ", slots: ", carried->size("main"));
  return move_first(*carried, inventory(hopper));
}

}  // namespace tarnwick::kyr_hoppers
