# The room with the portal to the End: over a pool of lava, up a stair, and guarded.
# Drawn by `tools/buildings.py end_portal_room_simple`: change it there.
- air force
B kyr_core:stonebrick
L kyr_core:lava_source
G kyr_mobspawners:spawner
s kyr_stairs:stair_stonebrick byte 0
t kyr_torches:torch byte 1
n kyr_portals:end_portal_frame byte 0
e kyr_portals:end_portal_frame byte 1
S kyr_portals:end_portal_frame byte 2
w kyr_portals:end_portal_frame byte 3

layer 0
BBBBBBBBBBBBB
BBBBBBBBBBBBB
BBBBBBBBBBBBB
BBBBBBBBBBBBB
BBBBBBBBBBBBB
BBBBBBBBBBBBB
BBBBBBBBBBBBB
BBBBBBBBBBBBB
BBBBBBBBBBBBB
BBBBBBBBBBBBB
BBBBBBBBBBBBB
BBBBBBBBBBBBB
BBBBBBBBBBBBB

layer 1
BBBBBBBBBBBBB
BL-BBBBBBB-LB
B-tBBBBBBBt-B
B--BBBBBBB--B
B--BBLLLBB--B
B--BBLLLBB--B
B--BBLLLBB--B
B--BBBBBBB--B
B--BBBBBBB--B
B----BBB----B
B-t--BBB--t-B
BL---sss---LB
BBBBB---BBBBB

layer 2
BBBBBBBBBBBBB
B--BBBBBBB--B
B--BBBBBBB--B
B--BBBBBBB--B
B--BBLLLBB--B
B--BBLLLBB--B
B--BBLLLBB--B
B--BBBBBBB--B
B--BBBBBBB--B
B----BBB----B
B----sss----B
B-----------B
BBBBB---BBBBB

layer 3
BBBBBBBBBBBBB
B--BBBBBBB--B
B--BBBBBBB--B
B--BBSSSBB--B
B--Be---wB--B
B--Be---wB--B
B--Be---wB--B
B--BBnnnBB--B
B--BBBBBBB--B
B----sss----B
B-----------B
B-----------B
BBBBB---BBBBB

layer 4
BBBBBBBBBBBBB
B-----------B
B-----------B
B-----------B
B-----------B
B-----------B
B-----------B
B-----------B
B-----G-----B
B-----------B
B-----------B
B-----------B
BBBBBBBBBBBBB

layer 5-7
BBBBBBBBBBBBB
B-----------B
B-----------B
B-----------B
B-----------B
B-----------B
B-----------B
B-----------B
B-----------B
B-----------B
B-----------B
B-----------B
BBBBBBBBBBBBB

layer 8
BBBBBBBBBBBBB
BBBBBBBBBBBBB
BBBBBBBBBBBBB
BBBBBBBBBBBBB
BBBBBBBBBBBBB
BBBBBBBBBBBBB
BBBBBBBBBBBBB
BBBBBBBBBBBBB
BBBBBBBBBBBBB
BBBBBBBBBBBBB
BBBBBBBBBBBBB
BBBBBBBBBBBBB
BBBBBBBBBBBBB
