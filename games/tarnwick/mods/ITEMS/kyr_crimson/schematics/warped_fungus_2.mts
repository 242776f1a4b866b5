# A small warped fungus, hardly higher than a person.
T kyr_crimson:warped_hyphae
W kyr_crimson:warped_wart_block
w kyr_crimson:warped_wart_block chance 170
S kyr_crimson:shroomlight

layer 0-2
.....
.....
..T..
.....
.....

layer 3
..W..
.w.W.
W.T.W
.W.w.
..W..

layer 4
.WWW.
WWWWW
WWTSW
WWWWW
.WWW.

layer 5
.....
.wWw.
.WWW.
.wWw.
.....
