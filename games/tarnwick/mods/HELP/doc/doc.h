// The help: entries in categories, what each player has discovered and read of them, and the forms that show them.
#pragma once
#include <any>
#include "tarnwick.h"

namespace tarnwick::doc {

struct Version {
  int MAJOR, MINOR, PATCH;
  const char* STRING;
};
inline constexpr Version VERSION{1, 2, 1, "1.2.1"};

// Where the pages of entries are drawn, in units of the form.
namespace FORMSPEC {
inline constexpr double
    WIDTH = 15,
    HEIGHT = 10.5, ENTRY_START_X = 0, ENTRY_START_Y = 0.5, ENTRY_END_X = WIDTH, ENTRY_END_Y = HEIGHT - 0.5,
    ENTRY_WIDTH = ENTRY_END_X - ENTRY_START_X, ENTRY_HEIGHT = ENTRY_END_Y - ENTRY_START_Y;
}

struct Entry {
  Text name{};
  std::optional<bool> hidden{};  // until the player meets it; not given: as its category
  std::any data{};               // for the category's own way to show it
};
// The elements of an entry's page.
using Builder = Handler<std::string(const std::any& data, const std::string& player)>;

enum class Sorting : std::uint8_t { abc, nosort, custom, function };
struct SortedEntry {
  Name eid;
  const Entry* entry;
};
struct SortingData {
  List<Name> first{};                                                   // custom: these, then all others
  Handler<bool(const SortedEntry&, const SortedEntry&)> goes_before{};  // function: else they are sorted by their names
};
struct Category {
  Text name{}, description{};
  Builder build_formspec{};
  bool hide_entries_by_default = false;
  Sorting sorting = Sorting::abc;
  SortingData sorting_data{};
};
bool add_category(Name id, const Category& category);        // false: there is one already
bool add_entry(Name category, Name id, const Entry& entry);  // false: there is no such category
// The alias opens the given entry everywhere.
void add_entry_alias(Name category, Name id, Name alias_category, Name alias);
void set_category_order(const std::vector<Name>& categories);

bool entry_exists(Name category, Name id);
const Category* get_category_definition(Name category);
const Entry* get_entry_definition(Name category, Name id);
int get_category_count();
int get_entry_count(Name category);

// What a player has seen. No effect without an entry, or for somebody who has never joined.
void mark_entry_as_viewed(const std::string& player, Name category, Name id);
void mark_entry_as_revealed(const std::string& player, Name category, Name id);  // from now on it can be read
void mark_all_entries_as_revealed(const std::string& player);
bool entry_viewed(const std::string& player, Name category, Name id);
bool entry_revealed(const std::string& player, Name category, Name id);
std::optional<int> get_viewed_count(const std::string& player, Name category);
std::optional<int> get_revealed_count(const std::string& player, Name category);
std::optional<int> get_hidden_count(const std::string& player, Name category);
struct Selection {
  std::optional<Name> category, entry;
};
Selection get_selection(const std::string& player);
void save_to_file();

// Opens the help at a place.
void show_doc(const std::string& player);
void show_category(const std::string& player, Name category);
void show_entry(const std::string& player, Name category, Name id, bool ignore_hidden = false);

// Pages of text, with pictures below it. Their entries carry a Page.
enum class ImageType : std::uint8_t { texture, item };
struct Image {
  Text image;
  ImageType imagetype = ImageType::texture;
};
struct Page {
  std::string text{};
  std::vector<Image> images{};
};
namespace entry_builders {
std::string text(const std::any& data);  // a std::string
std::string text_and_gallery(const std::any& data, const std::string& player);
std::string formspec(const std::any& data);  // a std::string of form elements
}  // namespace entry_builders
namespace widgets {
std::string text(std::string_view text, double x = FORMSPEC::ENTRY_START_X, double y = FORMSPEC::ENTRY_START_Y,
    double width = FORMSPEC::ENTRY_WIDTH, double height = FORMSPEC::ENTRY_HEIGHT);
struct Gallery {
  std::optional<double> x{}, y{};  // of the edges that it is aligned to
  double aspect_ratio = 2.0 / 3, width = FORMSPEC::ENTRY_WIDTH;
  int rows = 3;  // pictures side by side
  bool align_left = true, align_top = true;
};
struct Drawn {
  std::string elements{};
  double image_height = 0;
};
Drawn gallery(const std::vector<Image>& images, const std::string& player, const Gallery& how = {});
}  // namespace widgets

// The lookup tool shows that entry for entities of this name.
namespace sub::identifier {
void register_object(Name entity, Name category, Name id);
}

// Sentences that many items share.
namespace sub::items::temp {
Text deco();
Text build();
Text craftitem();
Text eat();
Text eat_bad();
Text rotate_node();
}  // namespace sub::items::temp

}  // namespace tarnwick::doc
