# Two cells and a laboratory under an igloo. The ladder comes in at 7, 3.
# Drawn by `tools/buildings.py igloo_basement`: change it there.
- air force
B kyr_core:stonebrick
M kyr_core:stonebrickmossy
i panes:bar_flat
c kyr_chests:chest_small byte 0
b kyr_brewing:stand_000
K kyr_books:bookshelf
l kyr_core:ladder byte 2
t kyr_torches:torch byte 1
C kyr_cauldrons:cauldron

layer 0
BBBBBBBBB
BBBMBBBBB
BBBBBBBBB
BBBBBBBBB
BBBBBBBBB
BBBMBBBBB
BBBBBBBBB

layer 1
BBBBBBBBB
BBB-Bc--B
BBBiBb--B
Bt-----lB
BBBiB---B
BBB-BKC-B
BBBBBBBBB

layer 2-3
BBBBBBBBB
BBB-B---B
BBBiB---B
B------lB
BBBiB---B
BBB-B---B
BBBBBBBBB

layer 4
BBBBBBBBB
BBBBBBBBB
BBBBBBBBB
BBBBBBBlB
BBBBBBBBB
BBBBBBBBB
BBBBBBBBB
