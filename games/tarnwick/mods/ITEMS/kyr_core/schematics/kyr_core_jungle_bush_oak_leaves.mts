# A bush of the jungle floor.
# Drawn by `tools/trees.py jungle_bush_oak_leaves`: change it there.
T kyr_core:jungletree
L kyr_core:leaves
l kyr_core:leaves chance 170

layer 0
.....
.....
.....
.....
.....

layer 1
.lLl.
lLLLl
LLTLL
lLLLl
.lLl.

layer 2
..l..
.LLL.
lLLLl
.LLL.
..l..

layer 3
.....
..l..
.lLl.
..l..
.....
