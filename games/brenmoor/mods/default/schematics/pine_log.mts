# A fallen pine.
# Drawn by `tools/classic_trees.py pine_log`: change it there.
X default:pine_tree byte 12
x default:pine_tree byte 12 chance 128

layer 0
xXXXXx
