# A low bush full of blueberries. It begins above the ground.
F default:blueberry_bush_leaves_with_berries force
B default:blueberry_bush_leaves_with_berries
l default:blueberry_bush_leaves chance 128

layer 0
lBl
BFB
lBl

layer 1
...
.B.
...
