# A field of wheat around a ditch.
# Drawn by `tools/buildings.py farm`: change it there.
L kyr_core:tree
t kyr_torches:torch byte 1
w kyr_core:water_source
o kyr_farming:soil_wet
h kyr_farming:wheat_5
a kyr_composters:composter

layer 0
LLLLLLLLL
LooowoooL
LooowoooL
LooowoooL
LooowoooL
LooowoooL
LLLLLLLLL

layer 1
........t
.hhh.hhh.
.hhh.hhh.
.hhh.hhh.
.hhh.hhh.
.hhh.hhh.
a........
