# A ball of bubble coral on a stem.
# Drawn by `tools/rocks.py bubble_2`: change it there.
R kyr_ocean:bubble_coral_block
r kyr_ocean:bubble_coral_block chance 150

layer 0-2
.....
.....
..R..
.....
.....

layer 3
.....
.RRR.
.RRR.
.RRR.
.....

layer 4
..r..
.RRR.
rRRRr
.RRR.
..r..

layer 5
.....
.RRR.
.RRR.
.RRR.
.....
