# A spike of ice, as high as a house; some are up to three nodes higher.
# Drawn by `tools/rocks.py ice_spike_small`: change it there.
R kyr_core:packed_ice
r kyr_core:packed_ice chance 150

layer 0-1
.RRR.
RRRRR
RRRRR
RRRRR
.RRR.

layer 2
.rrr.
rRRRr
rRRRr
rRRRr
.rrr.

layer 3-4
.....
.RRR.
.RRR.
.RRR.
.....

layer 5 chance 128
.....
..R..
.RRR.
..R..
.....

layer 6
.....
..R..
.RRR.
..R..
.....

layer 7 chance 128
.....
..R..
.RRR.
..R..
.....

layer 8
.....
..R..
.RRR.
..R..
.....

layer 9
.....
.....
..R..
.....
.....

layer 10 chance 128
.....
.....
..R..
.....
.....

layer 11
.....
.....
..R..
.....
.....
