# A huge red mushroom: a round hat that hangs down around its stem, hollow inside. Some stand a node higher than others.
# Skin is on the outside; the letters lie around the s as they do on a keyboard, and in capitals where more of the hat is above.
T kyr_mushrooms:red_mushroom_block_stem
q kyr_mushrooms:red_mushroom_block_cap_100110
w kyr_mushrooms:red_mushroom_block_cap_100010
e kyr_mushrooms:red_mushroom_block_cap_101010
a kyr_mushrooms:red_mushroom_block_cap_100100
s kyr_mushrooms:red_mushroom_block_cap_100000
d kyr_mushrooms:red_mushroom_block_cap_101000
z kyr_mushrooms:red_mushroom_block_cap_100101
x kyr_mushrooms:red_mushroom_block_cap_100001
c kyr_mushrooms:red_mushroom_block_cap_101001
Q kyr_mushrooms:red_mushroom_block_cap_000110
W kyr_mushrooms:red_mushroom_block_cap_000010
E kyr_mushrooms:red_mushroom_block_cap_001010
A kyr_mushrooms:red_mushroom_block_cap_000100
D kyr_mushrooms:red_mushroom_block_cap_001000
Z kyr_mushrooms:red_mushroom_block_cap_000101
X kyr_mushrooms:red_mushroom_block_cap_000001
C kyr_mushrooms:red_mushroom_block_cap_001001

layer 0
.....
.....
.....
.....
.....

layer 1-3
.....
.....
..T..
.....
.....

layer 4 chance 128
.....
.....
..T..
.....
.....

layer 5-6
.QWE.
Q...E
A.T.D
Z...C
.ZXC.

layer 7
.qwe.
q...e
a.T.d
z...c
.zxc.

layer 8
.....
.qwe.
.asd.
.zxc.
.....
