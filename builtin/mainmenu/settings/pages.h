// What the settings dialog shows: pages of settings, those that a search leaves, and those that make sense here.
#pragma once
#include <memory>
#include <variant>
#include "builtin/mainmenu/settings/components.h"

namespace mainmenu {

struct Heading {
  std::string text;
  bool operator==(const Heading&) const = default;
};
// A setting's key, a heading, or a component made by hand; without one nothing stands there.
using PageItem = std::variant<std::string, Heading, std::shared_ptr<const Component>>;
struct Page {
  std::string id, title, section;  // section: "" = none
  std::vector<PageItem> content;
};

void build_pages();                                          // at its first call in a menu
const SettingEntry* get_setting_info(std::string_view key);  // nullptr = not described
// As things are now. The name is for warnings.
bool check_requirements(const std::string& name, const Requirements& needed);
bool page_has_contents(const Page& page, const std::vector<PageItem>& content);

// Leaves what a search finds, on the pages that then have something to show. Answers the id of the page that fits best;
// "" = none.
std::string update_filtered_pages(const std::string& query);
const std::vector<Page>& filtered_pages();
const Page* filtered_page(std::string_view id);
bool is_page(std::string_view id);  // whether or not it is left

}  // namespace mainmenu
