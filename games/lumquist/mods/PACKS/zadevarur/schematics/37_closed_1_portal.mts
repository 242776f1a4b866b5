# Drawn by `tools/rooms.py 37_closed_1_portal`: change it there.
A br_core:pool_tiles_0
B br_core:concrete_white
C br_core:white
D br_core:pool_tiles_1
E br_core:pool_tiles_2_slab
F br_core:pool_tiles_2
G br_core:portal_0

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

layer 14-19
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

layer 20
DDDDDDD......DDDDDDD
D..................D
D..................D
D..................D
D...DDDDDDDDDDDD...D
D...D...FFF....D...D
D...D...FGF....D...D
....D..........D....
....D...EEEE...D....
....D...EEEE...D....
....D..........D....
....D..........D....
....D..........D....
D...D..........D...D
D...D..........D...D
D...DDDDD..DDDDD...D
D..................D
D..................D
D..................D
DDDDDDD......DDDDDDD

layer 21-22
DDDDDDD......DDDDDDD
D..................D
D..................D
D..................D
D...DDDDDDDDDDDD...D
D...D...FFF....D...D
D...D...FGF....D...D
....D..........D....
....D..........D....
....D..........D....
....D..........D....
....D..........D....
....D..........D....
D...D..........D...D
D...D..........D...D
D...DDDDD..DDDDD...D
D..................D
D..................D
D..................D
DDDDDDD......DDDDDDD

layer 23
DDDDDDD......DDDDDDD
D..................D
D..................D
D..................D
D...DDDDDDDDDDDD...D
D...D...FFF....D...D
D...D...FFF....D...D
....D..........D....
....D..........D....
....D..........D....
....D..........D....
....D..........D....
....D..........D....
D...D..........D...D
D...D..........D...D
D...DDDDD..DDDDD...D
D..................D
D..................D
D..................D
DDDDDDD......DDDDDDD

layer 24-26
DDDDDDD......DDDDDDD
D..................D
D..................D
D..................D
D...DDDDDDDDDDDD...D
D...D..........D...D
D...D..........D...D
....D..........D....
....D..........D....
....D..........D....
....D..........D....
....D..........D....
....D..........D....
D...D..........D...D
D...D..........D...D
D...DDDDDDDDDDDD...D
D..................D
D..................D
D..................D
DDDDDDD......DDDDDDD

layer 27
DDDDDDD......DDDDDDD
D..................D
D..................D
D..................D
D...DDDDDDDDDDDD...D
D...DDDDDDDDDDDD...D
D...DDDDDDDDDDDD...D
....DDDDDDDDDDDD....
....DDDDDDDDDDDD....
....DDDDDDDDDDDD....
....DDDDDCDDDDDD....
....DDDDDDDDDDDD....
....DDDDDDDDDDDD....
D...DDDDDDDDDDDD...D
D...DDDDDDDDDDDD...D
D...DDDDDDDDDDDD...D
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
