# Drawn by `tools/rooms.py 31_10h_balcony_6_portal`: change it there.
A br_core:concrete_grey
B br_core:carpet_rust_1
C br_core:concrete_white
D br_core:wallpaper_white_1
E br_core:ceiling_light_0
F br_core:concrete_light_grey
G br_core:handrail
H br_core:concrete_white_post
I br_core:portal_0

layer 0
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

layer 1
FFFFFFFFFFFFFFFFFFFF
FFFFFFFFFFFFFFFFFFFF
FFFFFFFFFFFFFFFFFFFF
FFFFFFFFFFFFFFFFFFFF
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

layer 2
GGGGGGGGGGGGGGGGGGGG
H....H....H....H....
....................
....................
DDDDDDDD....DDDDDDDD
D......D....D......D
D......D....D......D
DDD.DDDD....DDD.DDDD
....................
....................
....................
....................
DDD.DDDD....DDD..DDD
D......D....D......D
D......D....D......D
D......D....D......D
D......D....D..I...D
D......D....D......D
D......D....D......D
DDDDDDDD....DDDDDDDD

layer 3-4
....................
H....H....H....H....
....................
....................
DDDDDDDD....DD....DD
D......D....D......D
D......D....D......D
DDD.DDDD....DDD.DDDD
....................
....................
....................
....................
DDD.DDDD....DDD..DDD
D......D....D......D
D......D....D......D
D......D....D......D
D......D....D..I...D
D......D....D......D
D......D....D......D
DD....DD....DD....DD

layer 5
....................
H....H....H....H....
....................
....................
DDDDDDDD....DD....DD
D......D....D......D
D......D....D......D
DDDDDDDD....DDDDDDDD
....................
....................
....................
....................
DDDDDDDD....DDDDDDDD
D......D....D......D
D......D....D......D
D......D....D......D
D......D....D......D
D......D....D......D
D......D....D......D
DD....DD....DD....DD

layer 6
....................
H....H....H....H....
....................
....................
DDDDDDDD....DDDDDDDD
D......D....D......D
D......D....D......D
DDDDDDDD....DDDDDDDD
....................
....................
....................
....................
DDDDDDDD....DDDDDDDD
D......D....D......D
D......D....D......D
D......D....D......D
D......D....D......D
D......D....D......D
D......D....D......D
DDDDDDDD....DDDDDDDD

layer 7
....................
H....H....H....H....
....................
....................
DDDDDDDDDDDDDDDDDDDD
DDDDDDDDDDDDDDDDDDDD
DDDEDDDDDDDDDDDEDDDD
DDDDDDDDDDDDDDDDDDDD
DDDDDDDDDDDDDDDDDDDD
DDDDDDDDDDDDDDDDDDDD
DDDEDDDDDDDDDDDDEDDD
DDDDDDDDDDDDDDDDDDDD
DDDDDDDDDDDDDDDDDDDD
DDDDDDDDDDDDDDDDDDDD
DDDDDDDDDDDDDDDDDDDD
DDDDDDDDDDDDDDDDDDDD
DDDEDDDDDDDDDDDEDDDD
DDDDDDDDDDDDDDDDDDDD
DDDDDDDDDDDDDDDDDDDD
DDDDDDDDDDDDDDDDDDDD

layer 8-9
....................
H....H....H....H....
....................
....................
CCCCCCCCCCCCCCCCCCCC
CCCCCCCCCCCCCCCCCCCC
CCCCCCCCCCCCCCCCCCCC
CCCCCCCCCCCCCCCCCCCC
CCCCCCCCCCCCCCCCCCCC
CCCCCCCCCCCCCCCCCCCC
CCCCCCCCCCCCCCCCCCCC
CCCCCCCCCCCCCCCCCCCC
CCCCCCCCCCCCCCCCCCCC
CCCCCCCCCCCCCCCCCCCC
CCCCCCCCCCCCCCCCCCCC
CCCCCCCCCCCCCCCCCCCC
CCCCCCCCCCCCCCCCCCCC
CCCCCCCCCCCCCCCCCCCC
CCCCCCCCCCCCCCCCCCCC
CCCCCCCCCCCCCCCCCCCC
