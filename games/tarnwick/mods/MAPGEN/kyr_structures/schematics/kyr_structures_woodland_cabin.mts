# A dark house of three storeys, deep in the woods.
# Drawn by `tools/buildings.py woodland_cabin`: change it there.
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
LPPPPLPPPPLPPPPLPPPPLPPPPLP
LDDDDDDDDDDDDDDDDDDDDDDDDDL
PDDDDDDDDDDDDDDDDDDDDDDDDDP
PDDDDDDDDDDDDDDDDDDDDDDDDDP
PDDDDDDDDDDDDDDDDDDDDDDDDDP
PDDDDDDDDDDDDDDDDDDDDDDDDDP
LDDDDDDDDDDDDDDDDDDDDDDDDDL
PDDDDDDDDDDDDDDDDDDDDDDDDDP
PDDDDDDDDDDDDDDDDDDDDDDDDDP
PDDDDDDDDDDDDDDDDDDDDDDDDDP
PDDDDDDDDDDDDDDDDDDDDDDDDDP
LDDDDDDDDDDDDDDDDDDDDDDDDDL
PDDDDDDDDDDDDDDDDDDDDDDDDDP
PDDDDDDDDDDDDDDDDDDDDDDDDDP
PDDDDDDDDDDDDDDDDDDDDDDDDDP
PDDDDDDDDDDDDDDDDDDDDDDDDDP
LDDDDDDDDDDDDDDDDDDDDDDDDDL
PDDDDDDDDDDDDDDDDDDDDDDDDDP
PDDDDDDDDDDDDDDDDDDDDDDDDDP
PDDDDDDDDDDDDDDDDDDDDDDDDDP
PDDDDDDDDDDDDDDDDDDDDDDDDDP
LDDDDDDDDDDDDDDDDDDDDDDDDDL
PDDDDDDDDDDDDDDDDDDDDDDDDDP
PDDDDDDDDDDDDDDDDDDDDDDDDDP
PDDDDDDDDDDDDDDDDDDDDDDDDDP
PDDDDDDDDDDDDDDDDDDDDDDDDDP
LPPPPLPPPPLPPPPLPPPPLPPPPLL

layer 1
LPPPPLPPPPLPPPPLPPPPLPPPPLP
Lc-----------P--------SSS-L
P----------t-P------------P
P------------P------------P
P------------P------------P
P------------P------------P
L------------P------------L
P-------------------------P
P------------P------------P
P------------P------------P
P------------P------------P
L------------P-t----------L
Pl-----------P-----------WP
PPPPPP-PPPPPPPPPPPP-PPPPPPP
P------------P------------P
P-rrrrrrrrrr-P------------P
L-rrrrrrrrrr-P------------L
P-rrrrrrrrrr-P------------P
P-rrrrrrrrrr-P------------P
P-rrrrrrrrrr-P------------P
P-rrrrrrrrrr--------------P
L-rrrrrrrrrr-P------------L
P-rrrrrrrrrr-P------------P
P-rrrrrrrrrr-P------------P
P-rrrrrrrrrr-P------------P
P------------P----------KKP
LPPPPLPPPP--PPPLPPPPLPPPPLL

layer 2
LPGGPLPGGPLPGGPLPGGPLPGGPLP
L------------P--------SSS-L
P------------P------------P
G------------P------------G
G------------P------------G
P------------P------------P
L------------P------------L
P-------------------------P
G------------P------------G
G------------P------------G
P------------P------------P
L------------P------------L
Pl-----------P------------P
GPPPPP-PPPPPPPPPPPP-PPPPPPG
G------------P------------G
P------------P------------P
L------------P------------L
P------------P------------P
G------------P------------G
G------------P------------G
P-------------------------P
L------------P------------L
P------------P------------P
G------------P------------G
G------------P------------G
P------------P------------P
LPGGPLPGGP--GGPLPGGPLPGGPLL

layer 3
LPGGPLPGGPLPGGPLPGGPLPGGPLP
L------------P--------SSS-L
P------------P------------P
G------------P------------G
G------------P------------G
P------------P------------P
L------------P------------L
P------------P------------P
G------------P------------G
G------------P------------G
P------------P------------P
L------------P------------L
Pl-----------P------------P
GPPPPPPPPPPPPPPPPPPPPPPPPPG
G------------P------------G
P------------P------------P
L------------P------------L
P------------P------------P
G------------P------------G
G------------P------------G
P------------P------------P
L------------P------------L
P------------P------------P
G------------P------------G
G------------P------------G
P------------P------------P
LPGGPLPGGP--GGPLPGGPLPGGPLL

