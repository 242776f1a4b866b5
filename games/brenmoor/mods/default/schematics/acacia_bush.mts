# A bush of the savanna.
# Drawn by `tools/classic_trees.py acacia_bush`: change it there.
F default:acacia_bush_stem force
L default:acacia_bush_leaves
l default:acacia_bush_leaves chance 150

layer 0
...
...
...

layer 1
lLl
LFL
lLl

layer 2
.l.
lLl
.l.
