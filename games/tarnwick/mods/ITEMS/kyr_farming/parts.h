// What the files of the module share.
#pragma once
#include "doc/doc.h"
#include "engine/defs/ripe.h"
#include "kyr_farming/kyr_farming.h"
#include "kyr_hunger/kyr_hunger.h"
#include "kyr_sounds/kyr_sounds.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_farming {

// In the order in which they load.
void load_growth();
void load_soil();
void load_hoes();
void load_wheat();
void load_pumpkins();
void load_melons();
void load_root_crops();
void load_sweet_berries();

double growth_factor();                     // from the settings; 0 = nothing grows by itself
bool lucky(Pos plant);                      // one draw of the odds, by the soil below and the neighbours
void count_as(Name node, Name identifier);  // for the neighbours' sake
Handler<void(Pos, const Node&)> straighten_stems(
    Name stem, const std::string& connected_stem);  // after a gourd has gone

// Crops and stems are thin, stand on farmland and go with it.
ItemDef plant_def(Text description, Text texture, const Box& selection);
ItemDef crop_def(Text description, Text texture, double top);
// What bone meal does with those that aren't full-grown.
using Feed = Handler<bool(ItemStack&, Object user, const Pointed&)>;
Feed feeds(Name identifier, int min_stages, int max_stages);
// The stages of a crop in their order, before the ripe one; the first speaks for all in the help.
void register_stages(
    const std::vector<Name>& names, Name ripe, Text entry_name, Text longdesc, Handler<ItemDef(int stage)> define);

// Stems of gourds: seven stages, from green to yellow.
struct Stem {
  const char* stage_name;
  Text entry_name, longdesc, image;
  Name identifier, full_grown;
  Drop drop;
  double interval;
};
void register_stem(const Stem& stem);
ItemDef mature_stem_def(Text description, const char* gourd, Text image);
Drop seeds_of_stem(Name seeds);

struct Seeds {
  Name name;
  Text description, image, longdesc, usagehelp;
  Name plant;
};
void register_seeds(const Seeds& seeds);

struct Food {
  Name name;
  Text description, image;
  Groups groups;
  double points, saturation;
  Name plant;                 // aimed at farmland it is planted instead
  Text leaves;                // what stays in the hand
  kyr_hunger::Effect effect;  // on whoever has eaten it
  Text longdesc, usagehelp, tt_help;
  int stack_max;
};
void register_food(const Food& food);

}  // namespace tarnwick::kyr_farming
