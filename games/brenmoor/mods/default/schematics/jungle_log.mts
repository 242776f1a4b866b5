# A fallen jungle tree.
# Drawn by `tools/classic_trees.py jungle_log`: change it there.
X default:jungletree byte 12
x default:jungletree byte 12 chance 128

layer 0
xXXXXx