layer 4
LPPPPLPPPPLPPPPLPPPPLPPPPLP
L------------P------------L
P------------P------------P
P------------P------------P
P------------P------------P
P------------P------------P
L------------P------------L
P------------P------------P
P------------P------------P
P------------P------------P
P------------P------------P
L------------P------------L
Pl-----------P------------P
PPPPPPPPPPPPPPPPPPPPPPPPPPP
P------------P------------P
P------------P------------P
L------------P------------L
P------------P------------P
P------------P------------P
P------------P------------P
P------------P------------P
L------------P------------L
P------------P------------P
P------------P------------P
P------------P------------P
P------------P------------P
LPPPPLPPPPLPPPPLPPPPLPPPPLL

layer 5
LPPPPLPPPPLPPPPLPPPPLPPPPLP
LBBBBBBBBBBBBBBBBBBBBBBBBBL
PBBBBBBBBBBBBBBBBBBBBBBBBBP
PBBBBBBBBBBBBBBBBBBBBBBBBBP
PBBBBBBBBBBBBBBBBBBBBBBBBBP
PBBBBBBBBBBBBBBBBBBBBBBBBBP
LBBBBBBBBBBBBBBBBBBBBBBBBBL
PBBBBBBBBBBBBBBBBBBBBBBBBBP
PBBBBBBBBBBBBBBBBBBBBBBBBBP
PBBBBBBBBBBBBBBBBBBBBBBBBBP
PBBBBBBBBBBBBBBBBBBBBBBBBBP
LBBBBBBBBBBBBBBBBBBBBBBBBBL
PlBBBBBBBBBBBBBBBBBBBBBBBBP
PBBBBBBBBBBBBBBBBBBBBBBBBBP
PBBBBBBBBBBBBBBBBBBBBBBBBBP
PBBBBBBBBBBBBBBBBBBBBBBBBBP
LBBBBBBBBBBBBBBBBBBBBBBBBBL
PBBBBBBBBBBBBBBBBBBBBBBBBBP
PBBBBBBBBBBBBBBBBBBBBBBBBBP
PBBBBBBBBBBBBBBBBBBBBBBBBBP
PBBBBBBBBBBBBBBBBBBBBBBBBBP
LBBBBBBBBBBBBBBBBBBBBBBBBBL
PBBBBBBBBBBBBBBBBBBBBBBBBBP
PBBBBBBBBBBBBBBBBBBBBBBBBBP
PBBBBBBBBBBBBBBBBBBBBBBBBBP
PBBBBBBBBBBBBBBBBBBBBBBBBBP
LPPPPLPPPPLPPPPLPPPPLPPPPLL

layer 6
LPPPPLPPPPLPPPPLPPPPLPPPPLP
Lc-----------P--------SSS-L
P----------t-P------------P
P------------P------------P
P------------P------------P
P------------P------------P
L------------P------------L
P-------------------------P
P------------P------------P
P------------P------------P
P------------P------------P
L------------P-t----------L
Pl-----------P-----------WP
PPPPPP-PPPPPPPPPPPP-PPPPPPP
P------------P------------P
P-RRRRRRRRRR-P------------P
L-RRRRRRRRRR-P------------L
P-RRRRRRRRRR-P------------P
P-RRRRRRRRRR-P------------P
P-RRRRRRRRRR-P------------P
P-RRRRRRRRRR--------------P
L-RRRRRRRRRR-P------------L
P-RRRRRRRRRR-P------------P
P-RRRRRRRRRR-P------------P
P-RRRRRRRRRR-P------------P
P------------P----------KKP
LPPPPLPPPPLPPPPLPPPPLPPPPLL

layer 7
LPGGPLPGGPLPGGPLPGGPLPGGPLP
L------------P--------SSS-L
P------------P------------P
G------------P------------G
G------------P------------G
P------------P------------P
L------------P------------L
P-------------------------P
G------------P------------G
G------------P------------G
P------------P------------P
L------------P------------L
Pl-----------P------------P
GPPPPP-PPPPPPPPPPPP-PPPPPPG
G------------P------------G
P------------P------------P
L------------P------------L
P------------P------------P
G------------P------------G
G------------P------------G
P-------------------------P
L------------P------------L
P------------P------------P
G------------P------------G
G------------P------------G
P------------P------------P
LPGGPLPGGPLPGGPLPGGPLPGGPLL

