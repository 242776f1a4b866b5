# A house of bricks that the sea took.
# Drawn by `tools/buildings.py ocean_ruins_cold_2`: change it there.
S kyr_core:stonebrick
s kyr_core:stonebrick chance 150
O kyr_core:stonebrickmossy chance 200
c kyr_chests:chest_small byte 0
g kyr_core:gravel
m kyr_nether:magma
w kyr_core:water_source

layer 0
.............
.SSSSSSSSSSS.
.SSSSSSSSSSS.
.SSSSSSSSSSS.
.SSSSSSSSSSS.
.SSSSSSSSSSS.
.SSSSSmSSSSS.
.SSSSSSSSSSS.
.SSSSSSSSSSS.
.SSSSSSSSSSS.
.SSSSSSSSSSS.
.SSSSSSSSSSS.
.............

layer 1
.............
.SSSSSSSSSSS.
.ScwwwwwwwwS.
.SwwwwwwwwwS.
.SwwwwwwwwwS.
.SwwwwwwwwwS.
.SwwwwwwwwwS.
.SwwwwwwwwwS.
.SwwwwwwwwwS.
.SwwwwwwwwgS.
.SwwwwwwwwwS.
.SSSSSwSSSSS.
.............

layer 2
.............
.SOOOOOOOOOS.
.OwwwwwwwwwO.
.OwwwwwwwwwO.
.OwwwwwwwwwO.
.OwwwwwwwwwO.
.OwwwwwwwwwO.
.OwwwwwwwwwO.
.OwwwwwwwwwO.
.OwwwwwwwwwO.
.OwwwwwwwwwO.
.SOOOOwOOOOS.
.............

layer 3
.............
.SsssssssssS.
.swwwwwwwwws.
.swwwwwwwwws.
.swwwwwwwwws.
.swwwwwwwwws.
.swwwwwwwwws.
.swwwwwwwwws.
.swwwwwwwwws.
.swwwwwwwwws.
.swwwwwwwwws.
.SsssssssssS.
.............

layer 4
.............
.S.........S.
..wwwwwwwww..
..wwwwwwwww..
..wwwwwwwww..
..wwwwwwwww..
..wwwwwwwww..
..wwwwwwwww..
..wwwwwwwww..
..wwwwwwwww..
..wwwwwwwww..
.S.........S.
.............
