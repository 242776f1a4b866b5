# A young cherry tree under a cloud of blossoms.
# Drawn by `tools/trees.py tree_1`: change it there.
T kyr_cherry_blossom:cherrytree
L kyr_cherry_blossom:cherryleaves
l kyr_cherry_blossom:cherryleaves chance 170

layer 0-2
.....
.....
..T..
.....
.....

layer 3
.L...
....L
..T..
L....
...L.

layer 4-5
lLLLl
LLLLL
LLTLL
LLLLL
lLLLl

layer 6
..l..
.LLL.
lLLLl
.LLL.
..l..

layer 7
.....
..l..
.lLl.
..l..
.....
