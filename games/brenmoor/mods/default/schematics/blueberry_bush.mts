# A low bush full of blueberries. It begins above the ground.
# Drawn by `tools/classic_trees.py blueberry_bush`: change it there.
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
