# A temple that the jungle has taken back. Its chests lie in the cellar.
# Drawn by `tools/buildings.py jungle_temple`: change it there.
- air force
C kyr_core:cobble
M kyr_core:mossycobble
V kyr_core:vine byte 5 chance 150
n kyr_chests:trapped_chest_small byte 0
s kyr_chests:trapped_chest_small byte 2
L kyr_stairs:stair_cobble byte 0

layer 0
MMCCMMCMCCCMCCC
MCCMCCCMCCMCCCM
CCMCCCCCCCCMMMC
CCCCMMMCCCCCCCM
CMCCCCCCCCCCMCC
CMCCMCCCMMCCCCC
MCCCMMMLMCCMCCC
CMCCMMCCMCCCCMC
CMCCCCCMCCCCMMM
CMMCCCMCCCMMCCM
MCMCMCMCCMMCMCC
CCCCMMCMCMCCCCC
CCCCMCMMCMMCMMC
CCCCCMMMCCCCCCC
MMCCCCCCCMCMMCC

layer 1
MCMCCMCCMCMMCCM
C----C---C----C
C-n--M---C----C
C----C--------C
C----C---C----C
M----M---C----M
M----C---C----C
M----M-L-M----M
M----C---C----C
M----M---C----M
M----C---M----C
C--------C----C
M----C---M--s-M
C----C---C----M
CMCCCCMCCCMCCCM

layer 2
MMMCMCCCCMMMMCC
C----C---C----M
C----C---C----C
C----C--------M
C----C---C----M
C----M---C----C
C----C---C----M
C----C---C----C
M----M-L-C----C
M----C---M----C
C----C---C----C
C--------M----C
C----M---C----M
C----C---C----C
CMMCCCMCMMCCMCC

layer 3
MMCCCCMCCCCCCMC
C----C---C----C
C----M---C----C
C----M---C----C
C----M---M----C
C----M---C----C
C----M---M----M
C----M---C----M
M----C---C----C
C----C-L-M----M
M----C---M----M
C----C---M----M
C----C---C----C
C----C---C----C
CCCMMCCMMCMCMMM

layer 4
CMMCMCMCCMCCCMC
CMCCCMCCCCCMCMC
CCCCCCCMCCMCCCM
MCCCMMMMCMCMCCC
MCMCCCCMCMCCCCM
CCMCCCCCMMMMMMC
MCMMMCC-MCMCCCC
CCMCMCC-CCMCCCM
CMCCCCC-CMCCCMC
CCCCCCC-CMCMCCC
MCCCCMMLCCCCCMM
MMCCCMCMMMCCMCM
CCCCCMCCCCMMCCC
MMCCCCCCCMCMCCM
MCCCMCCCCCCMMMC

layer 5
...............
.MCMCCMCMCCCCC.
.C-----------C.
.C-----------C.
.M-----------C.
.M-----------C.
.M-----------C.
.C-----------C.
.C-----------C.
.M-----------C.
.M-----------M.
.C-----------M.
.C-----------M.
.MCCCC---MCMCC.
...............

layer 6
...............
.CCMMCCCCCCMMC.
.M-----------M.
.C-----------M.
.C-----------C.
.C-----------C.
.C-----------C.
.C-----------M.
.C-----------M.
.C-----------C.
.C-----------M.
.C-----------M.
.M-----------M.
.CCMCM---CMCMC.
..V..V..V..V...

layer 7
...............
.MCMCCCMCCCCCC.
.C-----------M.
.C-----------C.
.M-----------C.
.C-----------C.
.C-----------C.
.C-----------M.
.C-----------C.
.M-----------C.
.C-----------C.
.C-----------C.
.C-----------M.
.CMMCC---CCCCC.
..V..V..V..V...

layer 8
...............
.MCCMCCMMCMCCM.
.C-----------C.
.C-----------C.
.C-----------C.
.C-----------M.
.C-----------M.
.C-----------M.
.C-----------M.
.C-----------C.
.C-----------C.
.C-----------C.
.C-----------M.
.CCCMMMCMCCCCC.
..V..V..V..V...

layer 9
...............
.CMMMCMCCMCCCC.
.CMMCCCCMMCCCM.
.CMCCCCCMMMCCC.
.MCCMCCMCMMCCM.
.CCCCCCMMCCMCC.
.CCMMC---CCCMC.
.CCCMC---CCCCC.
.CMCMC---CCCCM.
.MMCMCCMCCMCMC.
.CMCCCCMMCCCCC.
.CMMMCCCCCMCCC.
.CMCCCMCCCCCCM.
.CCCCCMCCCCMMC.
..V..V..V..V...

layer 10
...............
...............
...............
...MCCMCMCCM...
...M-------C...
...C-------C...
...C-------C...
...C-------M...
...M-------C...
...C-------C...
...C-------C...
...CCMMCCMMC...
...............
...............
..V..V..V..V...

layer 11
...............
...............
...............
...MCCMCMCCC...
...C-------C...
...M-------M...
...C-------C...
...M-------C...
...C-------C...
...C-------C...
...M-------C...
...CMCCCCMCM...
...............
...............
..V..V..V..V...

layer 12
...............
...............
...............
...MMMCCCMCM...
...C-------C...
...M-------C...
...C-------C...
...C-------M...
...C-------C...
...M-------M...
...C-------C...
...CCCCCMMMC...
...............
...............
...............

layer 13
...............
...............
...............
...MCCMCMCCC...
...CMCCCCCMM...
...MMCCCMCCM...
...CCMCCMMCM...
...CCMCCCCCM...
...CCCCCMCMM...
...CCCMCCMCM...
...CCMCMCMCC...
...CMCMCCCMC...
...............
...............
...............
