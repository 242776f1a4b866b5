# A small house.
# Drawn by `tools/buildings.py small_house`: change it there.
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
t kyr_torches:torch byte 1
T kyr_crafting_table:crafting_table

layer 0
.LCCCCCL.
.CCCCCCC.
.CCCCCCC.
.CCCCCCC.
.CCCCCCC.
.CCCCCCC.
.LCCCCCL.
.........

layer 1
.LWWWWWL.
.Wb-t-bW.
.WB---BW.
.W-----W.
.WT---cW.
.W-----W.
.LWWDWWL.
.........

layer 2
.LWgWWWL.
.W-----W.
.W-----W.
.W-----W.
.x-----x.
.W-----W.
.LWWdWWL.
.........

layer 3
.LWWWWWL.
.W-----W.
.W-----W.
.W-----W.
.W-----W.
.W-----W.
.LWWWWWL.
.........

layer 4
.WWWWWWW.
.WWWWWWW.
.WWWWWWW.
.WWWWWWW.
.WWWWWWW.
.WWWWWWW.
.WWWWWWW.
.........

layer 5
.........
..WWWWW..
..WWWWW..
..WWWWW..
..WWWWW..
..WWWWW..
.........
.........

layer 6
.........
.........
...WWW...
...WWW...
...WWW...
.........
.........
.........

layer 7
.........
.........
.........
....W....
.........
.........
.........
.........
