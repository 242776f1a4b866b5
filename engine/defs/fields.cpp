/*
 * Changes the two stores of typed fields: the list on a definition, rebuilt to drop a field, and
 * the map in a living record, keyed by the number of the name.
 */
#include "engine/defs/fields.h"
#include <stdexcept>

namespace engine {

void wrong_type(Name name) { throw std::logic_error(name.str() + " holds a value of another type than its key"); }

void Fields::set(FieldValue value) {
  // Lookup takes the first match, so an old value left in would hide the new one.
  remove(value.name);
  add(value);
}
void Fields::remove(Name name) {
  Fields others{};
  for (const FieldValue& v : *this)
    if (v.name != name) others.add(v);
  *this = others;
}

void Record::set(Name name, double number) { values_[name.number()] = {{name, number, nullptr}, {}}; }
void Record::set(Name name, std::any value) {
  Own& own = values_[name.number()];
  own.value = std::move(value);
  own.name = name;
  own.number = 0;
  // Map nodes stay where they are, so this pointer into the same entry holds until removal.
  own.other = &own.value;
}
void Record::remove(Name name) { values_.erase(name.number()); }
const FieldValue* Record::find(Name name) const {
  const auto found = values_.find(name.number());
  return found == values_.end() ? nullptr : &found->second;
}
double& Record::number(Name name) {
  if (!find(name)) set(name, 0.0);
  return values_[name.number()].number;
}
// For a number this any is empty, which get() reports as a wrong type.
std::any* Record::place(Name name) {
  const auto found = values_.find(name.number());
  return found == values_.end() ? nullptr : &found->second.value;
}

}  // namespace engine
