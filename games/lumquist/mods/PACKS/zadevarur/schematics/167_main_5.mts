# Drawn by `tools/rooms.py 167_main_5`: change it there.
A br_core:concrete_ruined_grey
B br_core:ceiling_light_0
C br_core:concrete_grey
D br_core:loot_area_0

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
A..C........C..A
A..............A
................
................
................
................
................
................
A..............A
A..C........C..A
A...........DDDA
A...........DDDA
AAAAA......AAAAA

layer 2-4
AAAAA......AAAAA
A..............A
A..............A
A..C........C..A
A..............A
................
................
................
................
................
................
A..............A
A..C........C..A
A..............A
A..............A
AAAAA......AAAAA

layer 5
AAAAA......ABAAA
A..............A
A..............A
B..C........C..A
A..............A
................
................
................
................
................
................
A..............A
A..C........C..B
A..............A
A..............A
AAABA......AAAAA

layer 6-8
AAAAA......AAAAA
A..............A
A..............A
A..C........C..A
A..............A
................
................
................
................
................
................
A..............A
A..C........C..A
A..............A
A..............A
AAAAA......AAAAA

layer 9-12
AAAAA.........AA
A..............A
A..............A
A..C........C..A
A..............A
................
................
................
................
................
................
A..............A
A..C........C..A
A..............A
A..............A
AA.........AAAAA

layer 13-14
AAAAA......AAAAA
A..............A
A..............A
A..C........C..A
A..............A
................
................
................
................
................
................
A..............A
A..C........C..A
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
