# Two low domes of brain coral.
# Drawn by `tools/rocks.py brain_2`: change it there.
R kyr_ocean:brain_coral_block
r kyr_ocean:brain_coral_block chance 150

layer 0-1
..rRr
..RRR
rRrRr
RRR..
rRr..

layer 2
...R.
..RRR
...R.
.R...
.....

layer 3
.....
...R.
.....
.....
.....
