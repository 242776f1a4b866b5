# A house with a loom.
# Drawn by `tools/buildings.py medium_house`: change it there.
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
J kyr_loom:loom

layer 0
LCCCCCCCL
CCCCCCCCC
CCCCCCCCC
CCCCCCCCC
CCCCCCCCC
CCCCCCCCC
CCCCCCCCC
CCCCCCCCC
CCCCCCCCC
LCCCCCCCL
...CCC...
...CCC...

layer 1
LWWWWWWWL
Wb-----bW
WB-----BW
W-------W
W-------W
WF-----cW
W-------W
WT-----JW
W-------W
LWWWDWWWL
.........
.........

layer 2
LWgWWgWWL
W-------W
W-------W
W-------W
x-------x
W-------W
W-------W
x-------x
W-------W
LWWWdWWWL
.........
.........

layer 3
LWWWWWWWL
W----u--W
W-------W
W-------W
W-------W
W-------W
W-------W
W-------W
W-------W
LWWWWWWWL
.........
.........

layer 4
LWWWWWWWL
W-------W
W-------W
W-------W
W-------W
W-------W
W-------W
W-------W
W-------W
LWWWWWWWL
.........
.........

layer 5
WWWWWWWWW
WWWWWWWWW
WWWWWWWWW
WWWWWWWWW
WWWWWWWWW
WWWWWWWWW
WWWWWWWWW
WWWWWWWWW
WWWWWWWWW
WWWWWWWWW
.........
.........

layer 6
.........
.WWWWWWW.
.WWWWWWW.
.WWWWWWW.
.WWWWWWW.
.WWWWWWW.
.WWWWWWW.
.WWWWWWW.
.WWWWWWW.
.........
.........
.........

layer 7
.........
.........
..WWWWW..
..WWWWW..
..WWWWW..
..WWWWW..
..WWWWW..
..WWWWW..
.........
.........
.........
.........
