# A small mossy boulder.
# Drawn by `tools/rocks.py boulder_small`: change it there.
R kyr_core:mossycobble

layer 0
...
.R.
...

layer 1
RRR
RRR
RRR

layer 2
.R.
RRR
.R.
