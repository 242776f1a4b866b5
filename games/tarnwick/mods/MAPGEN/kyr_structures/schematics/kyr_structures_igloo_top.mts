# A dome of snow with a bed, a furnace and books. The ladder of a basement may end in its floor, at 7, 0, 3.
# Drawn by `tools/buildings.py igloo_top`: change it there.
- air force
S kyr_core:snowblock
I kyr_core:packed_ice
F kyr_furnaces:furnace byte 1
K kyr_books:bookshelf
W kyr_wool:white_carpet
C kyr_crafting_table:crafting_table
t kyr_torches:torch byte 1
B kyr_beds:bed_red_bottom byte 0
b kyr_beds:bed_red_top byte 0

layer 0
SSSSSSSSS
SSSSSSSSS
SSSSSSSSS
SSSSSSSSS
SSSSSSSSS
SSSSSSSSS
SSSSSSSSS

layer 1
SSSSSSSSS
SSSStKbSS
SSS---B-S
SSS-WW--S
SSS-----S
SSSS-FCSS
SSSSSSSSS

layer 2
...SSSSS.
..SS---SS
SSS-----S
--------S
SSS-----S
..SS---SS
...SSSSS.

layer 3
....SSS..
..SS---SS
SSS-----S
--------I
SSS-----S
..SS---SS
....SSS..

layer 4
....SSS..
...SS-SS.
SSSS---SS
SSS-----S
SSSS---SS
...SS-SS.
....SSS..

layer 5
.........
....SSS..
...SS-SS.
...S---S.
...SS-SS.
....SSS..
.........

layer 6
.........
.........
....SSS..
....SSS..
....SSS..
.........
.........
