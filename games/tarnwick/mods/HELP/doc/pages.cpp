// pages.cpp: what the pages of entries are made of.
#include "doc/parts.h"

namespace tarnwick::doc {

// The box takes the size it is given, while the textarea over it is shifted right by 0.525 and
// made one unit taller. form_escape keeps brackets and semicolons in the text from ending the
// element early.
std::string widgets::text(std::string_view text, double x, double y, double width, double height) {
  return cat("box[", x - 0.175, ",", y, ";", width, ",", height, ";#000000]textarea[", x + 0.35, ",", y, ";", width,
      ",", height + 1, ";;;", form_escape(text), "]");
}

// Without a record for the player nothing is drawn. Otherwise the number of pictures and the page
// size are written to the record, while galidx is only read here.
widgets::Drawn widgets::gallery(const std::vector<Image>& images, const std::string& player, const Gallery& how) {
  PlayerRecord* record = record_of(player);
  if (!record) return {};
  const int count = static_cast<int>(images.size()), rows = how.rows;
  const bool paged = count > rows;
  // The buttons take their room from the total width: at width 10 with 3 per page, 5 images leave
  // (10 - 1) / 3 = 3 for each, while 3 images need no buttons and get 10 / 3.
  const double button = paged ? 0.5 : 0, width = (how.width - 2 * button) / rows, height = width * how.aspect_ratio;
  const double x =
      how.x.value_or(how.align_left ? FORMSPEC::ENTRY_START_X : FORMSPEC::ENTRY_END_X) -
      (how.align_left ? 0 : how.width);
  // Unless aligned to the top, y names the lower edge, so the height has to be known first.
  const double y =
      how.y.value_or(how.align_top ? FORMSPEC::ENTRY_START_Y : FORMSPEC::ENTRY_END_Y) - (how.align_top ? 0 : height);
  record->maxgalidx = count;
  record->galrows = rows;

  std::string text;
  const auto turn = [&](double at, const char* name, const char* caption, Text tip) {
    text += cat("button[", at, ",", y, ";", button, ",", height, ";", name, ";", caption, "]tooltip[", name, ";",
        form_escape(tip), "]");
  };
  // Counted from 1, hence images[i - 1] below. With 7 images and 3 per page, "next" is offered at
  // 1 and 4 but not at 7, where the last picture stands alone.
  const int first = record->galidx;
  if (paged && first > 1)
    turn(x, "doc_button_gallery_prev", "<", rows == 1 ? S("Show previous image") : S("Show previous gallery page"));
  if (paged && first + rows <= count)
    turn(x + button + rows * width, "doc_button_gallery_next", ">",
        rows == 1 ? S("Show next image") : S("Show next gallery page"));
  for (int i = first; i <= std::min(count, first + rows - 1); ++i) {
    const Image& image = images[i - 1];
    const double at = x + button + (i - first) * width;
    text += cat(image.imagetype == ImageType::item ? "item_image[" : "image[", at, ",", y, ";", width, ",", height, ";",
        form_escape(image.image), "]", "label[", at - 0.2, ",", y - 0.05, ";", i, "]");
  }
  return {text, height};
}

// The value must hold a std::string itself; a string literal stored in the std::any would make the
// cast throw.
std::string entry_builders::text(const std::any& data) {
  return widgets::text(std::any_cast<const std::string&>(data), FORMSPEC::ENTRY_START_X, FORMSPEC::ENTRY_START_Y,
      FORMSPEC::ENTRY_WIDTH - 0.4);
}

// The gallery is drawn first because its height is taken off that of the text, which ends above
// the pictures.
std::string entry_builders::text_and_gallery(const std::any& data, const std::string& player) {
  const Page& page = std::any_cast<const Page&>(data);
  widgets::Drawn pictures;
  if (!page.images.empty())
    pictures = widgets::gallery(page.images, player, {.y = FORMSPEC::ENTRY_END_Y + 0.2, .align_top = false});
  return pictures.elements +
         widgets::text(page.text, FORMSPEC::ENTRY_START_X, FORMSPEC::ENTRY_START_Y, FORMSPEC::ENTRY_WIDTH - 0.4,
             FORMSPEC::ENTRY_HEIGHT - pictures.image_height);
}

// Nothing is escaped here: the string is passed on as finished form elements.
std::string entry_builders::formspec(const std::any& data) { return std::any_cast<std::string>(data); }

}  // namespace tarnwick::doc
