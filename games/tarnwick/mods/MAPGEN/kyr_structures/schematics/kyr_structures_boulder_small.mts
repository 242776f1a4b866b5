# A small mossy boulder.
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
