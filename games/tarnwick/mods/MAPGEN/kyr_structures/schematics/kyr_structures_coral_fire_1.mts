# Two crossed blades of fire coral, ragged like flames.
# Drawn by `tools/rocks.py fire_1`: change it there.
R kyr_ocean:fire_coral_block

layer 0-1
..R..
..R..
RRRRR
..R..
..R..

layer 2
.....
..R..
RRRRR
..R..
..R..

layer 3
.....
..R..
.RRRR
.....
..R..

layer 4
.....
..R..
.RR.R
.....
.....

layer 5-6
.....
.....
..R..
.....
.....
