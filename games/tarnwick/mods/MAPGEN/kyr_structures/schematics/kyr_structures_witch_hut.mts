# A hut on trunks over the swamp, with a cauldron and a mushroom in a pot.
# Drawn by `tools/buildings.py witch_hut`: change it there.
- air force
T kyr_core:tree
P kyr_core:sprucewood
F kyr_fences:spruce_fence
C kyr_cauldrons:cauldron
B kyr_crafting_table:crafting_table
M kyr_flowerpots:flower_pot_mushroom_red
s kyr_stairs:slab_sprucewood

layer 0
.........
.T.....T.
.........
.........
.........
.........
.T.....T.
.........
.........

layer 1
.........
.TPPPPPT.
.PPPPPPP.
.PPPPPPP.
.PPPPPPP.
.PPPPPPP.
.TPPPPPT.
.PPPPPPP.
.........

layer 2
.........
.TPPPPPT.
.PCB---P.
.P-----P.
.P-----P.
.P-----P.
.TPP-PPT.
.F-----F.
.........

layer 3
.........
.TPP-PPT.
.P-----P.
.------M.
.P-----P.
.P-----P.
.TPP-PPT.
.-------.
.........

layer 4
.........
.TPPPPPT.
.P-----P.
.P-----P.
.P-----P.
.P-----P.
.TPPPPPT.
.-------.
.........

layer 5
sssssssss
ssPPPPPss
ssPPPPPss
ssPPPPPss
ssPPPPPss
ssPPPPPss
ssPPPPPss
sssssssss
sssssssss
