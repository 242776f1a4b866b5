# A well in the desert, under a roof on four pillars.
# Drawn by `tools/buildings.py desert_well`: change it there.
- air force
S kyr_core:sandstone
W kyr_core:water_source
s kyr_stairs:slab_sandstone
C kyr_core:sandstonecarved

layer 0
SSSSS
SSSSS
SSSSS
SSSSS
SSSSS

layer 1
SSSSS
SSSSS
SSWSS
SSSSS
SSSSS

layer 2
SSSSS
SSWSS
SWWWS
SSWSS
SSSSS

layer 3-4
-----
-S-S-
-----
-S-S-
-----

layer 5
-----
-sss-
-sCs-
-sss-
-----

layer 6
-----
-----
-----
-----
-----
