// kyrx_core.cpp: the water of rivers, which flows less far and doesn't renew itself.
#include "doc/doc.h"

namespace tarnwick::kyrx_core {
namespace {

constexpr Name source = "kyrx_core:river_water_source", flowing = "kyrx_core:river_water_flowing";

// Starts from a copy of the ordinary water, so whatever is not set here stays as it is there. Both
// river nodes name the same source and flowing pair, which keeps river water from turning into
// ordinary water as it spreads.
ItemDef river_def(Name water, Text description) {
  ItemDef def = item_def(water);
  def.description = description;
  def.color = "#0084FF";
  def.tint = 0x3C0084FF;
  def.liquid_source = source;
  def.liquid_flowing = flowing;
  def.liquid_range = 2;
  def.renewable = false;
  return def;
}

void load() {
  ItemDef still = river_def("kyr_core:water_source", S("River Water Source"));
  // Only the still water gives up the byte kind and palette it copied; the flowing one keeps them.
  still.byte_kind = ByteKind::none;
  still.palette = {};
  still.fields.set(_doc_items_entry_name(S("River Water")));
  still.fields.set(_doc_items_longdesc(
      S("River water has the same properties as water, but it flows less far and is not renewable.")));
  // The help shows river water only in worlds made by the "valleys" generator.
  still.fields.set(_doc_items_hidden(map_setting("mg_name") != "valleys"));
  register_node(source, still);
  register_node(flowing, river_def("kyr_core:water_flowing", S("Flowing River Water")));
  doc::add_entry_alias("nodes", source, "nodes", flowing);
}

const Module module{"kyrx_core", {.needs = {"kyr_core", "doc"}}, load};

}  // namespace
}  // namespace tarnwick::kyrx_core
