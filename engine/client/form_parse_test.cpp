/*
 * Checks forms from their text to the answer that a handler gets. The first two tests need no
 * world: one compares parsed elements with their expected lines, the other runs fill_in over a
 * table of presses. The last two start a game with one player and go through show_form,
 * submit_form and visible_form, so they also cover what is kept between answers and what comes
 * from a node's metadata.
 */
#include "engine/client/form_parse.h"
#include "engine/client/records.h"
#include "engine/mapgen/mapgen.h"
#include "engine/objects/body.h"
#include "engine/server/game.h"
#include "engine/testing/check.h"
#include "engine/world/world.h"

namespace engine {
namespace {

// One line for each element, so that a whole form is compared at once. `parts` isn't shown, so the
// "vertical" of a scroll_area below leaves no trace.
std::string drawn(const std::vector<FormElement>& form) {
  std::string all;
  for (const FormElement& e : form) {
    all += cat(e.type, " ", e.x, ",", e.y, " ", e.w, ",", e.h, " ", e.name, "|", e.text, "|", e.picture, "|", e.value,
        "|", join(e.items, ","), "|", e.chosen, "\n");
  }
  return all;
}

const Test parsing{
    "a form is taken apart, its escapes undone", [] {
      // The label at 0.5,2 comes out at 1.5,3 because its scroll_area begins at 1,1. The two
      // tooltips differ only in their number of parts and so use different rows.
      SAME(drawn(parse_form(
               "size[8,7;]field[name;Your name;a\\;b\\]]\n field[1,2;3,4;n;l;v]\nscroll_area[1,1;4,4;bar;vertical;0.1]"
               "label[0.5,2;x\\\\]scroll_area_end[]text_list[0,0;2,3;list;a\\,b,,c;2]"
               "tooltip[n;help]tooltip[0,0;1,1;area]")),
          "size 0,0 8,7 |||||0\n"
          "field 0,0 0,0 name|Your name||a;b]||0\n"
          "field 1,2 3,4 n|l||v||0\n"
          "scroll_area 1,1 4,4 bar|||||0\n"
          "label 1.5,3 0,0 |x\\||||0\n"
          "scroll_area_end 0,0 0,0 |||||0\n"
          "text_list 0,0 2,3 list||||a,b,,c|2\n"
          "tooltip 0,0 0,0 n|help||||0\n"
          "tooltip 0,0 1,1 |area||||0\n");
      // Nothing is compared here; it is enough that parse_form returns. Among them are a backslash
      // as the last character, an unclosed element with too many parts, and an end without an
      // area.
      for (const char* odd :
          {"", "[", "]", "size", "size[", "unknown[1]", "label[\\", "label[1;2;3;4;5;6", "scroll_area_end[]"})
        parse_form(odd);
    }};

const Test answers{
    "fields are filled in as a client does it", [] {
      const auto form = parse_form(R"(
      field[a;;x]field[b;;]field_close_on_enter[b;false]
      button[0,0;1,1;go;Go!]exit_button[0,0;1,1;out;Out]checkbox[0,0;c;;true]
      drop_down[0,0;1,1;d;red,blue;2]drop_down[0,0;1,1;p;red,blue;2;true]
      text_list[0,0;1,1;l;one,two]scrollbar[0,0;1,1;vertical;s;5])");
      // Sent with any press but a lone "quit". The drop-down p gives 2 instead of "blue" since its
      // sixth part is "true"; c and l are absent until pressed.
      const std::string always = "a=x b= d=blue p=2 s=VAL:5";
      struct {
        std::vector<std::pair<std::string, std::string>> pressed;
        std::string sent;
      } cases[] = {
          {{{"go", ""}}, always + " go=Go!"},
          {{{"a", "y"}, {"out", ""}}, replace_all(always, "a=x", "a=y") + " out=Out quit=true"},
          {{{"a", "y"}}, replace_all(always, "a=x", "a=y") + " key_enter_field=a quit=true"},
          {{{"b", "y"}}, replace_all(always, "b=", "b=y") + " key_enter_field=b"},
          {{{"c", ""}}, always + " c=false"},
          {{{"d", "red"}, {"p", "red"}}, "a=x b= d=red p=1 s=VAL:5"},
          {{{"l", "two"}}, always + " l=CHG:2"},
          {{{"l", "DBL:1"}}, always + " l=DBL:1"},
          {{{"s", "7"}}, replace_all(always, "VAL:5", "CHG:7")},
          {{{"quit", ""}}, "quit=true"},
      };
      // Joined in the order of `all`, so this also checks that a pressed field keeps its place and
      // a new one goes to the end.
      for (const auto& c : cases) {
        std::vector<std::string> sent;
        for (const auto& [name, value] : fill_in(form, c.pressed).all) sent.push_back(name + "=" + value);
        SAME(join(sent, " "), c.sent);
      }
      // A field that doesn't exist, a text that no item has, and a line number beyond the two
      // lines.
      for (const auto& wrong : {std::pair{"nothing", ""}, std::pair{"d", "green"}, std::pair{"l", "3"}}) {
        CHECK(refuses([&] { fill_in(form, {{wrong.first, wrong.second}}); }));
      }
    }};

const Test entered{
    "what was typed stays in the fields until the form is shown anew", [] {
      Game game("proving");
      Player ann = add_player("ann", "");
      const std::string text =
          "field[name;;x]checkbox[0,0;box;;false]drop_down[0,0;1,1;color;red,blue;1]button[0,0;1,1;go;]";
      show_form(ann, "form", text);
      submit_form(ann, "form", fill_in(visible_form(ann), {{"box", ""}}));
      submit_form(ann, "form", fill_in(visible_form(ann), {{"name", "y"}, {"color", "blue"}, {"go", ""}}));
      // Takes the place of "blue" among the entered values and matches no item, so the drop-down
      // is back at choice 1, as in the text. That is why only the field and the checkbox differ
      // below.
      submit_form(ann, "form", {{{"color", "forged"}}});
      SAME(drawn(visible_form(ann)), replace_all(replace_all(drawn(parse_form(text)), "|x|", "|y|"), "false", "true"));
      // The same name and text again: the form goes on, but what was entered is dropped.
      show_form(ann, "form", text);
      SAME(drawn(visible_form(ann)), drawn(parse_form(text)));
    }};

const Test stored{
    "what a node remembers can't add elements to its form", [] {
      Game game("proving");
      Player ann = add_player("ann", "");
      const Pos pos{0, 9, 0};
      force_node(pos);
      meta(pos).set("formspec", "field[text;;${text}]label[0,0;<${absent}>]");
      // The value holds brackets and its own placeholder. It has to arrive as one text in the
      // field, with the inner "${text}" left standing.
      meta(pos).set("text", "x]button[0,0;1,1;evil;${text}]");
      set_form_prefix(ann, "bgcolor[#000]");
      show_node_form(ann, pos);
      const auto form = visible_form(ann);
      CHECK(form.size() == 3 && form[0].type == "bgcolor" && form[1].value == meta(pos).text("text") &&
            form[2].text == "<>");
      set_inventory_form(ann, "no_prefix[]label[0,0;x]");
      close_form(ann, "");
      // Without an open form the inventory form is in view. Its no_prefix counts as an element
      // itself and keeps the bgcolor out.
      CHECK(visible_form(ann).size() == 2);
    }};

}  // namespace
}  // namespace engine
