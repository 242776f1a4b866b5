# The skull of something that lived here long ago.
# Drawn by `tools/buildings.py fossil_skull_4`: change it there.
- air force
B kyr_core:bone_block
b kyr_core:bone_block chance 200

layer 0
bbbbb
b---b
b---b
b---b
bbbbb

layer 1
bbbbb
b...b
b...b
b...b
bb.bb

layer 2
bbbbb
b...b
b...b
b...b
bbbbb

layer 3-4
bbbbb
b...b
b...b
b...b
b.b.b

layer 5
BBBBB
BBBBB
BBBBB
BBBBB
BBBBB
