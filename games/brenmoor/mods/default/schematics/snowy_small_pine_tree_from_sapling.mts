# A small pine with snow on its boughs.
# Drawn by `tools/classic_trees.py snowy_small_pine_tree_from_sapling`: change it there.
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

layer 2
.....
.....
..T..
.....
.....

layer 3
.LLL.
LLLLL
LLTLL
LLLLL
.LLL.

layer 4
.SSS.
SLLLS
SLTLS
SLLLS
.SSS.

layer 5
..L..
.LLL.
LLTLL
.LLL.
..L..

layer 6
..S..
.SSS.
SSTSS
.SSS.
..S..

layer 7
.....
.LLL.
.LLL.
.LLL.
.....

layer 8
.....
.SSS.
.SLS.
.SSS.
.....

layer 9
.....
.....
..S..
.....
.....
