/*
 * Tests Value together with its two text forms. Tables are serialised and read back, malformed
 * input and code must give nothing, a long table is filled, copied and thinned out, and JSON goes
 * through a read and a write. Many results are compared as text from dump or write_json, which
 * shows the order of the entries too.
 */
#include "engine/base/value.h"
#include <cmath>
#include <limits>
#include "engine/testing/check.h"

namespace engine {
namespace {

const Test comes_back{
    "what a serialised table holds comes back exactly", [] {
      const double infinity = std::numeric_limits<double>::infinity();
      std::string bytes;
      for (int i = 0; i < 256; ++i) bytes += static_cast<char>(i);
      // 0.1 + 0.2 must not come back as 0.3, and the text under -7 holds all 256 byte values, zero
      // and line ends among them.
      const Value inner = Value::table({{"x", 0.1 + 0.2}, {"a b", false}, {-7, bytes}, {true, "yes"}});
      Value table = Value::list({1, 2.5, "three", true, inner});
      table.set("endless", infinity)
          .set("never", -infinity)
          .set("smallest", 5e-324)
          .set("clock", 1'700'000'123'456'789.0);
      table.set("empty", Value::table());
      const std::string text = serialize(table);
      CHECK(text.starts_with("return"));
      CHECK(deserialize(text) == table);
      CHECK(std::isnan(deserialize(serialize(std::nan(""))).number()));
      // == ignores the order of entries; equal texts show that the order survives as well.
      SAME(serialize(deserialize(text)), text);
      SAME(*deserialize(serialize(Pos{1, -2, 3})).pos(), Pos{1, -2, 3});
      CHECK(!deserialize("return {x=1,y=1/0,z=2}").pos() && !Value("x").pos());
    }};

const Test data_only{
    "the reader takes data in any writing and nothing else", [] {
      struct {
        const char* text;
        const char* is;
      } cases[] = {
          {"return {a=1}", "{a = 1}"},
          {"return { [\"a\"] = 1, -- note\n 'x'; [3]=0x1F, }", "{a = 1, \"x\", [3] = 31}"},
          {"return {nil, 5, nil}", "{[2] = 5}"},
          {"return {a=1, a=2}", "{a = 2}"},
          {"return --[[ long ]] [==[two]]\nlines]==]", "\"two]]\\nlines\""},
          {"return math.huge", "1/0"},
          {"return -1e400", "-1/0"},
          {"return nil", "nil"},
          {"default:stone 3", "nil"},
          {"return os.exit()", "nil"},
          {"return {f=function() end}", "nil"},
          {"return {1} {2}", "nil"},
          {"return {1", "nil"},
          {"return {[nil]=1}", "nil"},
          {"return \"open", "nil"},
          {"return \"\\300\"", "nil"},
          {"return 1/2", "nil"},
          {"return", "nil"},
          {"", "nil"},
      };
      // "nil" stands both for a nil that was read and for a refusal, so these cases can't tell the
      // two apart.
      for (const auto& c : cases) SAME(dump(deserialize(c.text)), c.is);
      SAME(dump(deserialize_entries("gender = \"female\", name = 'A'")), "{gender = \"female\", name = \"A\"}");
      const std::string deep(100'000, '{');
      CHECK(!deserialize("return " + deep) && !read_json(replace_all(deep, "{", "[")));
    }};

const Test tables{
    "a table finds, replaces and forgets keys of every kind, however long it is", [] {
      Value table;
      // Texts and numbers alternate, so number i lies at place 2i - 1 instead of i - 1: all 2000
      // entries are strays and go through the slots.
      for (int i = 1; i <= 1000; ++i) table.set(cat("key ", i), i).add(i * 2);
      // Shares the block with `table`; the first set below must copy it, or the checks on `before`
      // fail.
      const Value before = table;
      CHECK(table.size() == 1000 && table.entries().size() == 2000);
      for (int i = 1; i <= 1000; i += 2) table.set(cat("key ", i), {});
      table.set(501, {}).set(501.5, "between");
      CHECK(table.size() == 500 && table["key 2"].whole() == 2 && !table["key 3"] && table[1000].whole() == 2000);
      SAME(table[501.5].text(), "between");
      CHECK(before["key 3"].whole() == 3 && before.size() == 1000);
      CHECK(!Value("text")["x"]["y"] && !table[Value()] && !table[std::nan("")]);
    }};

const Test json{
    "JSON is read and written", [] {
      // The null leaves a hole: the list keeps the keys 1, 2 and 4 and is therefore written as an
      // object.
      const Value value =
          read_json(R"( {"list": [1, -2.5e3, null, "a\u00e4\ud83d\ude00\n"], "on": true, "none": null, "empty": {}} )");
      SAME(write_json(value),
          "{\"list\":{\"1\":1,\"2\":-2500,\"4\":\"a\u00e4\U0001F600\\n\"},\"on\":true,\"empty\":{}}");
      SAME(
          write_json(read_json("[[1,2],{\"a\":[]}]"), true), "[\n  [\n    1,\n    2\n  ],\n  {\n    \"a\": {}\n  }\n]");
      // A number too large for a double is refused here, while deserialize turns -1e400 into an
      // infinity.
      for (const char* bad : {"", "{", "[1,]", "{\"a\" 1}", "01x", "\"\\ud83d\\u0041\"", "[1] 2", "nul", "1e999"})
        CHECK(!read_json(bad));
    }};

}  // namespace
}  // namespace engine
