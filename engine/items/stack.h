// A stack of items: so many of one name, worn alike, with what they remember.
#pragma once
#include <string>
#include <string_view>
#include "engine/base/metadata.h"
#include "engine/defs/item_def.h"

namespace engine {

// A value: copies are independent. Without items or name it is the empty stack, and all empty stacks are equal.
class ItemStack {
 public:
  Name name;
  int count = 0;
  int wear = 0;  // 0 = new, up to 65535

  ItemStack() : name(Name()) {}
  ItemStack(Name name, int count = 1, int wear = 0) : name(resolve(name)), count(count), wear(wear) {}
  template <class T>
  requires std::is_convertible_v<const T&, std::string_view> ItemStack(const T& item_string)
      : ItemStack(read(item_string)) {}  // any text: "kyr_core:stick 2"
  // Reads what to_text wrote, too. The empty stack when it makes no sense.
  static ItemStack read(std::string_view item_string);
  std::string to_text() const;  // "" when empty
  ItemStack(const ItemStack& other)
      : name(other.name), count(other.count), wear(other.wear), meta_(other.meta_ ? copy_meta(other) : nullptr) {}
  ItemStack(ItemStack&& other) noexcept
      : name(other.name), count(other.count), wear(other.wear), meta_(std::exchange(other.meta_, nullptr)) {}
  ItemStack& operator=(ItemStack other) noexcept {
    name = other.name;
    count = other.count;
    wear = other.wear;
    std::swap(meta_, other.meta_);
    return *this;
  }
  ~ItemStack() {
    if (meta_) free_meta();
  }

  bool empty() const { return count <= 0 || name.empty(); }
  void clear() { *this = {}; }
  const Metadata& meta() const;  // description, inventory_image, palette_index and the modules' own
  Metadata& meta();
  bool has_meta() const;
  friend bool operator==(const ItemStack& a, const ItemStack& b);
  bool same_kind(const ItemStack& other) const;  // equal but for the count: they can share a slot

  const ItemDef& def() const { return item_def(name); }
  bool known() const { return find_item(name); }
  int stack_max() const;
  int free_space() const;
  std::string description() const;  // that of the metadata before the definition's
  std::string short_description() const;

  ItemStack take(int n = 1);  // what was there of them; they are gone from this one
  ItemStack peek(int n = 1) const;
  ItemStack add(ItemStack other);               // the rest that didn't fit or isn't of the same kind
  bool fits(const ItemStack& other) const;      // whole
  void rename(Name to) { name = resolve(to); }  // keeps count, wear and metadata

  // Own ones, else the definition's, else the hand's; valid until the game ends.
  const ToolCaps& tool_caps() const;
  void set_tool_caps(const ToolCaps* caps);  // nullptr: the definition's again
  // So many uses of a tool that lasts `uses`; it breaks (becomes empty) at exactly the last one. 0 uses = lasts for
  // ever. "Three uses out of 326" is wear_by_uses(326, 3).
  void wear_by_uses(int uses, int times = 1);
  void add_wear(int amount);  // above 65535 the stack becomes empty

 private:
  static Metadata* copy_meta(const ItemStack& other);
  void free_meta();
  Metadata* meta_ = nullptr;
};

// What a handler gives back: a stack that replaces the one it got, or nothing.
class Answer {
 public:
  Answer() = default;
  Answer(ItemStack stack) : given_(true), stack_(std::move(stack)) {}
  explicit operator bool() const { return given_; }
  const ItemStack& operator*() const { return stack_; }
  const ItemStack* operator->() const { return &stack_; }

 private:
  bool given_ = false;
  ItemStack stack_;
};

// How long an item needs for a node, and what it loses by it: hand this to add_wear().
struct DigParams {
  bool diggable = false;
  double time = 0;
  int wear = 0;
  Name group{};
};
DigParams dig_params(const Groups& groups, const ToolCaps& caps, int present_wear = 0);
// The damage of one punch with these capabilities, its fractions kept.
double punch_damage(const Groups& armor, const ToolCaps& caps, std::optional<double> since_last);

// The items that a node leaves when dug with a tool, "" = by hand. Drawn anew each time.
std::vector<ItemStack> node_drops(const Node& node, Name tool = {});
std::vector<ItemStack> node_drops(const Node& node, Name tool, const Drop& instead);

}  // namespace engine
