// underworld_lava.cpp: the lava of the underworld flows farther than ours.
#include "doc/doc.h"
#include "kyr_nether/parts.h"

namespace tarnwick::kyr_nether {
namespace {

constexpr Name source = "kyr_nether:nether_lava_source", flowing = "kyr_nether:nether_lava_flowing";

// Starts from a copy of the definition of like, so what isn't overwritten here stays as it is
// there. Both nodes name the same source and flowing pair, which ties them together as one liquid.
void register_lava(Name name, Text description, Name like) {
  ItemDef def = item_def(like);
  def.description = description;
  def.liquid_source = source;
  def.liquid_flowing = flowing;
  def.liquid_range = 7;
  // The copied help texts belong to the other lava. They go, and the alias below leads readers to
  // the entry of kyr_core:lava_source, from the flowing node too.
  for (const Name text : {_doc_items_entry_name.name, _doc_items_longdesc.name, _doc_items_usagehelp.name})
    def.fields.remove(text);
  def.fields.set(_doc_items_create_entry(false));
  register_node(name, def);
  doc::add_entry_alias("nodes", "kyr_core:lava_source", "nodes", name);
}

}  // namespace

void load_underworld_lava() {
  register_lava(source, S("Nether Lava Source"), "kyr_core:lava_source");
  register_lava(flowing, S("Flowing Nether Lava"), "kyr_core:lava_flowing");
}

}  // namespace tarnwick::kyr_nether
