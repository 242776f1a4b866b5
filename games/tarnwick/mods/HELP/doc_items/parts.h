// What the files of the module share.
#pragma once
#include "doc_items/doc_items.h"

namespace tarnwick::doc::sub::items {

// A page as it is written. Paragraphs are separated by one blank line, and empty ones leave no trace.
class Writer {
 public:
  Writer& operator+=(std::string_view text) {
    text_ += text;
    return *this;
  }
  void line(std::string_view text) {
    text_ += text;
    text_ += "\n";
  }
  void end_line() {
    if (!text_.empty() && !text_.ends_with('\n')) text_ += "\n";
  }
  void end_paragraph() {
    end_line();
    if (!text_.empty() && !text_.ends_with("\n\n")) text_ += "\n";
  }
  const std::string& text() const { return text_; }

 private:
  std::string text_;
};

// What every entry of an item carries.
struct ItemPage {
  Text longdesc, usagehelp, image;
  Name itemstring;
};

bool is_shown(Name core_factoid);
std::string factoid_custom(Name category, Name kind, const ItemDef& def);
const std::set<Name>& mining_groups();  // that something digs
const std::set<Name>& notable_groups();
struct GroupText {
  std::string text;
  int count;
};
GroupText groups_to_string(const std::vector<Name>& groups);

std::string first_line(std::string_view text);  // the first one that isn't empty
std::string item_name(Name item);               // inside of texts
const Text* name_override(Name item);
void write_block(Writer& page, const ItemDef& def);  // the sections that only blocks have

void load_reveal();

}  // namespace tarnwick::doc::sub::items
