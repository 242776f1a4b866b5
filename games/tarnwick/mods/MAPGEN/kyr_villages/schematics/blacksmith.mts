# A smithy, open to the street, with its hearth.
# Drawn by `tools/buildings.py blacksmith`: change it there.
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
s kyr_stairs:slab_wood
F kyr_furnaces:furnace byte 2
M kyr_blast_furnace:blast_furnace byte 2
A kyr_anvils:anvil
f kyr_fences:fence
v kyr_core:lava_source
G kyr_stonecutter:stonecutter

layer 0
LCCCCCCL
CCCCCCCC
CCCCCCCC
CCCCCCCC
CCCCCCCC
LCCCCCCL
CCCCCCCC
CCCCCCCC
CCCCCCCC
CCCCCCCC
CCCCCCCC

layer 1
LCCCCCCL
CF--b-cC
C---B--C
C------C
C------C
LCCDCCCL
CCC...G.
CvC.A.M.
CCC.....
........
f......f

layer 2
LCgCCgCL
C------C
C------C
x------x
C------C
LCCdCCCL
........
........
........
........
f......f

layer 3
LCCCCCCL
C---u--C
C------C
C------C
C------C
LCCCCCCL
........
........
........
........
f......f

layer 4
LCCCCCCL
C------C
C------C
C------C
C------C
LCCCCCCL
ssssssss
ssssssss
ssssssss
ssssssss
ssssssss

layer 5
WWWWWWWW
WWWWWWWW
WWWWWWWW
WWWWWWWW
WWWWWWWW
WWWWWWWW
........
........
........
........
........

layer 6
........
.WWWWWW.
.WWWWWW.
.WWWWWW.
.WWWWWW.
........
........
........
........
........
........

layer 7
........
........
..WWWW..
..WWWW..
........
........
........
........
........
........
........
