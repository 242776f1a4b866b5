# A boulder that the ice has left behind, deep in moss.
# Drawn by `tools/rocks.py boulder`: change it there.
R kyr_core:mossycobble
r kyr_core:mossycobble chance 150

layer 0
.....
.RRRR
rRRRR
.RRR.
.....

layer 1
.rRr.
RRRRR
RRRRR
RRRRR
.rR..

layer 2
.rr..
rRRRR
RRRRR
rRRR.
.rr..

layer 3
.....
.rR..
.RRr.
.rR..
.....
