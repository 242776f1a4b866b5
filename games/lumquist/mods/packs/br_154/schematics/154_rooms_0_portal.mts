# Drawn by tools/rooms.py.
A br_core:concrete_dirty_dark_grey
B br_core:concrete_dirty_grey
C br_core:ceiling_light_0
D br_core:concrete_rust
E br_core:pipe_connector_green
F br_core:concrete_blue
G br_core:pipe_connector_rust
H br_core:concrete_grey
I br_core:portal_0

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
A..................A
A..................A
A..................A
A...FF...FF...FF...A
A...FF...FF...FF...A
A..................A
A..................A
........HHH.........
........HIH.........
....................
....................
A..................A
A..................A
A...DD...DD...DD...A
A...DD...DD...DD...A
A..................A
A..................A
A..................A
AAAAAAAA....AAAAAAAA

layer 3
AAAAAAAA....AAAAAAAA
A..................A
A..................A
A..................A
A...G....G....G....A
A..................A
A..................A
A..................A
........HHH.........
........HIH.........
....................
....................
A..................A
A..................A
A...DD...DD...DD...A
A...DD...DD...DD...A
A..................A
A..................A
A..................A
AAAAAAAA....AAAAAAAA

layer 4
AAAAAAAA....AAAAAAAA
A..................A
A..................A
A..................A
A...G....G....G....A
A..................A
A..................A
A..................A
........HHH.........
........HHH.........
....................
....................
A..................A
A..................A
A...DD...DD...DD...A
A...DD...DD...DD...A
A..................A
A..................A
A..................A
AAAAAAAA....AAAAAAAA

layer 5
AAAAAAAA....AAAAAAAA
A..................A
A..................A
A..................A
A...G....G....G....A
A..................A
A..................A
A..................A
........HHH.........
........HHH.........
....................
....................
A..................A
A..................A
A..................A
A...E....E....E....A
A..................A
A..................A
A..................A
AAAAAAAA....AAAAAAAA

layer 6-8
AAAAAAAA....AAAAAAAA
A..................A
A..................A
A..................A
A...G....G....G....A
A..................A
A..................A
A..................A
....................
....................
....................
....................
A..................A
A..................A
A..................A
A...E....E....E....A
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
