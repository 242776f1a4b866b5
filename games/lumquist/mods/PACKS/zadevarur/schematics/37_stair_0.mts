# Drawn by `tools/rooms.py 37_stair_0`: change it there.
A br_core:pool_tiles_0
B br_core:concrete_white
C br_core:white
D br_core:pool_tiles_1
E br_core:pool_tiles_2
F br_core:pool_tiles_2_stair byte 0
G br_core:water_source
H br_core:water_source_top

layer 0-13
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

layer 14-15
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

layer 16-18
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
AAGGGGGAAAAAAAAAAAAA
AAGGGGGAAAAAAAAAAAAA
AAGGGGGAAAAAAAAAAAAA
AAGGGGGAAAAAAAAAAAAA
AAGGGGGAAAAAAAAAAAAA
AAGGGGGAAAAAAAAAAAAA
AAGGGGGAAAAAAAAAAAAA
AAAAAAAAAAAAAAAAAAAA
AAAAAAAAAAAAAAAAAAAA

layer 19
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
AAHHHHHAAAAAAAAAAAAA
AAHHHHHAAAAAAAAAAAAA
AAHHHHHAAAAAAAAAAAAA
AAHHHHHAAAAAAAAAAAAA
AAHHHHHAAAAAAAAAAAAA
AAHHHHHAAAAAAAAAAAAA
AAHHHHHAAAAAAAAAAAAA
AAAAAAAAAAAAAAAAAAAA
AAAAAAAAAAAAAAAAAAAA

layer 20
DDDDDDD......DDDDDDD
D..................D
D..................D
D..................D
D..................D
D..................D
D..................D
........EEE.........
........EEE.........
........EEE.........
........FFF.........
....................
....................
D..................D
D..................D
D..................D
D..................D
D..................D
D..................D
DDDDDDD......DDDDDDD

layer 21
DDDDDDD......DDDDDDD
D..................D
D..................D
D..................D
D..................D
D..................D
D..................D
........EEE.........
........EEE.........
........FFF.........
....................
....................
....................
D..................D
D..................D
D..................D
D..................D
D..................D
D..................D
DDDDDDD......DDDDDDD

layer 22
DDDDDDD......DDDDDDD
D..................D
D..................D
D..................D
D..................D
D..................D
D..................D
........EEE.........
........FFF.........
....................
....................
....................
....................
D..................D
D..................D
D..................D
D..................D
D..................D
D..................D
DDDDDDD......DDDDDDD

layer 23
DDDDDDD......DDDDDDD
D..................D
D...EEEEEEEEEEEE...D
D...EEEEEEEEEEEE...D
D...EEEEEEEEEEEE...D
D...EEEEEEEEEEEE...D
D...EEEEEEEEEEEE...D
....EEEEFFFEEEEE....
....................
....................
....................
....................
....................
D..................D
D..................D
D..................D
D..................D
D..................D
D..................D
DDDDDDD......DDDDDDD

layer 24-27
DDDDDDD......DDDDDDD
D..................D
D..................D
D..................D
D..................D
D..................D
D..................D
....................
....................
....................
....................
....................
....................
D..................D
D..................D
D..................D
D..................D
D..................D
D..................D
DDDDDDD......DDDDDDD

layer 28
BBBBBBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBBBBBB
BBCBBBBCBBBBCBBBBCBB
BBBBBBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBBBBBB
BBCBBBBCBBBBCBBBBCBB
BBBBBBBB....BBBBBBBB
BBBBBBBB....BBBBBBBB
BBBBBBBB....BBBBBBBB
BBBBBBBB....BBBBBBBB
BBCBBBBCBBBBCBBBBCBB
BBBBBBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBBBBBB
BBCBBBBCBBBBCBBBBCBB
BBBBBBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBBBBBB

layer 79
