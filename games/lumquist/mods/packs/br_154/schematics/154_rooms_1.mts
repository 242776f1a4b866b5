# Drawn by tools/rooms.py.
A br_core:concrete_dirty_dark_grey
B br_core:concrete_dirty_grey
C br_core:ceiling_light_0
D br_core:doorframe_0
E br_core:concrete_rust
F br_core:pipe_connector_green
G br_core:concrete_blue
H br_core:pipe_connector_rust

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
A.........B........A
A..................A
A.........B........A
A...GG....B...GGB.BA
A...GG........GG...A
A..................A
A..................A
....................
....................
....................
....................
A..................A
A..................A
A...EE....BB.BEE...A
A...EE........EE...A
A..................A
A..................A
A..................A
AAAAAAAA....AAAAAAAA

layer 3
AAAAAAAA....AAAAAAAA
A.........B........A
A..................A
A.........B........A
A...H.....B...HBB.BA
A..................A
A..................A
A..................A
....................
....................
....................
....................
A..................A
A..................A
A...EE....BB.BEE...A
A...EE........EE...A
A..................A
A..................A
A..................A
AAAAAAAA....AAAAAAAA

layer 4
AAAAAAAA....AAAAAAAA
A.........B........A
A.........D........A
A.........B........A
A...H.....B...HBBDBA
A..................A
A..................A
A..................A
....................
....................
....................
....................
A..................A
A..................A
A...EE....BBDBEE...A
A...EE........EE...A
A..................A
A..................A
A..................A
AAAAAAAA....AAAAAAAA

layer 5-8
AAAAAAAA....AAAAAAAA
A.........B........A
A.........B........A
A.........B........A
A...H.....B...HBBBBA
A..................A
A..................A
A..................A
....................
....................
....................
....................
A..................A
A..................A
A.........BBBBB....A
A...F.........F....A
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
