# A house full of books.
# Drawn by `tools/buildings.py library`: change it there.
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
k kyr_books:bookshelf
T kyr_crafting_table:crafting_table
Z kyr_lectern:lectern byte 0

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
LCCCCCCCCCCL
C----Z---b-C
C--------B-C
C-kkk--kkk-C
C----------C
C-kkk--kkk-C
C----------C
C-kkk--kkk-C
C----------C
Cc--------TC
LCCCCDCCCCCL
............

layer 2
LCgCCgCCgCCL
C----------C
x----------x
C-kkk--kkk-C
C----------C
x-kkk--kkk-x
C----------C
C-kkk--kkk-C
x----------x
C----------C
LCCCCdCCCCCL
............

layer 3
LCCCCCCCCCCL
C-u---u----C
C----------C
C----------C
C----------C
C----------C
C----------C
C----------C
C----------C
C----------C
LCCCCCCCCCCL
............

layer 4
LCCCCCCCCCCL
C----------C
C----------C
C----------C
C----------C
C----------C
C----------C
C----------C
C----------C
C----------C
LCCCCCCCCCCL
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
