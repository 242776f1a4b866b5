# A pine with snow on its boughs.
# Drawn by `tools/classic_trees.py snowy_pine_tree_from_sapling`: change it there.
F default:pine_tree force
T default:pine_tree
S default:snow
L default:pine_needles

layer 0
.....
.....
.....
.....
.....

layer 1
.....
.....
..F..
.....
.....

layer 2-4
.....
.....
..T..
.....
.....

layer 5
.LLL.
LLLLL
LLTLL
LLLLL
.LLL.

layer 6
.SLS.
SLLLS
LLTLL
SLLLS
.SLS.

layer 7
..S..
.SSS.
SSTSS
.SSS.
..S..

layer 8
.LLL.
LLLLL
LLTLL
LLLLL
.LLL.

layer 9
.SSS.
SLLLS
SLTLS
SLLLS
.SSS.

layer 10
.....
.SSS.
.STS.
.SSS.
.....

layer 11
..L..
.LLL.
LLTLL
.LLL.
..L..

layer 12
..S..
.LLL.
SLTLS
.LLL.
..S..

layer 13
.....
.SSS.
.SLS.
.SSS.
.....

layer 14
.....
.....
..L..
.....
.....

layer 15
.....
.....
..S..
.....
.....
