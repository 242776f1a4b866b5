# A fallen aspen.
X default:aspen_tree byte 12
x default:aspen_tree byte 12 chance 128

layer 0
xXXXx
