# A fallen pine.
X default:pine_tree byte 12
x default:pine_tree byte 12 chance 128

layer 0
xXXXXx
