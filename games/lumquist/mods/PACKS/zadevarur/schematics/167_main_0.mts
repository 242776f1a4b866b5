# Drawn by `tools/rooms.py 167_main_0`: change it there.
A br_core:concrete_dirty_grey
B br_core:ceiling_light_0
C br_core:concrete_grey
D br_core:handrail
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
A..............A
A..............A
A..............A
A..............A
................
................
................
................
.E..............
................
A..............A
A..............A
A...........FFFA
A...........FFFA
AAAAA......AAAAA

layer 2-4
AAAAA......AAAAA
A..............A
A..............A
A..............A
A..............A
................
................
................
................
.E..............
................
A..............A
A..............A
A..............A
A..............A
AAAAA......AAAAA

layer 5
AAAAA......ABAAA
A..............A
A..............A
B..............A
A..............A
................
................
................
................
.E..............
................
A..............A
A..............B
A..............A
A..............A
AAABA......AAAAA

layer 6-7
AAAAA......AAAAA
A..............A
A..............A
A..............A
A..............A
................
................
................
................
.E..............
................
A..............A
A..............A
A..............A
A..............A
AAAAA......AAAAA

layer 8
AAAAA......AAAAA
A..............A
A..............A
A..............A
A..............A
................
................
................
................
.E..............
..CCCCCCCCCCCCC.
ACCCCCCCCCCCCCCA
ACCCCCCCCCCCCCCA
ACCCCCCCCCCCCCCA
ACCCCCCCCCCCCCCA
AAAAA......AAAAA

layer 9
AAAAA......AAAAA
A..............A
A..............A
A..............A
A..............A
................
................
................
................
................
.DDDDDDDDDDDDDD.
A..............A
A..............A
A..............A
A..............A
AAAAA......AAAAA

layer 10-14
AAAAA......AAAAA
A..............A
A..............A
A..............A
A..............A
................
................
................
................
................
................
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