layer 8
LPGGPLPGGPLPGGPLPGGPLPGGPLP
L------------P--------SSS-L
P------------P------------P
G------------P------------G
G------------P------------G
P------------P------------P
L------------P------------L
P------------P------------P
G------------P------------G
G------------P------------G
P------------P------------P
L------------P------------L
Pl-----------P------------P
GPPPPPPPPPPPPPPPPPPPPPPPPPG
G------------P------------G
P------------P------------P
L------------P------------L
P------------P------------P
G------------P------------G
G------------P------------G
P------------P------------P
L------------P------------L
P------------P------------P
G------------P------------G
G------------P------------G
P------------P------------P
LPGGPLPGGPLPGGPLPGGPLPGGPLL

layer 9
LPPPPLPPPPLPPPPLPPPPLPPPPLP
L------------P------------L
P------------P------------P
P------------P------------P
P------------P------------P
P------------P------------P
L------------P------------L
P------------P------------P
P------------P------------P
P------------P------------P
P------------P------------P
L------------P------------L
Pl-----------P------------P
PPPPPPPPPPPPPPPPPPPPPPPPPPP
P------------P------------P
P------------P------------P
L------------P------------L
P------------P------------P
P------------P------------P
P------------P------------P
P------------P------------P
L------------P------------L
P------------P------------P
P------------P------------P
P------------P------------P
P------------P------------P
LPPPPLPPPPLPPPPLPPPPLPPPPLL

layer 10
LPPPPLPPPPLPPPPLPPPPLPPPPLP
LBBBBBBBBBBBBBBBBBBBBBBBBBL
PBBBBBBBBBBBBBBBBBBBBBBBBBP
PBBBBBBBBBBBBBBBBBBBBBBBBBP
PBBBBBBBBBBBBBBBBBBBBBBBBBP
PBBBBBBBBBBBBBBBBBBBBBBBBBP
LBBBBBBBBBBBBBBBBBBBBBBBBBL
PBBBBBBBBBBBBBBBBBBBBBBBBBP
PBBBBBBBBBBBBBBBBBBBBBBBBBP
PBBBBBBBBBBBBBBBBBBBBBBBBBP
PBBBBBBBBBBBBBBBBBBBBBBBBBP
LBBBBBBBBBBBBBBBBBBBBBBBBBL
PlBBBBBBBBBBBBBBBBBBBBBBBBP
PBBBBBBBBBBBBBBBBBBBBBBBBBP
PBBBBBBBBBBBBBBBBBBBBBBBBBP
PBBBBBBBBBBBBBBBBBBBBBBBBBP
LBBBBBBBBBBBBBBBBBBBBBBBBBL
PBBBBBBBBBBBBBBBBBBBBBBBBBP
PBBBBBBBBBBBBBBBBBBBBBBBBBP
PBBBBBBBBBBBBBBBBBBBBBBBBBP
PBBBBBBBBBBBBBBBBBBBBBBBBBP
LBBBBBBBBBBBBBBBBBBBBBBBBBL
PBBBBBBBBBBBBBBBBBBBBBBBBBP
PBBBBBBBBBBBBBBBBBBBBBBBBBP
PBBBBBBBBBBBBBBBBBBBBBBBBBP
PBBBBBBBBBBBBBBBBBBBBBBBBBP
LPPPPLPPPPLPPPPLPPPPLPPPPLL

layer 11
LPPPPLPPPPLPPPPLPPPPLPPPPLP
Lc-----------P--------SSS-L
P----------t-P------------P
P------------P------------P
P------------P------------P
P------------P------------P
L------------P------------L
P-------------------------P
P------------P------------P
P------------P------------P
P------------P------------P
L------------P-t----------L
P------------P-----------WP
PPPPPP-PPPPPPPPPPPP-PPPPPPP
P------------P------------P
P-rrrrrrrrrr-P------------P
L-rrrrrrrrrr-P------------L
P-rrrrrrrrrr-P------------P
P-rrrrrrrrrr-P------------P
P-rrrrrrrrrr-P------------P
P-rrrrrrrrrr--------------P
L-rrrrrrrrrr-P------------L
P-rrrrrrrrrr-P------------P
P-rrrrrrrrrr-P------------P
P-rrrrrrrrrr-P------------P
P------------P----------KKP
LPPPPLPPPPLPPPPLPPPPLPPPPLL

