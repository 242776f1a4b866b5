# A house for a family.
# Drawn by `tools/buildings.py large_house`: change it there.
- air force
L kyr_core:tree
W kyr_core:wood
C kyr_core:cobble
g panes:pane_natural_flat
x panes:pane_natural_flat byte 1
D kyr_doors:wooden_door_b_1 byte 0
d kyr_doors:wooden_door_t_1 byte 0
B kyr_beds:bed_red_bottom byte 0
b kyr_beds:bed_red_top byte 0
c kyr_chests:chest byte 2
u kyr_torches:torch_wall byte 4
T kyr_crafting_table:crafting_table
F kyr_furnaces:furnace byte 2
K kyr_barrels:barrel_closed byte 1

layer 0
LCCCCCCCCCCL
CCCCCCCCCCCC
CCCCCCCCCCCC
CCCCCCCCCCCC
CCCCCCCCCCCC
CCCCCCCCCCCC
CCCCCCCCCCCC
CCCCCCCCCCCC
CCCCCCCCCCCC
CCCCCCCCCCCC
LCCCCCCCCCCL
............

layer 1
LWWWWWWWWWWL
W-b---W-b-bW
W-B---W-B-BW
W----------W
W-----W----W
WK---------W
W----------W
WF---------W
WT--------cW
W----------W
LWWWWDWWWWWL
............

layer 2
LWgWWgWWgWWL
W-----W----W
x-----W----x
W----------W
W-----W----W
x----------x
W----------W
W----------W
x----------x
W----------W
LWWWWdWWWWWL
............

layer 3
LWWWWWWWWWWL
W--u--W-u--W
W-----W----W
W-----W----W
W-----W----W
W----------W
W----------W
W----------W
W----------W
W----------W
LWWWWWWWWWWL
............

layer 4
LWWWWWWWWWWL
W-----W----W
W-----W----W
W-----W----W
W-----W----W
W----------W
W----------W
W----------W
W----------W
W----------W
LWWWWWWWWWWL
............

layer 5
WWWWWWWWWWWW
WWWWWWWWWWWW
WWWWWWWWWWWW
WWWWWWWWWWWW
WWWWWWWWWWWW
WWWWWWWWWWWW
WWWWWWWWWWWW
WWWWWWWWWWWW
WWWWWWWWWWWW
WWWWWWWWWWWW
WWWWWWWWWWWW
............

layer 6
............
.WWWWWWWWWW.
.WWWWWWWWWW.
.WWWWWWWWWW.
.WWWWWWWWWW.
.WWWWWWWWWW.
.WWWWWWWWWW.
.WWWWWWWWWW.
.WWWWWWWWWW.
.WWWWWWWWWW.
............
............

layer 7
............
............
..WWWWWWWW..
..WWWWWWWW..
..WWWWWWWW..
..WWWWWWWW..
..WWWWWWWW..
..WWWWWWWW..
..WWWWWWWW..
............
............
............

layer 8
............
............
............
...WWWWWW...
...WWWWWW...
...WWWWWW...
...WWWWWW...
...WWWWWW...
............
............
............
............
