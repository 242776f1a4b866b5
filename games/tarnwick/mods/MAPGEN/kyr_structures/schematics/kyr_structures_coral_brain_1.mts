# A dome of brain coral.
# Drawn by `tools/rocks.py brain_1`: change it there.
R kyr_ocean:brain_coral_block
r kyr_ocean:brain_coral_block chance 150

layer 0-1
..r..
.RRR.
rRRRr
.RRR.
..r..

layer 2
.....
.RRR.
.RRR.
.RRR.
.....

layer 3
.....
..r..
.rRr.
..r..
.....
