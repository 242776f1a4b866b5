# A gateway between two caps of bedrock.
# Drawn by `tools/buildings.py end_gateway_portal`: change it there.
B kyr_core:bedrock
G kyr_portals:portal_gateway

layer 0
...
.B.
...

layer 1
.B.
BBB
.B.

layer 2
...
.G.
...

layer 3
.B.
BBB
.B.

layer 4
...
.B.
...
