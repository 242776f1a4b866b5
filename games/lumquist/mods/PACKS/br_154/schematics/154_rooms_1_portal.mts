# Drawn by `tools/rooms.py 154_rooms_1_portal`: change it there.
A br_core:concrete_dirty_dark_grey
B br_core:concrete_dirty_grey
C br_core:ceiling_light_0
D br_core:concrete_dirty_light_grey
E br_core:concrete_dirty_light_grey_skirting
F br_core:doorframe_0
G br_core:concrete_rust
H br_core:pipe_connector_green
I br_core:concrete_blue
J br_core:pipe_connector_rust
K br_core:concrete_grey
L br_core:portal_0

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
D....E.............D
D....E.............D
D....E.............D
D...II........II...D
D...II....E...II...D
D..................D
D..................D
........KKK.........
........KLK.........
....................
....................
D..................D
D..................D
DE.EGG........GG...D
D...GG........GG...D
D....E.............D
D..................D
D....E.............D
DDDDDDDD....DDDDDDDD

layer 3-4
DDDDDDDD....DDDDDDDD
D....D.............D
D....D.............D
D....D.............D
D...JD........J....D
D.........D........D
D..................D
D..................D
........KKK.........
........KLK.........
....................
....................
D..................D
D..................D
DD.DGG........GG...D
D...GG........GG...D
D....D.............D
D..................D
D....D.............D
DDDDDDDD....DDDDDDDD

layer 5
DDDDDDDD....DDDDDDDD
D....D.............D
D....D.............D
D....D.............D
D...JD........J....D
D.........D........D
D..................D
D..................D
........KKK.........
........KKK.........
....................
....................
D..................D
D..................D
DDFDD..............D
D...HD........H....D
D....D.............D
D....F.............D
D....D.............D
DDDDDDDD....DDDDDDDD

layer 6
DDDDDDDD....DDDDDDDD
D....D.............D
D....D.............D
D....D.............D
D...JD........J....D
D.........D........D
D..................D
D..................D
....................
....................
....................
....................
D..................D
D..................D
DDDDD..............D
D...HD........H....D
D....D.............D
D....D.............D
D....D.............D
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
