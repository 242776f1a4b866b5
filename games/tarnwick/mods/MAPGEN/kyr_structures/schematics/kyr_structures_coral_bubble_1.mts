# Bubble coral, ball upon ball.
# Drawn by `tools/rocks.py bubble_1`: change it there.
R kyr_ocean:bubble_coral_block
r kyr_ocean:bubble_coral_block chance 150

layer 0
.....
..r..
.rRr.
..r..
.....

layer 1
.....
.rRr.
.RRR.
.rRr.
.....

layer 2-3
.....
..r..
.rRr.
..r..
.....

layer 4
.....
..R..
.RRR.
..R..
.....

layer 5
.....
..r..
.rRr.
..r..
.....
