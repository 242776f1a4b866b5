# A round tree, four to six nodes high.
T meadow:tree force
L meadow:leaves
l meadow:leaves chance 128

layer 0-1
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
lLLLl
LLLLL
LLTLL
LLLLL
lLLLl

layer 5
lLLLl
LLLLL
LLTLL
LLLLL
lLLLl

layer 6
.....
.lLl.
.LLL.
.lLl.
.....