layer 12
LPGGPLPGGPLPGGPLPGGPLPGGPLP
L------------P--------SSS-L
P------------P------------P
G------------P------------G
G------------P------------G
P------------P------------P
L------------P------------L
P-------------------------P
G------------P------------G
G------------P------------G
P------------P------------P
L------------P------------L
P------------P------------P
GPPPPP-PPPPPPPPPPPP-PPPPPPG
G------------P------------G
P------------P------------P
L------------P------------L
P------------P------------P
G------------P------------G
G------------P------------G
P-------------------------P
L------------P------------L
P------------P------------P
G------------P------------G
G------------P------------G
P------------P------------P
LPGGPLPGGPLPGGPLPGGPLPGGPLL

layer 13
LPGGPLPGGPLPGGPLPGGPLPGGPLP
L------------P--------SSS-L
P------------P------------P
G------------P------------G
G------------P------------G
P------------P------------P
L------------P------------L
P------------P------------P
G------------P------------G
G------------P------------G
P------------P------------P
L------------P------------L
P------------P------------P
GPPPPPPPPPPPPPPPPPPPPPPPPPG
G------------P------------G
P------------P------------P
L------------P------------L
P------------P------------P
G------------P------------G
G------------P------------G
P------------P------------P
L------------P------------L
P------------P------------P
G------------P------------G
G------------P------------G
P------------P------------P
LPGGPLPGGPLPGGPLPGGPLPGGPLL

layer 14
LPPPPLPPPPLPPPPLPPPPLPPPPLP
L------------P------------L
P------------P------------P
P------------P------------P
P------------P------------P
P------------P------------P
L------------P------------L
P------------P------------P
P------------P------------P
P------------P------------P
P------------P------------P
L------------P------------L
P------------P------------P
PPPPPPPPPPPPPPPPPPPPPPPPPPP
P------------P------------P
P------------P------------P
L------------P------------L
P------------P------------P
P------------P------------P
P------------P------------P
P------------P------------P
L------------P------------L
P------------P------------P
P------------P------------P
P------------P------------P
P------------P------------P
LPPPPLPPPPLPPPPLPPPPLPPPPLL

layer 15
LBBBBLBBBBLBBBBLBBBBLBBBBLB
LBBBBBBBBBBBBBBBBBBBBBBBBBL
BBBBBBBBBBBBBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBBBBBBBBBBBBB
LBBBBBBBBBBBBBBBBBBBBBBBBBL
BBBBBBBBBBBBBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBBBBBBBBBBBBB
LBBBBBBBBBBBBBBBBBBBBBBBBBL
BBBBBBBBBBBBBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBBBBBBBBBBBBB
LBBBBBBBBBBBBBBBBBBBBBBBBBL
BBBBBBBBBBBBBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBBBBBBBBBBBBB
LBBBBBBBBBBBBBBBBBBBBBBBBBL
BBBBBBBBBBBBBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBBBBBBBBBBBBB
LBBBBLBBBBLBBBBLBBBBLBBBBLL

layer 16
sssssssssssssssssssssssssss
sssssssssssssssssssssssssss
sssssssssssssssssssssssssss
sssPPPPPPPPPPPPPPPPPPPPPsss
sssPPPPPPPPPPPPPPPPPPPPPsss
sssPPPPPPPPPPPPPPPPPPPPPsss
sssPPPPPPPPPPPPPPPPPPPPPsss
sssPPPPPPPPPPPPPPPPPPPPPsss
sssPPPPPPPPPPPPPPPPPPPPPsss
sssPPPPPPPPPPPPPPPPPPPPPsss
sssPPPPPPPPPPPPPPPPPPPPPsss
sssPPPPPPPPPPPPPPPPPPPPPsss
sssPPPPPPPPPPPPPPPPPPPPPsss
sssPPPPPPPPPPPPPPPPPPPPPsss
sssPPPPPPPPPPPPPPPPPPPPPsss
sssPPPPPPPPPPPPPPPPPPPPPsss
sssPPPPPPPPPPPPPPPPPPPPPsss
sssPPPPPPPPPPPPPPPPPPPPPsss
sssPPPPPPPPPPPPPPPPPPPPPsss
sssPPPPPPPPPPPPPPPPPPPPPsss
sssPPPPPPPPPPPPPPPPPPPPPsss
sssPPPPPPPPPPPPPPPPPPPPPsss
sssPPPPPPPPPPPPPPPPPPPPPsss
sssPPPPPPPPPPPPPPPPPPPPPsss
sssssssssssssssssssssssssss
sssssssssssssssssssssssssss
sssssssssssssssssssssssssss
