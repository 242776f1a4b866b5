# The skull of something that lived here long ago.
# Drawn by `tools/buildings.py fossil_skull_2`: change it there.
- air force
B kyr_core:bone_block
b kyr_core:bone_block chance 200

layer 0
bbbbbb
b----b
b----b
b----b
b----b
bbbbbb

layer 1
bbbbbb
b....b
b....b
b....b
b....b
bbb.bb

layer 2
bbbbbb
b....b
b....b
b....b
b....b
bbbbbb

layer 3-4
bbbbbb
b....b
b....b
b....b
b....b
b.bb.b

layer 5
BBBBBB
BBBBBB
BBBBBB
BBBBBB
BBBBBB
BBBBBB
