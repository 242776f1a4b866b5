# The skull of a beast, with hollow eyes and an open mouth.
B kyr_core:bone_block

layer 0
.BBB.
B...B
B...B
B...B
.BBB.

layer 1
.BBB.
B...B
B...B
B...B
B.B.B

layer 2
.BBB.
B...B
B...B
.....
.....

layer 3
.BBB.
B...B
B...B
B...B
B.B.B

layer 4
.BBB.
B...B
BBBBB
BBBBB
BB.BB

layer 5
BBBBB
B...B
B...B
B...B
B.B.B

layer 6
BBBBB
BBBBB
BBBBB
BBBBB
BBBBB

layer 7
.....
.BBB.
.BBB.
.BBB.
.....
