# A slender crimson fungus with two hats, a small one below the other.
T kyr_crimson:crimson_hyphae
W kyr_nether:nether_wart_block
w kyr_nether:nether_wart_block chance 170
S kyr_crimson:shroomlight
v kyr_crimson:weeping_vines

layer 0-3
.....
.....
..T..
.....
.....

layer 4
.....
..W..
.WTW.
..w..
.....

layer 5
.....
.wSw.
.WTW.
.WWw.
.....

layer 6
.....
.....
v.T..
.....
.....

layer 7
.....
.....
v.T..
.....
.v...

layer 8
.w.W.
W...w
W.T.W
w...W
.W.w.

layer 9
.WWW.
W.S.W
W.T.W
W...W
.WWW.

layer 10
wWWWw
WWWWW
WSTWW
WWWWW
wWWWw

layer 11
.....
.WWW.
.WWW.
.WWw.
.....
