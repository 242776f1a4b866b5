# The tower in the middle of a village, with its bell.
# Drawn by `tools/buildings.py belltower`: change it there.
f kyr_fences:fence
Q kyr_core:stonebrickcarved
q kyr_core:stonebrick
n kyr_bells:bell

layer 0
qqqqq
qqqqq
qqqqq
qqqqq
qqqqq

layer 1
Q...Q
.....
f...f
.....
Q...Q

layer 2-4
Q...Q
.....
.....
.....
Q...Q

layer 5
Q...Q
.....
..n..
.....
Q...Q

layer 6
qqqqq
qqqqq
qqqqq
qqqqq
qqqqq

layer 7
.....
.qqq.
.qqq.
.qqq.
.....

layer 8
.....
.....
..Q..
.....
.....
