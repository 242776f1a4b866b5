# A fallen acacia.
# Drawn by `tools/classic_trees.py acacia_log`: change it there.
X default:acacia_tree byte 12
x default:acacia_tree byte 12 chance 128

layer 0
XXx
