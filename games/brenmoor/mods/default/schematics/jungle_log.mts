# A fallen jungle tree.
X default:jungletree byte 12
x default:jungletree byte 12 chance 128

layer 0
xXXXXx
