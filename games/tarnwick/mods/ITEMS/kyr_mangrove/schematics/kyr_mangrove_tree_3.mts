# A young mangrove with few roots.
# Drawn by `tools/trees.py mangrove_3`: change it there.
T kyr_mangrove:mangrove_tree
R kyr_mangrove:mangrove_roots
L kyr_mangrove:mangroveleaves
l kyr_mangrove:mangroveleaves chance 170
n kyr_core:vine byte 4
s kyr_core:vine byte 5

layer 0-1
...R.
.....
R.R..
.....
.....

layer 2
...R.
...R.
RRR..
.....
.....

layer 3
.....
...R.
.RT..
.....
.....

layer 4
.....
.....
..T..
.....
.....

layer 5
...s.
.....
..T..
.....
.n...

layer 6
...s.
.lll.
.lTl.
.lll.
.n...

layer 7
..ls.
.LLL.
lLLLl
.LLL.
.nl..

layer 8
.....
..l..
.lLl.
..l..
.....
