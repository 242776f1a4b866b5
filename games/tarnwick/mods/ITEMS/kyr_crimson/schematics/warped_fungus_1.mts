# A warped fungus with a high hat that narrows in steps.
T kyr_crimson:warped_hyphae
W kyr_crimson:warped_wart_block
w kyr_crimson:warped_wart_block chance 170
S kyr_crimson:shroomlight

layer 0-5
.....
.....
..T..
.....
.....

layer 6
w.W.W
W...w
..T..
W...W
w.W.w

layer 7
WWWWW
W...W
W.T.W
W.S.W
WWWWW

layer 8
.....
.WWW.
.WTW.
.WSW.
.....

layer 9
.....
.WWW.
.WTW.
.WWW.
.....

layer 10
.....
..w..
.wWw.
..w..
.....
