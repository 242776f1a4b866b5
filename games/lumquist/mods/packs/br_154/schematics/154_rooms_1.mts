# Drawn by tools/rooms.py.
A br_core:concrete_dirty_dark_grey
B br_core:concrete_dirty_grey
C br_core:ceiling_light_0
D br_core:concrete_dirty_light_grey
E br_core:doorframe_0
F br_core:concrete_rust
G br_core:pipe_connector_green
H br_core:concrete_blue
I br_core:pipe_connector_rust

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
D.........D........D
D..................D
D.........D........D
D...HH....D...HHD.DD
D...HH........HH...D
D..................D
D..................D
....................
....................
....................
....................
D..................D
D..................D
D...FF....DD.DFF...D
D...FF........FF...D
D..................D
D..................D
D..................D
DDDDDDDD....DDDDDDDD

layer 3
DDDDDDDD....DDDDDDDD
D.........D........D
D..................D
D.........D........D
D...I.....D...IDD.DD
D..................D
D..................D
D..................D
....................
....................
....................
....................
D..................D
D..................D
D...FF....DD.DFF...D
D...FF........FF...D
D..................D
D..................D
D..................D
DDDDDDDD....DDDDDDDD

layer 4
DDDDDDDD....DDDDDDDD
D.........D........D
D.........E........D
D.........D........D
D...I.....D...IDDEDD
D..................D
D..................D
D..................D
....................
....................
....................
....................
D..................D
D..................D
D...FF....DDEDFF...D
D...FF........FF...D
D..................D
D..................D
D..................D
DDDDDDDD....DDDDDDDD

layer 5-6
DDDDDDDD....DDDDDDDD
D.........D........D
D.........D........D
D.........D........D
D...I.....D...IDDDDD
D..................D
D..................D
D..................D
....................
....................
....................
....................
D..................D
D..................D
D.........DDDDD....D
D...G.........G....D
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
