/*
 * Keeps fields as text and reads them back as text, whole or real numbers. The setters for numbers
 * write digits and go through the one for text; the getters for numbers parse what text() finds.
 * The map exists only while it has a field, so null is the one form of empty. `changed` is raised
 * only when the content differs from before.
 */
#include "engine/base/metadata.h"
#include <charconv>
#include <cmath>
#include <limits>
#include "engine/base/text.h"

namespace engine {

const Metadata::Fields& Metadata::fields() const {
  static const Fields none;
  return fields_ ? *fields_ : none;
}

const std::string& Metadata::text(std::string_view key) const {
  static const std::string none;
  if (!fields_) return none;
  const auto found = fields_->find(key);
  return found == fields_->end() ? none : found->second;
}
bool Metadata::has(std::string_view key) const { return fields_ && fields_->contains(key); }

long long Metadata::whole(std::string_view key) const {
  const std::string& value = text(key);
  if (value.empty()) return 0;
  // Whole numbers are tried first, as a double would round those beyond 53 bits. Other texts lose
  // their fraction: "-2.7" gives -2.
  if (const auto number = read_whole(value)) return *number;
  const double number = real(key);
  // Casting a double outside the range of long long is undefined, so it stops at the ends.
  if (number >= 0x1p63) return std::numeric_limits<long long>::max();
  return number > -0x1p63 ? static_cast<long long>(number) : std::numeric_limits<long long>::min();
}
double Metadata::real(std::string_view key) const {
  const std::string_view value = trim(text(key));
  double number = 0;
  // Without a number in front, `number` stays 0; "12abc" gives 12.
  std::from_chars(value.data(), value.data() + value.size(), number);
  return std::isnan(number) ? 0 : number;
}

void Metadata::set(std::string_view key, std::string_view text) {
  if (text.empty()) {
    if (!has(key)) return;
    fields_->erase(fields_->find(key));
    if (fields_->empty()) delete std::exchange(fields_, nullptr);
  } else {
    if (!fields_) fields_ = new Fields;
    const auto found = fields_->lower_bound(key);
    if (found == fields_->end() || found->first != key) fields_->emplace_hint(found, key, text);
    else if (found->second != text) found->second = text;
    else return;
  }
  changed = true;
}
void Metadata::set(std::string_view key, double number) {
  char text[32];
  // The shortest that reads back the same.
  set(key, std::string_view(text, std::to_chars(text, text + sizeof text, number).ptr));
}
void Metadata::set(std::string_view key, long long number) {
  char text[24];
  set(key, std::string_view(text, std::to_chars(text, text + sizeof text, number).ptr));
}

void Metadata::assign(Fields fields) {
  // Goes before the comparison, so that a field set to "" doesn't count as a change.
  std::erase_if(fields, [](const auto& field) { return field.second.empty(); });
  if (fields == this->fields()) return;
  delete std::exchange(fields_, fields.empty() ? nullptr : new Fields(std::move(fields)));
  changed = true;
}

}  // namespace engine
