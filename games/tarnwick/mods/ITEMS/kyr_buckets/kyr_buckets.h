// Buckets take liquids out of the world and put them back.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_buckets {

inline constexpr Name bucket_empty = "kyr_buckets:bucket_empty";

struct Check {
  bool allowed = true, take_bucket = true;  // the liquid may be placed; the bucket is emptied
};
struct Liquid {
  List<Name> source_take;           // what an empty bucket takes
  Handler<Name(Pos)> source_place;  // the node that comes out of the filled one
  Name bucketname;
  Text name, longdesc, usagehelp, tt_help, inventory_image;
  Groups groups;
  Handler<void(Object)> on_take;
  Handler<std::optional<Check>(Pos, Object placer)> extra_check;
};
void register_liquid(const Liquid& liquid);
const std::unordered_map<Name, Liquid>& liquids();  // by the source that is taken
const std::unordered_map<Name, Liquid>& buckets();  // by the filled bucket

ItemStack refilled(const ItemStack& bucket, Name now);  // one of them, called as before, with something else in it

// Fish and axolotls in water buckets: whoever scoops one notes its look, and it comes out as it was.
void keep_look(ItemStack& bucket, Object fish);

}  // namespace tarnwick::kyr_buckets
