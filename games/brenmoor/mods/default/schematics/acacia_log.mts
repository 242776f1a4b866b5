# A fallen acacia.
X default:acacia_tree byte 12
x default:acacia_tree byte 12 chance 128

layer 0
XXx
