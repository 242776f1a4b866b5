// A list as it is shown: some of its entries, in order. Positions in what is shown and numbers in the whole list both
// count from 1, and 0 stands for none.
#pragma once
#include <algorithm>
#include <optional>
#include <string>
#include <vector>

namespace engine {

// Keeps the entries in all_ as the source gave them, and in shown_ only their numbers, filtered
// and sorted. filter() arranges the same entries anew, while refresh() fetches them again under
// the same criterion. Pointers from raw_entry() and entry() don't outlive a refresh().
template <class T> class FilteredList {
 public:
  struct Rules {
    std::vector<T> (*source)();
    std::string (*id)(const T&);
    bool (*fits)(const T&, const std::string& criterion);
    bool (*before)(const T&, const T&);
  };
  // Has no rules, so refresh() must not be called on it; give it a list made with rules first.
  FilteredList() = default;
  explicit FilteredList(Rules rules) : rules_(rules) { refresh(); }

  // Without a criterion all are shown.
  void filter(std::optional<std::string> criterion) {
    criterion_ = std::move(criterion);
    arrange();
  }
  void refresh() {
    all_ = rules_.source();
    arrange();
  }

  int size() const { return static_cast<int>(shown_.size()); }
  const std::vector<T>& all() const { return all_; }
  // With shown_ = {3, 1}, raw_index(1) is 3 and position(3) is 1, while position(2) is 0 because
  // entry 2 is filtered out.
  int raw_index(int position) const {
    return position >= 1 && position <= size() ? shown_[static_cast<std::size_t>(position) - 1] : 0;
  }
  int position(int raw) const {
    const auto found = std::ranges::find(shown_, raw);
    return found == shown_.end() ? 0 : static_cast<int>(found - shown_.begin()) + 1;
  }
  const T* raw_entry(int raw) const {
    return raw >= 1 && raw <= static_cast<int>(all_.size()) ? &all_[static_cast<std::size_t>(raw) - 1] : nullptr;
  }
  const T* entry(int position) const { return raw_entry(raw_index(position)); }
  // Searches the hidden entries too. Of several with the same id, the first counts.
  int raw_index_of(const std::string& id) const {
    const auto found = std::ranges::find_if(all_, [&](const T& entry) { return rules_.id(entry) == id; });
    return found == all_.end() ? 0 : static_cast<int>(found - all_.begin()) + 1;
  }

 private:
  void arrange() {
    shown_.clear();
    for (int raw = 1; raw <= static_cast<int>(all_.size()); ++raw)
      if (!criterion_ || rules_.fits(*raw_entry(raw), *criterion_)) shown_.push_back(raw);
    // Entries of which neither comes before the other stay in the order of the source. The rule
    // must be a strict order: false for an entry and itself.
    std::ranges::stable_sort(shown_, [&](int a, int b) { return rules_.before(*raw_entry(a), *raw_entry(b)); });
  }

  Rules rules_{};
  std::vector<T> all_;
  std::vector<int> shown_;
  std::optional<std::string> criterion_;
};

}  // namespace engine
