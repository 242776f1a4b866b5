# A temple of bricks in the jungle, better kept than others.
# Drawn by `tools/buildings.py jungle_temple_nice`: change it there.
- air force
C kyr_core:stonebrick
M kyr_core:stonebrickmossy
V kyr_core:vine byte 5 chance 150
n kyr_chests:trapped_chest_small byte 0
s kyr_chests:trapped_chest_small byte 2
L kyr_stairs:stair_cobble byte 0

layer 0
MCMCCCMMMCCMCCC
MMMCCMCCMMMCCCM
CCCCCCMCCCCMCCC
CMCCCCCMCCCCCCC
MCMCMCCMCCCMCMM
CCMCCMCCCCCCCCM
MCCMCCCLCMCCCCM
MMCMMCCCMMMCCCM
CMMCMCCCMMMCCMC
CCCMMMMCCCCMMMC
CCMCMMCCCCCCCMM
CMMMCCCCCCMMCCC
CCCCCCCMCMMCCCC
CCMCCMCCMCMCCCM
CCMCCCMCCCCCCMM

layer 1
CCCCCCCCCMCCCCC
C----C---C----C
C-n--M---C----C
M----C--------C
M----M---C----C
M----C---C----M
C----M---M----C
C----C-L-C----C
M----C---C----M
C----C---C----M
M----M---C----C
C--------M----M
C----C---C--s-C
M----C---M----C
CCMCCCCMCCCCMCM

layer 2
MCCCMCCCCCCMCCM
C----C---C----C
C----C---C----C
C----C--------C
C----M---M----C
M----C---C----C
C----C---C----C
M----C---C----C
C----M-L-C----M
M----C---C----C
C----C---C----C
C--------M----C
M----M---C----C
C----M---C----C
CCMCCMCCCCMCCMM

layer 3
CCCCCCCCMCCCCCC
M----C---C----C
M----C---M----C
C----M---C----M
M----C---C----C
C----C---M----C
C----C---M----C
M----C---C----C
M----C---C----C
C----M-L-M----C
C----C---C----C
C----M---C----C
C----C---M----C
C----M---C----C
CMCCCMCCMCCCCCM

layer 4
CMCCCMCCMMCCMCC
CCMCMCCCMCCMMMC
CCCCCCCMCCCCMMM
MCCCCMCCCMCMMCC
CCCCMCCMCCCCCCC
MCCMMCCMCMMCCCC
MCCCCCC-CMCMCCC
CMCCCMM-MCCCCCC
CMMCCMM-CCMCCCM
CMMCCMC-MCCCMMC
CMCCCMMLCCMCCCC
CMMMMMCMMMCCCCM
CMCCCCCMCCMCCMM
CCCMCMCMCCCCMCC
CCCMCCCCMMCCCMC

layer 5
...............
.CMCMCCMCCCMMM.
.M-----------C.
.C-----------C.
.C-----------C.
.M-----------C.
.M-----------C.
.C-----------C.
.C-----------M.
.M-----------M.
.C-----------C.
.C-----------C.
.M-----------M.
.MCCCC---MCMMC.
...............

layer 6
...............
.CCCMCMCMCCCCC.
.C-----------C.
.M-----------M.
.C-----------C.
.M-----------C.
.M-----------C.
.M-----------M.
.M-----------C.
.C-----------C.
.C-----------M.
.C-----------C.
.C-----------C.
.MMCCC---CMCCC.
..V..V..V..V...

layer 7
...............
.CMCCMCCCCCCCM.
.C-----------M.
.C-----------C.
.C-----------C.
.C-----------C.
.C-----------M.
.C-----------C.
.C-----------M.
.C-----------C.
.C-----------C.
.C-----------M.
.C-----------M.
.MCCCC---CMCCC.
..V..V..V..V...

layer 8
...............
.MCCMCMMCCMMCC.
.C-----------M.
.M-----------C.
.C-----------C.
.C-----------C.
.C-----------M.
.M-----------C.
.C-----------C.
.C-----------M.
.M-----------M.
.C-----------M.
.C-----------C.
.MMCMCCCCCCMMC.
..V..V..V..V...

layer 9
...............
.MMMMCCCCMCCMC.
.CCMMCCCCMCCCM.
.CMCCCCCCCCCCC.
.CCMCCMCCMCMCC.
.MCCMCCMMMCCCC.
.CCCCC---MCCCM.
.MMMMM---MMCCC.
.MCCMC---CCCCM.
.CCCMCMMCMCCMC.
.CCCMCMCCCMCMC.
.CMMMCMCCCCMCC.
.CCCCMMCCMMCCM.
.CCMMCMCCMMCMC.
..V..V..V..V...

layer 10
...............
...............
...............
...MCCCCCCMM...
...C-------C...
...M-------C...
...M-------M...
...M-------M...
...C-------C...
...C-------M...
...C-------C...
...MMCCCCCCC...
...............
...............
..V..V..V..V...

layer 11
...............
...............
...............
...CCMCMCCMC...
...C-------M...
...M-------M...
...C-------C...
...M-------M...
...C-------C...
...C-------M...
...M-------C...
...CMCCMMCCC...
...............
...............
..V..V..V..V...

layer 12
...............
...............
...............
...MMCMMCMCC...
...C-------C...
...C-------C...
...C-------C...
...M-------C...
...C-------C...
...C-------M...
...C-------M...
...CMCCCCMMC...
...............
...............
...............

layer 13
...............
...............
...............
...CMCCMCCCC...
...CCCMCMCCC...
...CMCCCCCCM...
...MMMMCMMCM...
...CMCCMCCCM...
...CCMCCCCCC...
...CMCCCMMMM...
...CCCMMCMMC...
...CCCMMMCMC...
...............
...............
...............
