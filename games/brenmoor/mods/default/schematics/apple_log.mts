# A fallen apple tree.
X default:tree byte 12
x default:tree byte 12 chance 128

layer 0
xXXX
