# Drawn by `tools/rooms.py 167_main_4`: change it there.
A br_core:concrete_dirty_grey
B br_core:ceiling_light_0
C br_core:concrete_dirty_dark_grey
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
A..............A
A..............A
.....CC..CC.....
.....CC..CC.....
.....CC..CC.....
.....CC..CC.....
.....CC..CC.....
.....CC..CC.....
A..............A
A..............A
A...........DDDA
A...........DDDA
AAAAA......AAAAA

layer 2-3
AAAAA......AAAAA
A..............A
A..............A
A..............A
A..............A
.....CC..CC.....
.....CC..CC.....
.....CC..CC.....
.....CC..CC.....
.....CC..CC.....
.....CC..CC.....
A..............A
A..............A
A..............A
A..............A
AAAAA......AAAAA

layer 4
AAAAA......AAAAA
A..............A
A..............A
A..............A
A..............A
.....CCCCCC.....
.....CCCCCC.....
.....CCCCCC.....
.....CCCCCC.....
.....CCCCCC.....
.....CCCCCC.....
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
.....CCCCCC.....
.....CCCCCC.....
.....CCCCCC.....
.....CCCCCC.....
.....CCCCCC.....
.....CCCCCC.....
A..............A
A..............B
A..............A
A..............A
AAABA......AAAAA

layer 6-8
AAAAA......AAAAA
A..............A
A..............A
A..............A
A..............A
.....CCCCCC.....
.....CCCCCC.....
.....CCCCCC.....
.....CCCCCC.....
.....CCCCCC.....
.....CCCCCC.....
A..............A
A..............A
A..............A
A..............A
AAAAA......AAAAA

layer 9-12
AAAAA.........AA
A..............A
A..............A
A..............A
A..............A
.....CCCCCC.....
.....CCCCCC.....
.....CCCCCC.....
.....CCCCCC.....
.....CCCCCC.....
.....CCCCCC.....
A..............A
A..............A
A..............A
A..............A
AA.........AAAAA

layer 13-14
AAAAA......AAAAA
A..............A
A..............A
A..............A
A..............A
.....CCCCCC.....
.....CCCCCC.....
.....CCCCCC.....
.....CCCCCC.....
.....CCCCCC.....
.....CCCCCC.....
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
