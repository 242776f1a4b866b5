# A slender oak with a crown as round as a ball.
# Drawn by `tools/trees.py oak_balloon`: change it there.
T kyr_core:tree
L kyr_core:leaves

layer 0
.....
.....
.....
.....
.....

layer 1
.....
.....
..T..
.....
.....

layer 2-3 chance 160
.....
.....
..T..
.....
.....

layer 4
.....
..L..
.LTL.
..L..
.....

layer 5
..L..
.LLL.
LLTLL
.LLL.
..L..

layer 6-7
.LLL.
LLLLL
LLTLL
LLLLL
.LLL.

layer 8
..L..
.LLL.
LLLLL
.LLL.
..L..

layer 9
.....
..L..
.LLL.
..L..
.....
