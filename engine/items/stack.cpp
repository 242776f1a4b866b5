#include "engine/items/stack.h"
#include <algorithm>
#include "engine/base/text.h"
#include "engine/base/value.h"

namespace engine {
namespace {

const Metadata& no_meta() {
  static const Metadata none;
  return none;
}

// The next part of an item string: up to a blank, or a whole quoted text.
std::string next_part(std::string_view& rest) {
  rest = rest.substr(std::min(rest.size(), rest.find_first_not_of(' ')));
  std::size_t end = rest.find(' ');
  if (rest.starts_with('"')) {
    for (end = 1; end < rest.size() && rest[end] != '"'; ++end)
      if (rest[end] == '\\') ++end;
    end = std::min(end + 1, rest.size());
  }
  const std::string_view part = rest.substr(0, end);
  rest.remove_prefix(part.size());
  if (!part.starts_with('"')) return std::string(part);
  return read_json(part).text();
}

int read_amount(std::string_view text, int most) {
  const auto number = read_whole(text);
  return number && *number >= 0 && *number <= most ? static_cast<int>(*number) : -1;
}

}  // namespace

Metadata* ItemStack::copy_meta(const ItemStack& other) {
  if (other.meta_->empty()) return nullptr;
  Metadata* copy = new Metadata;
  copy->assign(other.meta_->fields());
  return copy;
}
void ItemStack::free_meta() { delete meta_; }
const Metadata& ItemStack::meta() const { return meta_ ? *meta_ : no_meta(); }
Metadata& ItemStack::meta() { return meta_ ? *meta_ : *(meta_ = new Metadata); }
bool ItemStack::has_meta() const { return meta_ && !meta_->empty(); }

ItemStack ItemStack::read(std::string_view text) {
  const std::string name = next_part(text);
  if (name.empty() || std::any_of(name.begin(), name.end(), [](unsigned char c) { return c < ' '; })) return {};
  ItemStack stack{Name(name)};
  if (const std::string part = next_part(text); !part.empty()) stack.count = read_amount(part, 1'000'000'000);
  if (const std::string part = next_part(text); !part.empty()) stack.wear = read_amount(part, 65535);
  if (stack.count <= 0 || stack.wear < 0) return {};
  text = trim(text);
  if (const Value table = text.starts_with('{') ? read_json(text) : Value(); table.is_table())
    for (const auto& [key, value] : table.entries()) stack.meta().set(key.text(), value.text());
  else if (!text.empty()) stack.meta().set("", next_part(text));
  return stack;
}

std::string ItemStack::to_text() const {
  if (empty()) return "";
  std::string text = name.str();
  if (text.find_first_of(" \"") != text.npos) text = write_json(text);
  if (count != 1 || wear || has_meta()) text += cat(" ", count);
  if (wear || has_meta()) text += cat(" ", wear);
  if (!has_meta()) return text;
  Value table = Value::table();
  for (const auto& [key, value] : meta_->fields()) table.set(key, value);
  return cat(text, " ", write_json(table));
}

bool operator==(const ItemStack& a, const ItemStack& b) {
  return a.empty() || b.empty() ? a.empty() == b.empty() : a.count == b.count && a.same_kind(b);
}
bool ItemStack::same_kind(const ItemStack& other) const {
  return name == other.name && wear == other.wear && (meta_ || other.meta_ ? meta() == other.meta() : true);
}

int ItemStack::stack_max() const { return def().stack_max; }
int ItemStack::free_space() const { return std::max(0, stack_max() - count); }
std::string ItemStack::description() const {
  if (const std::string& own = meta().text("description"); !own.empty()) return own;
  return known() && !def().description.empty() ? def().description.str() : name.str();
}
std::string ItemStack::short_description() const {
  if (const std::string& own = meta().text("short_description"); !own.empty()) return own;
  if (!def().short_description.empty() && !meta().has("description")) return def().short_description.str();
  const std::string whole = description();
  return whole.substr(0, whole.find('\n'));
}

ItemStack ItemStack::peek(int n) const {
  ItemStack some = *this;
  some.count = std::clamp(n, 0, std::max(0, count));
  return some.empty() ? ItemStack() : some;
}
ItemStack ItemStack::take(int n) {
  ItemStack taken = peek(n);
  count -= taken.count;
  if (empty()) clear();
  return taken;
}
ItemStack ItemStack::add(ItemStack other) {
  if (other.empty()) return {};
  if (empty()) {
    *this = other.take(std::max(1, other.stack_max()));
    return other;
  }
  if (same_kind(other)) count += other.take(free_space()).count;
  return other;
}
bool ItemStack::fits(const ItemStack& other) const {
  return other.empty() ||
         (empty() ? other.count <= other.stack_max() : same_kind(other) && other.count <= free_space());
}

}  // namespace engine
