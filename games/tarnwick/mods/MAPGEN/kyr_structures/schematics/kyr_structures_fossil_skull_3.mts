# The skull of something that lived here long ago.
# Drawn by `tools/buildings.py fossil_skull_3`: change it there.
- air force
B kyr_core:bone_block
b kyr_core:bone_block chance 200

layer 0
bbbbbbb
b-----b
b-----b
b-----b
b-----b
b-----b
bbbbbbb

layer 1
bbbbbbb
b.....b
b.....b
b.....b
b.....b
b.....b
bbb.bbb

layer 2
bbbbbbb
b.....b
b.....b
b.....b
b.....b
b.....b
bbbbbbb

layer 3-4
bbbbbbb
b.....b
b.....b
b.....b
b.....b
b.....b
b.bbb.b

layer 5
BBBBBBB
BBBBBBB
BBBBBBB
BBBBBBB
BBBBBBB
BBBBBBB
BBBBBBB
