# Drawn by `tools/rooms.py 167_apartment_1`: change it there.
A br_core:concrete_dirty_grey
B br_core:ceiling_light_0
C br_core:concrete_grey
D br_core:wallpaper_white_1
E br_core:ladder_steel_0 byte 3
F br_core:loot_area_0

layer 0
AAAAAAAAAAAAAAAA
AAAAAAAAAAAAAAAA
AAAAAAAAAAAAAAAA
AAAAAAAAAAAAAAAA
AAAAAAAAAAAAAAAA
AAAAAAAAAAAAAAAA
AAAAAAAAAAAAAAAA
AAAAAAAAAAAAAAAA
AAAAAAAAAAAAAAAA
AAAAAAAAAAAAAAAA
AAAAAAAAAAAAAAAA
AAAAAAAAAAAAAAAA
AAAAAAAAAAAAAAAA
AAAAAAAAAAAAAAAA
AAAAAAAAAAAAAAAA
AAAAAAAAAAAAAAAA

layer 1
AAAAA......AAAAA
A....D......FFFA
A....D......FFFA
AE...D......FFFA
A....D.........A
................
................
.....D..........
.....D..........
.....D..........
.DDDDDD..DDDDDD.
A..............A
A..............A
A..............A
A..............A
AAAAA......AAAAA

layer 2-3
AAAAA......AAAAA
A....D.........A
A....D.........A
AE...D.........A
A....D.........A
................
................
.....D..........
.....D..........
.....D..........
.DDDDDD..DDDDDD.
A..............A
A..............A
A..............A
A..............A
AAAAA......AAAAA

layer 4
AAAAA......AAAAA
A....D.........A
A....D.........A
AE...D.........A
A....D.........A
.....D..........
.....D..........
.....D..........
.....D..........
.....D..........
.DDDDDDDDDDDDDD.
A..............A
A..............A
A..............A
A..............A
AAAAA......AAAAA

layer 5
AAAAA......ABAAA
A....D.........A
A....D.........A
BE...D.........A
A....D.........A
.....D..........
.....D..........
.....D..........
.....D..........
.....D..........
.DDDDDDDDDDDDDD.
A..............A
A..............B
A..............A
A..............A
AAABA......AAAAA

layer 6
AAAAA......AAAAA
A....D.........A
A....D.........A
AE...D.........A
A....D.........A
.....D..........
.....D..........
.....D..........
.....D..........
.....D..........
.DDDDDDDDDDDDDD.
A..............A
A..............A
A..............A
A..............A
AAAAA......AAAAA

layer 7
CCCCCCCCCCCCCCCC
CCCCCCCCCCCCCCCC
CCCCCCCCCCCCCCCC
CE..CCCCCCCCCCCC
CC..CCCCCCCCCCCC
CCCCCCCCCCBCCCCC
CCCCCCCCCCCCCCCC
CCCCCCCCCCCCCCCC
CCCCCCCCCCCCCCCC
CCCCCCCCCCCCCCCC
CCCCCCCCCCCCCCCC
CCCCCCCCCCCCCCCC
CCCCCCCCCCCCCCCC
CCCCCCCCCCCCCCCC
CCCCCCCCCCCCCCCC
CCCCCCCCCCCCCCCC

layer 8
CCCCCCCCCCCCCCCC
CCCCCCCCCCCCCCCC
CCCCCCCCCCCCCCCC
CE..CCCCCCCCCCCC
CC..CCCCCCCCCCCC
CCCCCCCCCCCCCCCC
CCCCCCCCCCCCCCCC
CCCCCCCCCCCCCCCC
CCCCCCCCCCCCCCCC
CCCCCCCCCCCCCCCC
CCCCCCCCCCCCCCCC
CCCCCCCCCCCCCCCC
CCCCCCCCCCCCCCCC
CCCCCCCCCCCCCCCC
CCCCCCCCCCCCCCCC
CCCCCCCCCCCCCCCC

layer 9-10
AAAAA......AAAAA
A....D.........A
A....D.........A
A....D.........A
A....D.........A
................
................
.....D..........
.....D..........
.....D..........
.DDDDDD..DDDDDD.
A..............A
A..............A
A..............A
A..............A
AAAAA......AAAAA

layer 11
AAAAA.........AA
A....D.........A
A....D.........A
A....D.........A
A....D.........A
................
................
.....D..........
.....D..........
.....D..........
.DDDDDD..DDDDDD.
A..............A
A..............A
A..............A
A..............A
AAAAA......AAAAA

layer 12-13
AAAAA.........AA
A....D.........A
A....D.........A
A....D.........A
A....D.........A
.....D..........
.....D..........
.....D..........
.....D..........
.....D..........
.DDDDDDDDDDDDDD.
A..............A
A..............A
A..............A
A..............A
AAAAA......AAAAA

layer 14
AAAAA......AAAAA
A....D.........A
A....D.........A
A....D.........A
A....D.........A
.....D..........
.....D..........
.....D..........
.....D..........
.....D..........
.DDDDDDDDDDDDDD.
A..............A
A..............A
A..............A
A..............A
AAAAA......AAAAA

layer 15
AAAAAAAAAAAAAAAA
AAAAAAAAAAAAAAAA
AAAAAAAAAAAAAAAA
AAAAAAAAAAAAAAAA
AAAAAAAAAAAAAAAA
AAAAAAAAAABAAAAA
AAAAAAAAAAAAAAAA
AAAAAAAAAAAAAAAA
AAAAAAAAAAAAAAAA
AAAAAAAAAAAAAAAA
AAAAAAAAAAAAAAAA
AAAAAAAAAAAAAAAA
AAAAAAAAAAAAAAAA
AAAAAAAAAAAAAAAA
AAAAAAAAAAAAAAAA
AAAAAAAAAAAAAAAA
