# Drawn by tools/rooms.py.
A br_core:concrete_dirty_dark_grey
B br_core:concrete_dirty_grey
C br_core:ceiling_light_0
D br_core:concrete_grey
E br_core:ladder_steel_0 byte 2
F br_core:concrete_dirty_grey_slab

layer 0-1
AAAAAAAAAAAAAAAAAAAA
AAAAAAAAAAAAAAAAAAAA
AAAAAAAAAAAAAAAAAAAA
AAAAAAAAAAAAAAAAAAAA
AAAAAAAAAAAAAAAAAAAA
AAAAAAAAAAAAAAAAAAAA
AAAAAAAAAAAAAAAAAAAA
AAAAAAAAAAAAAAAAAAAA
AAAAAAAAAAAAAAAAAAAA
AAAAAAAAAAAAAAAAAAAA
AAAAAAAAAAAAAAAAAAAA
AAAAAAAAAAAAAAAAAAAA
AAAAAAAAAAAAAAAAAAAA
AAAAAAAAAAAAAAAAAAAA
AAAAAAAAAAAAAAAAAAAA
AAAAAAAAAAAAAAAAAAAA
AAAAAAAAAAAAAAAAAAAA
AAAAAAAAAAAAAAAAAAAA
AAAAAAAAAAAAAAAAAAAA
AAAAAAAAAAAAAAAAAAAA

layer 2-8
AAAAAAAA....AAAAAAAA
A..................A
A..................A
A..................A
A..................A
A..................A
A..................A
A..................A
....................
...........ED.......
....................
....................
A..................A
A..................A
A..................A
A..................A
A..................A
A..................A
A..................A
AAAAAAAA....AAAAAAAA

layer 9
BBBBBBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBBBBBB
BBBBBCBBBBBBBBBCBBBB
BBBBBBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBBBBBB
BBBBBBBB....BBBBBBBB
BBBBBBBB...EDBBBBBBB
BBBBBBBB....BBBBBBBB
BBBBBBBB....BBBBBBBB
BBBBBBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBBBBBB
BBBBBCBBBBBBBBBCBBBB
BBBBBBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBBBBBB

layer 10
....................
....................
....................
....................
....................
....................
....................
....................
....................
....................
.......F....F.......
.......F....F.......
.......F....F.......
....................
....................
....................
....................
....................
....................
....................

layer 19
