#pragma once

namespace brenmoor::tnt {

void load_explosions();  // what they need of nodes, before there is anything that explodes

}  // namespace brenmoor::tnt
