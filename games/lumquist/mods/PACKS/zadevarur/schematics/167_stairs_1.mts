# Drawn by `tools/rooms.py 167_stairs_1`: change it there.
A br_core:concrete_ruined_grey
B br_core:ceiling_light_0
C br_core:concrete_grey
D br_core:concrete_grey_stair byte 0
E br_core:concrete_grey_stair byte 2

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
.......CCC......
.......CCC......
.......CCC......
.......CCC......
A......CCC.....A
A......CCC.....A
A......CCC.....A
A......DDD.....A
AAAAA......AAAAA

layer 2
AAAAA......AAAAA
A..............A
A..............A
A..............A
A..............A
................
................
.......CCC......
.......CCC......
.......CCC......
.......CCC......
A......CCC.....A
A......CCC.....A
A......DDD.....A
A..............A
AAAAA......AAAAA

layer 3
AAAAA......AAAAA
A..............A
A..............A
A..............A
A..............A
................
................
.......CCC......
.......CCC......
.......CCC......
.......CCC......
A......CCC.....A
A......DDD.....A
A..............A
A..............A
AAAAA......AAAAA

layer 4
AAAAA......AAAAA
A..............A
A..............A
A..............A
A..............A
................
................
.......CCC......
.......CCC......
.......CCC......
.......CCC......
A......DDD.....A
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
.......CCC......
.......CCC......
.......CCC......
.......DDD......
A..............A
A..............B
A..............A
A..............A
AAABA......AAAAA

layer 6
AAAAA......AAAAA
A..............A
A..............A
A..............A
A..............A
................
................
.......CCC......
.......CCC......
.......DDD......
................
A..............A
A..............A
A..............A
A..............A
AAAAA......AAAAA

layer 7
AAAAA......AAAAA
A..............A
A..............A
A..............A
A..............A
................
................
.......CCC......
.......DDD......
................
................
A..............A
A..............A
A..............A
A..............A
AAAAA......AAAAA

layer 8
AAAAA......AAAAA
ACCCCCCCCCCCCCCA
ACCCCCCCCCCCCCCA
ACCCCCCCCCCCCCCA
ACCCCCCCCCCCCCCA
.CCCCCCCCCCCCCC.
.CCCCCCCCCCCCCC.
.......DDD......
................
................
................
A..............A
A..............A
A..............A
A..............A
AAAAA......AAAAA

layer 9
AAAAA......AAAAA
A..............A
A..............A
A..............A
A..............A
................
................
..........EEE...
................
................
................
A..............A
A..............A
A..............A
A..............A
AAAAA......AAAAA

layer 10
AAAAA......AAAAA
A..............A
A..............A
A..............A
A..............A
................
................
................
..........EEE...
................
................
A..............A
A..............A
A..............A
A..............A
AAAAA......AAAAA

layer 11
AAAAA......AAAAA
A..............A
A..............A
A..............A
A..............A
................
................
................
................
..........EEE...
................
A..............A
A..............A
A..............A
A..............A
AAAAA......AAAAA

layer 12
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
..........EEE...
A..............A
A..............A
A..............A
A..............A
AAAAA......AAAAA

layer 13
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
A.........EEE..A
A..............A
A..............A
A..............A
AAAAA......AAAAA

layer 14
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
A.........EEE..A
A..............A
A..............A
AAAAA......AAAAA

layer 15
AAAAAAAAAAAAAAAA
AAAAAAAAAAAAAAAA
AAAAAAA...AAAAAA
AAAAAAA...AAAAAA
AAAAAAA...AAAAAA
AAAAAAA...AAAAAA
AAAAAAA...AAAAAA
AAAAAAA......AAA
AAAAAAA......AAA
AAAAAAA......AAA
AAAAAAA......AAA
AAAAAAA......AAA
AAAAAAA......AAA
AAAAAAA...EEEAAA
AAAAAAA......AAA
AAAAAAAAAAAAAAAA

layer 16
AAAAAAAAAAAAAAAA
AAAAAAAAAAAAAAAA
AAAAAAA...AAAAAA
AAAAAAA...AAAAAA
AAAAAAA...AAAAAA
AAAAAAA...AAAAAA
AAAAAAA...AAAAAA
AAAAAAA......AAA
AAAAAAA......AAA
AAAAAAA......AAA
AAAAAAA......AAA
AAAAAAA......AAA
AAAAAAA......AAA
AAAAAAA......AAA
AAAAAAA...EEEAAA
AAAAAAAAAAAAAAAA

layer 17-20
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

layer 21
AAAAA......ABAAA
A..............A
A..............A
B..............A
A..............A
................
................
................
................
................
................
A..............A
A..............B
A..............A
A..............A
AAABA......AAAAA

layer 22-30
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

layer 31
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
