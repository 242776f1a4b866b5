# The ribs and backbone of a beast that lies on its belly.
B kyr_core:bone_block
b kyr_core:bone_block chance 200
x kyr_core:bone_block byte 12
z kyr_core:bone_block byte 6

layer 0-4
B...B
.....
B...B
.....
B...B

layer 5
B...B
.....
B...B
.....
B...b

layer 6
xx.xx
.....
xx.xx
.....
xx.bx

layer 7
.xzx.
..z..
.xzx.
..z..
.xzx.
