# A great bush of the jungle floor, with two stems.
# Drawn by `tools/trees.py jungle_bush_oak_leaves_2`: change it there.
T kyr_core:jungletree
L kyr_core:leaves
l kyr_core:leaves chance 170

layer 0
.......
..lll..
.lLLL..
.lLLLl.
.lLLLL.
...lLl.
.......

layer 1
..ll...
.lLLLl.
lLLLLL.
lLLTLLl
.LLLTLL
.lLLLLL
...lLL.

layer 2
..lll..
.LLLLl.
lLLLLL.
lLLTLLl
lLLLTLl
.lLLLLl
....ll.

layer 3
.......
..lLl..
.lLLLl.
.LLLLl.
.lLLLl.
..lll..
.......
