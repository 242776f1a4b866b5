# A tall warped fungus that carries a shelf on its stem.
T kyr_crimson:warped_hyphae
W kyr_crimson:warped_wart_block
w kyr_crimson:warped_wart_block chance 170
S kyr_crimson:shroomlight

layer 0-3
.....
.....
..T..
.....
.....

layer 4
.....
.....
..TWw
..WW.
.....

layer 5-6
.....
.....
..T..
.....
.....

layer 7
W.w.W
.....
w.T.W
.....
W.W.w

layer 8
WWWWW
W...W
W.T.W
WS..W
WWWWW

layer 9
.WWW.
WWWWW
WWTWW
WWWWW
.WWW.

layer 10
.....
.WWW.
.WSW.
.WWW.
.....

layer 11
.....
..W..
.WWw.
..w..
.....
