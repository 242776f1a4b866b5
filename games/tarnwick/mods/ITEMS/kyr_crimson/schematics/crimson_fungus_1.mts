# A young crimson fungus: a round hat, from whose rim vines hang.
T kyr_crimson:crimson_hyphae
W kyr_nether:nether_wart_block
w kyr_nether:nether_wart_block chance 170
S kyr_crimson:shroomlight
v kyr_crimson:weeping_vines

layer 0-1
.....
.....
..T..
.....
.....

layer 2
.....
.....
v.T..
.....
.....

layer 3
.....
.....
v.T.v
.....
.v...

layer 4
.W.W.
w...W
W.T.W
W...w
.W.W.

layer 5
.WWW.
W...W
W.T.W
W.S.W
.WWW.

layer 6
wWWWw
WWWWW
WWTSW
WWWWW
wWWWw

layer 7
.....
.WWW.
.WWW.
.WWW.
.....
