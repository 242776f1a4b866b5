# Drawn by `tools/rooms.py 96_corner_0`: change it there.
A br_core:concrete_grey
B br_core:concrete_light_grey
C br_core:concrete_white
D br_core:ceiling_light_0
E br_core:concrete_dirty_white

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
BBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBB

layer 2
...............E
...............E
...............E
...............E
...............E
...............E
...............E
...............E
...............E
...............E
...............E
...............E
...............E
...............E
...............E
EEEEEEE..EEEEEEE

layer 3-4
................
................
...............E
...............E
................
................
...............E
...............E
................
................
...............E
...............E
................
................
...............E
EE..EE...E..EE.E

layer 5
................
................
...............E
...............E
................
................
...............E
...............E
................
................
...............E
...............E
................
................
...............E
EE..EE..EE..EE.E

layer 6
...............E
...............E
...............E
...............E
...............E
...............E
...............E
...............E
...............E
...............E
...............E
...............E
...............E
...............E
...............E
EEEEEEEEEEEEEEEE

layer 7
CCCCCCCCCCCCCCCC
CCCCCCCCCCCCCCCC
CCCCCCCCCCCCCCCC
CCCCCCCCCCCCCCCC
CCCCCCCCCCCDCCCC
CCCCCCCCCCCCCCCC
CCCCCCCCCCCCCCCC
CCCCCCCCCCCCCCCC
CCCCCCCCCCCCCCCC
CCCCCCCCCCCCCCCC
CCCCCCCCCCCCCCCC
CCCCDCCCCCCCCCCC
CCCCCCCCCCCCCCCC
CCCCCCCCCCCCCCCC
CCCCCCCCCCCCCCCC
CCCCCCCCCCCCCCCC
