# A small house in the woods that nobody should enter alone.
# Drawn by `tools/buildings.py woodland_outpost`: change it there.
- air force
L kyr_core:darktree
P kyr_core:darkwood
B kyr_core:birchwood
D kyr_deepslate:deepslate
R kyr_wool:red_carpet
r kyr_wool:brown_carpet
G kyr_core:glass
W kyr_heads:wither_skeleton byte 0
K kyr_barrels:barrel_closed
S kyr_books:bookshelf
c kyr_chests:chest_small byte 2
t kyr_torches:torch byte 1
l kyr_core:ladder byte 3
s kyr_stairs:slab_darkwood

layer 0
LPPPPLPPPPLPPPPLP
LDDDDDDDDDDDDDDDL
PDDDDDDDDDDDDDDDP
PDDDDDDDDDDDDDDDP
PDDDDDDDDDDDDDDDP
PDDDDDDDDDDDDDDDP
LDDDDDDDDDDDDDDDL
PDDDDDDDDDDDDDDDP
PDDDDDDDDDDDDDDDP
PDDDDDDDDDDDDDDDP
PDDDDDDDDDDDDDDDP
LDDDDDDDDDDDDDDDL
PDDDDDDDDDDDDDDDP
PDDDDDDDDDDDDDDDP
PDDDDDDDDDDDDDDDP
PDDDDDDDDDDDDDDDP
LPPPPLPPPPLPPPPLL

layer 1
LPPPPLPPPPLPPPPLP
Lc------P---SSS-L
P-----t-P-------P
P-------P-------P
P---------------P
P-------P-------P
L-------P-t-----L
Pl------P------WP
PPPP-PPPPPPP-PPPP
P-------P-------P
P-rrrrr-P-------P
L-rrrrr-P-------L
P-rrrrr---------P
P-rrrrr-P-------P
P-rrrrr-P-------P
P-------P-----KKP
LPPPP--PPPLPPPPLL

layer 2
LPGGPLPGGPLPGGPLP
L-------P---SSS-L
P-------P-------P
G-------P-------G
G---------------G
P-------P-------P
L-------P-------L
Pl------P-------P
GPPP-PPPPPPP-PPPG
G-------P-------G
P-------P-------P
L-------P-------L
P---------------P
G-------P-------G
G-------P-------G
P-------P-------P
LPGGP--GGPLPGGPLL

layer 3
LPGGPLPGGPLPGGPLP
L-------P---SSS-L
P-------P-------P
G-------P-------G
G-------P-------G
P-------P-------P
L-------P-------L
Pl------P-------P
GPPPPPPPPPPPPPPPG
G-------P-------G
P-------P-------P
L-------P-------L
P-------P-------P
G-------P-------G
G-------P-------G
P-------P-------P
LPGGP--GGPLPGGPLL

layer 4
LPPPPLPPPPLPPPPLP
L-------P-------L
P-------P-------P
P-------P-------P
P-------P-------P
P-------P-------P
L-------P-------L
Pl------P-------P
PPPPPPPPPPPPPPPPP
P-------P-------P
P-------P-------P
L-------P-------L
P-------P-------P
P-------P-------P
P-------P-------P
P-------P-------P
LPPPPLPPPPLPPPPLL

layer 5
LPPPPLPPPPLPPPPLP
LBBBBBBBBBBBBBBBL
PBBBBBBBBBBBBBBBP
PBBBBBBBBBBBBBBBP
PBBBBBBBBBBBBBBBP
PBBBBBBBBBBBBBBBP
LBBBBBBBBBBBBBBBL
PlBBBBBBBBBBBBBBP
PBBBBBBBBBBBBBBBP
PBBBBBBBBBBBBBBBP
PBBBBBBBBBBBBBBBP
LBBBBBBBBBBBBBBBL
PBBBBBBBBBBBBBBBP
PBBBBBBBBBBBBBBBP
PBBBBBBBBBBBBBBBP
PBBBBBBBBBBBBBBBP
LPPPPLPPPPLPPPPLL

layer 6
LPPPPLPPPPLPPPPLP
Lc------P---SSS-L
P-----t-P-------P
P-------P-------P
P---------------P
P-------P-------P
L-------P-t-----L
P-------P------WP
PPPP-PPPPPPP-PPPP
P-------P-------P
P-RRRRR-P-------P
L-RRRRR-P-------L
P-RRRRR---------P
P-RRRRR-P-------P
P-RRRRR-P-------P
P-------P-----KKP
LPPPPLPPPPLPPPPLL

layer 7
LPGGPLPGGPLPGGPLP
L-------P---SSS-L
P-------P-------P
G-------P-------G
G---------------G
P-------P-------P
L-------P-------L
P-------P-------P
GPPP-PPPPPPP-PPPG
G-------P-------G
P-------P-------P
L-------P-------L
P---------------P
G-------P-------G
G-------P-------G
P-------P-------P
LPGGPLPGGPLPGGPLL

layer 8
LPGGPLPGGPLPGGPLP
L-------P---SSS-L
P-------P-------P
G-------P-------G
G-------P-------G
P-------P-------P
L-------P-------L
P-------P-------P
GPPPPPPPPPPPPPPPG
G-------P-------G
P-------P-------P
L-------P-------L
P-------P-------P
G-------P-------G
G-------P-------G
P-------P-------P
LPGGPLPGGPLPGGPLL

layer 9
LPPPPLPPPPLPPPPLP
L-------P-------L
P-------P-------P
P-------P-------P
P-------P-------P
P-------P-------P
L-------P-------L
P-------P-------P
PPPPPPPPPPPPPPPPP
P-------P-------P
P-------P-------P
L-------P-------L
P-------P-------P
P-------P-------P
P-------P-------P
P-------P-------P
LPPPPLPPPPLPPPPLL

layer 10
LBBBBLBBBBLBBBBLB
LBBBBBBBBBBBBBBBL
BBBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBBB
LBBBBBBBBBBBBBBBL
BBBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBBB
LBBBBBBBBBBBBBBBL
BBBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBBB
LBBBBLBBBBLBBBBLL

layer 11
sssssssssssssssss
sssssssssssssssss
sssssssssssssssss
sssPPPPPPPPPPPsss
sssPPPPPPPPPPPsss
sssPPPPPPPPPPPsss
sssPPPPPPPPPPPsss
sssPPPPPPPPPPPsss
sssPPPPPPPPPPPsss
sssPPPPPPPPPPPsss
sssPPPPPPPPPPPsss
sssPPPPPPPPPPPsss
sssPPPPPPPPPPPsss
sssPPPPPPPPPPPsss
sssssssssssssssss
sssssssssssssssss
sssssssssssssssss
