# A bush.
# Drawn by `tools/classic_trees.py bush`: change it there.
F default:bush_stem force
L default:bush_leaves
l default:bush_leaves chance 150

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
