# A fallen apple tree.
# Drawn by `tools/classic_trees.py apple_log`: change it there.
X default:tree byte 12
x default:tree byte 12 chance 128

layer 0
xXXX
