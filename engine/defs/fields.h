// The open part of records: fields that modules add, typed by their keys.
#pragma once
#include <any>
#include <map>
#include <optional>
#include <string>
#include <type_traits>
#include "engine/base/list.h"
#include "engine/base/name.h"

namespace engine {

// A number or flag, else anything that copies. Numbers and flags are one kind, so that what was read from a file
// under the text "_kyr_hardness" is what the typed key finds.
struct FieldValue {
  Name name;
  double number;
  const std::any* other;
};

[[noreturn]] void wrong_type(Name name);

template <class T> struct Field {
  static constexpr bool is_number = std::is_arithmetic_v<T>;
  // Reading gives the value or nothing; an absent flag is false.
  using Found =
      std::conditional_t<std::is_same_v<T, bool>, bool, std::conditional_t<is_number, std::optional<T>, const T*>>;

  Name name;

  FieldValue operator()(T value) const noexcept {
    if constexpr (is_number) return {name, static_cast<double>(value), nullptr};
    else return {name, 0, keep(std::any(std::move(value)))};
  }
  Found read(const FieldValue* v) const {
    if (!v) return {};
    if (is_number == (v->other != nullptr)) wrong_type(name);
    if constexpr (is_number) return static_cast<T>(v->number);
    else if (const T* value = std::any_cast<T>(v->other)) return value;
    else wrong_type(name);
  }
};

// Those of a definition.
struct Fields : List<FieldValue> {
  using List::List;
  template <class T> typename Field<T>::Found operator[](const Field<T>& key) const { return key.read(find(key.name)); }
  const FieldValue* find(Name name) const {
    for (const FieldValue& v : *this)
      if (v.name == name) return &v;
    return nullptr;
  }
  bool has(Name name) const { return find(name); }
  void set(FieldValue value);
  void remove(Name name);
};

// Those of something that lives and changes: an entity, a player.
class Record {
 public:
  Record() = default;
  Record(const Record&) = delete;
  template <class T> typename Field<T>::Found operator[](const Field<T>& key) const { return key.read(find(key.name)); }
  template <class T> void set(const Field<T>& key, std::type_identity_t<T> value) {
    if constexpr (Field<T>::is_number) set(key.name, static_cast<double>(value));
    else set(key.name, std::any(std::move(value)));
  }
  // The value itself, made by T() at first: state that changes in place. Valid until it is set or removed; a number, 0
  // at first, also when it is set.
  template <class T>
  requires(!Field<T>::is_number) T& get(const Field<T>& key) {
    if (!find(key.name)) set(key.name, std::any(T()));
    T* value = std::any_cast<T>(place(key.name));
    if (!value) wrong_type(key.name);
    return *value;
  }
  template <class T>
  requires(Field<T>::is_number) double& get(const Field<T>& key) { return number(key.name); }
  void set(Name name, double number);
  void set(Name name, std::any value);
  void remove(Name name);
  void clear() { values_.clear(); }
  const FieldValue* find(Name name) const;
  template <class F> void each(F f) const {
    for (const auto& [_, own] : values_) f(static_cast<const FieldValue&>(own));
  }

 private:
  std::any* place(Name name);
  double& number(Name name);
  struct Own : FieldValue {
    std::any value;
  };
  std::map<std::uint64_t, Own> values_;
};

}  // namespace engine
