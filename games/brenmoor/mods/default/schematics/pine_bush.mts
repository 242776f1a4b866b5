# A bush of cold lands.
# Drawn by `tools/classic_trees.py pine_bush`: change it there.
F default:pine_bush_stem force
L default:pine_bush_needles
l default:pine_bush_needles chance 150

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
