// The album, which outside creative mode is the inventory as well.
#include "zadevarur/core/achievements.h"
#include "zadevarur/core/inventory.h"
#include "zadevarur/parts.h"

namespace lumquist::br_core {
namespace {

constexpr int columns = 8, left_page = 4;
constexpr double refresh = 2;  // seconds

struct AlbumRefresh {
  // The first refresh comes soon after the start, the later ones every two seconds.
  double until_refresh = 0.1;
};
PerGame<AlbumRefresh> album_refresh;

// Players in creative mode keep the inventory form they have. For others the form is built anew
// and compared as text, so it is sent only when something has changed.
void refresh_album(Player player) {
  if (is_creative(player.name())) return;
  const std::string album = achievements::get_formspec(player);
  if (album != inventory_form(player)) set_inventory_form(player, album);
}

void refresh_albums(double seconds) {
  if ((album_refresh->until_refresh -= seconds) > 0) return;
  album_refresh->until_refresh = refresh;
  for (const Player player : players()) refresh_album(player);
}

}  // namespace

std::string achievements::get_formspec(Player player) {
  // The picture's own commas and colons must be escaped, or the form would read them as its
  // separators.
  std::string form = cat("form_version[3]size[20,12.5]position[0.5,0.5]bgcolor[#00000000]background[0,0;20,12.5;",
      form_escape("[combine:512x320:0,0=br_ui_achievement_background.png"), ";true]");
  const std::vector<Owned> photos = get_sorted(player);
  form += cat("label[1,0.3;", form_escape(S("Your photos: @1 of @2", photos.size(), count())), "]");
  int i = 0;
  for (const Owned& owned : photos) {
    // This can't be nothing: get_sorted leaves out names that find doesn't know.
    const PhotoAchievementDefinition& photo = *find(owned.name);
    const int column = i % columns, row = i / columns;
    // Photos fill rows of eight, and from the fifth column on they move 2.2 to the right, over the
    // fold between the pages. Photo 5, counted from 0, lies at x = 5.5 * 2 + 2.2 = 13.2 and y =
    // 0.3 * 2.15 = 0.645; photo 9 lies in the second row at x = 3.
    const double x = (column + 0.5) * 2 + (column >= left_page ? 2.2 : 0), y = (row + 0.3) * 2.15;
    // The shadow has the same corner as the photo but is 0.3 larger, so it shows at the right and
    // below. It must come first to lie underneath.
    form += cat("image[", x, ",", y, ";1.8,2.16;br_achieve_bg_shadow.png^", form_escape("[opacity:100"), "]", "image[",
        x, ",", y, ";1.5,1.86;", form_escape(photo.photo), "]", "tooltip[", x, ",", y, ";1.5,1.86;",
        form_escape(photo.title), "]");
    ++i;
  }
  return cat(form, get_inventory_list(6.5, 10.5), "listcolors[#f7ebeb80;#f7ebeb10]");
}

void achievements::show_formspec(Player player) { show_form(player, "achievements", get_formspec(player)); }

void load_achievement_formspec() {
  on_join.add([](Player player) { refresh_album(player); });
  on_step.add(refresh_albums);
  on_form.add([](Player player, const std::string& form, const FormFields& fields) {
    // Only a form without a name is answered, which is how the inventory form reports its buttons.
    if (form.empty() && fields.has("openachievements")) achievements::show_formspec(player);
    return false;
  });
}

}  // namespace lumquist::br_core
