# A fallen aspen.
# Drawn by `tools/classic_trees.py aspen_log`: change it there.
X default:aspen_tree byte 12
x default:aspen_tree byte 12 chance 128

layer 0
xXXXx
