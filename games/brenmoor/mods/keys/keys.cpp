// keys.cpp: the owner of a lock makes keys for it out of skeleton keys.
#include "default/default.h"
#include "engine/base/secret.h"

namespace brenmoor::keys {
namespace {

constexpr Name skeleton_key = "keys:skeleton_key", key = "keys:key", gold = "default:gold_ingot";

std::string new_secret() {
  std::string secret;
  const std::uint64_t bits = secret_bits();
  // Takes four bits at a time, lowest first, so 64 bits fill exactly 16 hex digits. Multiplication
  // binds before the shift and the shift before the mask.
  for (int i = 0; i < 16; ++i) secret += "0123456789abcdef"[bits >> 4 * i & 15];
  return secret;
}

// Offers the lock a fresh secret, but writes the one the lock returns into the key. A lock that
// already has a secret can thus answer with that, and its older keys go on fitting.
Answer cut_key(ItemStack& stack, Object user, const Pointed& pointed) {
  if (pointed.kind != Pointed::node) return {};
  const ItemDef& lock = def_at(pointed.under);
  const SkeletonKeyHandler* fit = lock.fields[on_skeleton_key_use];
  const std::optional<Lock> known = fit ? (*fit)(pointed.under, user, new_secret()) : std::nullopt;
  // No handler, or a refusal by it, ends here before any skeleton key is used up.
  if (!known) return {};
  ItemStack made(key);
  made.meta().set("secret", known->secret);
  made.meta().set("description", S("Key to @1's @2", user.name(), lock.description));
  stack.take();
  // The last skeleton key is replaced in the hand by the new key. Otherwise the rest stays there
  // and the key goes to the inventory or to the ground.
  if (stack.empty()) return made;
  give_or_drop(user, user.pos(), made);
  return stack;
}

Answer use_key(ItemStack& stack, Object user, const Pointed& pointed) {
  // The node's own click goes first; the key handler runs only if that gives no answer.
  if (const Answer clicked = default_::click_pointed_node(stack, user, pointed)) return clicked;
  if (pointed.kind != Pointed::node) return {};
  if (const auto* use = def_at(pointed.under).fields[on_key_use]) (*use)(pointed.under, user);
  return {};
}

void load() {
  register_craftitem(skeleton_key,
      ItemDef{
          .description = S("Skeleton Key"),
          .inventory_image = "keys_key_skeleton.png",
          .on_use = cut_key,
      });
  register_craftitem(key,
      ItemDef{
          .description = S("Key"),
          .groups = {{"key", 1}, {"not_in_creative_inventory", 1}},
          .inventory_image = "keys_key.png",
          .on_place = use_key,
      });
  register_shaped(skeleton_key, {{gold}});
  // Either kind melts back into the one ingot that a skeleton key costs.
  register_cooking(gold, key, 5);
  register_cooking(gold, skeleton_key, 5);
  register_alias("default:key", key);
  register_alias("default:skeleton_key", skeleton_key);
}

const Module module{"keys", {.needs = {"default"}}, load};

}  // namespace
}  // namespace brenmoor::keys
