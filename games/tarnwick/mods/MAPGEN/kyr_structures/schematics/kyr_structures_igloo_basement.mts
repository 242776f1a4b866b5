# Two cells and a laboratory under an igloo. The ladder comes in at 7, 3.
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
BMBBBBBBB
BBBBBBBBB
BBBBBBBBB
BBBBBBBBB
BMBBBBBBB
BBBBBBBBB

layer 1
BBBBBBBBB
B-i-bc--B
BBB-----B
B--t---lB
BBB-----B
B-i-KC--B
BBBBBBBBB

layer 2-3
BBBBBBBBB
B-i-----B
BBB-----B
B------lB
BBB-----B
B-i-----B
BBBBBBBBB

layer 4
BBBBBBBBB
BBBBBBBBB
BBBBBBBBB
BBBBBBBlB
BBBBBBBBB
BBBBBBBBB
BBBBBBBBB
