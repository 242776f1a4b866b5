# Drawn by tools/rooms.py.
A br_core:concrete_dirty_dark_grey
B br_core:concrete_dirty_grey
C br_core:ceiling_light_0
D br_core:doorframe_0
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
AAAAAAAA....AAAAAAAA
A....B.............A
A....B.............A
A....B.............A
A...GG........GG...A
A...GG....B...GG...A
A..................A
A..................A
........III.........
........IJI.........
....................
....................
A..................A
A..................A
AB.BEE........EE...A
A...EE........EE...A
A....B.............A
A..................A
A....B.............A
AAAAAAAA....AAAAAAAA

layer 3
AAAAAAAA....AAAAAAAA
A....B.............A
A....B.............A
A....B.............A
A...HB........H....A
A.........B........A
A..................A
A..................A
........III.........
........IJI.........
....................
....................
A..................A
A..................A
AB.BEE........EE...A
A...EE........EE...A
A....B.............A
A..................A
A....B.............A
AAAAAAAA....AAAAAAAA

layer 4
AAAAAAAA....AAAAAAAA
A....B.............A
A....B.............A
A....B.............A
A...HB........H....A
A.........B........A
A..................A
A..................A
........III.........
........III.........
....................
....................
A..................A
A..................A
ABDBEE........EE...A
A...EE........EE...A
A....B.............A
A....D.............A
A....B.............A
AAAAAAAA....AAAAAAAA

layer 5
AAAAAAAA....AAAAAAAA
A....B.............A
A....B.............A
A....B.............A
A...HB........H....A
A.........B........A
A..................A
A..................A
........III.........
........III.........
....................
....................
A..................A
A..................A
ABBBB..............A
A...FB........F....A
A....B.............A
A....B.............A
A....B.............A
AAAAAAAA....AAAAAAAA

layer 6
AAAAAAAA....AAAAAAAA
A....B.............A
A....B.............A
A....B.............A
A...HB........H....A
A.........B........A
A..................A
A..................A
....................
....................
....................
....................
A..................A
A..................A
ABBBB..............A
A...FB........F....A
A....B.............A
A....B.............A
A....B.............A
AAAAAAAA....AAAAAAAA

layer 7-8
AAAAAAAA....AAAAAAAA
A....B.............A
A....B.............A
A....B.............A
A...HB........H....A
A.........B........A
A.........B........A
A.........B........A
..........B.........
..........B.........
....................
....................
A..................A
A..................A
ABBBB..............A
A...FB........F....A
A....B.............A
A....B.............A
A....B.............A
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
BBBBBBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBBBBBB
BBBBBCBBBBBBBBBCBBBB
BBBBBBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBBBBBB
