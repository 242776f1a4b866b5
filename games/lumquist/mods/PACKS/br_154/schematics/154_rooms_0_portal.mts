# Drawn by `tools/rooms.py 154_rooms_0_portal`: change it there.
A br_core:concrete_dirty_dark_grey
B br_core:concrete_dirty_grey
C br_core:ceiling_light_0
D br_core:concrete_dirty_light_grey
E br_core:concrete_rust
F br_core:pipe_connector_green
G br_core:concrete_blue
H br_core:pipe_connector_rust
I br_core:concrete_grey
J br_core:portal_0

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

layer 2
DDDDDDDD....DDDDDDDD
D..................D
D..................D
D..................D
D...GG...GG...GG...D
D...GG...GG...GG...D
D..................D
D..................D
........III.........
........IJI.........
....................
....................
D..................D
D..................D
D...EE...EE...EE...D
D...EE...EE...EE...D
D..................D
D..................D
D..................D
DDDDDDDD....DDDDDDDD

layer 3-4
DDDDDDDD....DDDDDDDD
D..................D
D..................D
D..................D
D...H....H....H....D
D..................D
D..................D
D..................D
........III.........
........IJI.........
....................
....................
D..................D
D..................D
D...EE...EE...EE...D
D...EE...EE...EE...D
D..................D
D..................D
D..................D
DDDDDDDD....DDDDDDDD

layer 5
DDDDDDDD....DDDDDDDD
D..................D
D..................D
D..................D
D...H....H....H....D
D..................D
D..................D
D..................D
........III.........
........III.........
....................
....................
D..................D
D..................D
D..................D
D...F....F....F....D
D..................D
D..................D
D..................D
DDDDDDDD....DDDDDDDD

layer 6
DDDDDDDD....DDDDDDDD
D..................D
D..................D
D..................D
D...H....H....H....D
D..................D
D..................D
D..................D
....................
....................
....................
....................
D..................D
D..................D
D..................D
D...F....F....F....D
D..................D
D..................D
D..................D
DDDDDDDD....DDDDDDDD

layer 7
BBBBBBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBBBBBB
BBCBBBBCBBBBCBBBBCBB
BBBBBBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBBBBBB
BBCBBBBCBBBBCBBBBCBB
BBBBBBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBBBBBB
BBCBBBBCBBBBCBBBBCBB
BBBBBBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBBBBBB
BBCBBBBCBBBBCBBBBCBB
BBBBBBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBBBBBB

layer 8-9
BBBBBBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBBBBBB
