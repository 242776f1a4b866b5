#!/usr/bin/env python3
"""Draws the trees and huge mushrooms of tarnwick: writes their schematics anew, for all or for those named.

A tree is a few strokes: trunks, branches, round and flat clouds of leaves. Heights count from the ground, so the lowest
log stands at 0; the file begins one layer lower, in the ground. The rims of clouds are thin: each tree that grows has
other gaps there.
"""
import math

from drawing import Drawing, write

# Vines: where the wall is that they cling to, and the parameter byte. In capitals they are there half of the time.
WALLS = {"e": (1, 0, 2), "w": (-1, 0, 3), "n": (0, 1, 4), "s": (0, -1, 5)}
# Cocoa pods by their parameter byte: where they hang, seen from the trunk, and how ripe they are. Few are there.
PODS = {"0": (0, -1, 3), "1": (-1, 0, 2), "2": (0, 1, 3), "3": (1, 0, 1)}


class Tree(Drawing):
    def __init__(self, name, text, size, log, leaves, trunk=None, module="kyr_core", ground=-1, more=None):
        legend = {
            "T": log,
            "x": f"{log} byte 12",
            "z": f"{log} byte 6",
            **(more or {}),
            "L": leaves,
            "l": f"{leaves} chance 170",
        }
        for sign, (_, _, byte) in WALLS.items():
            legend |= {sign: f"kyr_core:vine byte {byte}", sign.upper(): f"kyr_core:vine byte {byte} chance 128"}
        legend |= {byte: f"kyr_cocoas:cocoa_{stage} byte {byte} chance 50" for byte, (_, _, stage) in PODS.items()}
        super().__init__(f"ITEMS/{module}/schematics/{module}_{name}", text, size, legend, ground)
        self.middle = trunk or self.middle

    def trunk(self, low, high, at=None):
        """Upright logs in every column that the middle touches: one, or four for a thick trunk."""
        cx, cz = at or self.middle
        for x in {math.floor(cx), math.ceil(cx)}:
            for z in {math.floor(cz), math.ceil(cz)}:
                for y in range(low, high + 1):
                    self.put(x, y, z, "T")

    def branch(self, start, end):
        """From one log to another; lying where it goes sideways rather than up."""
        dx, dy, dz = (abs(b - a) for a, b in zip(start, end))
        self.line(start, end, "T" if dy >= max(dx, dz) else "x" if dx >= dz else "z")

    def strand(self, x, y, z, sign, length):
        """Vines from this height down, as far as there is room."""
        for at in range(y, max(y - length, -1), -1):
            if (x, at, z) in self.cells or not (0 <= x < self.size and 0 <= z < self.size):
                return
            self.cells[x, at, z] = sign

    def hang_pods(self, **heights):
        """On the sides of the trunk that the names tell: pods at these heights."""
        x, z = self.middle
        for side, byte in zip(("south", "west", "north", "east"), PODS):
            for y in heights.get(side, ()):
                self.cells[x + PODS[byte][0], y, z + PODS[byte][1]] = byte

    def hang_vines(self, low, every):
        """Here and there on the trunk and from the edges of the crown."""
        for (x, y, z), sign in sorted(self.cells.items()):
            for wall, (dx, dz, _) in WALLS.items():
                chosen = (x * 5 + y * 3 + z * 7 + dx) % every == 0
                if chosen and sign in "TL" and y >= low and (x - dx, y - 1, z - dz) not in self.cells:
                    self.strand(x - dx, y, z - dz, wall, 1 + (x + z) % 4)


def oak(name, text, size):
    return Tree(name, text, size, "kyr_core:tree", "kyr_core:leaves")


def oak_classic():
    t = oak("oak_classic", "A young oak with a low, broad crown. Some stand a node higher than others.", 5)
    t.trunk(0, 5)
    t.chances[1] = 128
    t.disc(3, 2.3)
    t.disc(4, 2.3)
    t.disc(5, 1, rim=0.5)
    t.disc(6, 1, rim=0)
    return t


def with_bee_nest(tree, text, y):
    """On the south side of the trunk, close under the leaves. Its front looks away from the tree."""
    tree.file, tree.text = tree.file + "_bee_nest", text
    tree.legend["b"] = "kyr_beehives:bee_nest"
    x, z = tree.middle
    tree.cells[x, y, z - 1] = "b"
    return tree


def oak_classic_bee_nest():
    return with_bee_nest(oak_classic(), "A young oak in which bees live.", 2)


def oak_swamp():
    t = Tree(
        "oak_swamp",
        "An oak of the swamps: it may stand in shallow water, and vines hang from its wide crown.",
        9,
        "kyr_core:tree force",
        "kyr_core:leaves",
    )
    t.trunk(0, 6)
    t.chances[2] = 128
    t.disc(5, 3.2, rim=0)
    t.disc(6, 3.7, rim=0)
    t.disc(7, 2.3)
    t.disc(8, 1, rim=0.5)
    for x, z in ((2, 3), (6, 5)):
        t.branch((4, 4, 4), (x, 5, z))
    t.hang_vines(5, 2)
    return t


def oak_balloon():
    t = oak("oak_balloon", "A slender oak with a crown as round as a ball.", 5)
    t.trunk(0, 6)
    t.chances[1] = t.chances[2] = 160
    t.cloud((2, 5.5, 2), 2.45, 2.8, rim=0)
    return t


def oak_large_1():
    t = oak("oak_large_1", "A full-grown oak: one great round crown.", 7)
    t.trunk(0, 8)
    t.chances[1] = 160
    t.cloud((3, 7, 3), 3.1, 2.9)
    for x, z in ((1, 3), (5, 4), (3, 1), (2, 5)):
        t.branch((3, 5, 3), (x, 6, z))
    return t


def oak_large_2():
    t = oak("oak_large_2", "An old oak that has spread its arms: three crowns on one trunk.", 9)
    t.trunk(0, 8)
    t.cloud((4, 9, 4), 2.7, 2.1)
    t.branch((4, 4, 4), (7, 6, 5))
    t.cloud((6.6, 7, 5), 2.2, 1.5)
    t.branch((4, 5, 4), (2, 7, 2))
    t.cloud((1.8, 7.5, 2), 2.1, 1.5)
    t.branch((4, 3, 4), (3, 4, 7))
    t.cloud((3, 5, 6.8), 1.6, 1.2)
    return t


def oak_large_3():
    t = oak("oak_large_3", "A tall oak in two storeys, with light between them.", 7)
    t.trunk(0, 9)
    t.chances[2] = 160
    t.cloud((3, 5, 3), 2.9, 1.3)
    t.cloud((3, 9, 3), 2.5, 1.9)
    for x, z in ((1, 2), (5, 4)):
        t.branch((3, 4, 3), (x, 5, z))
    t.branch((3, 7, 3), (4, 8, 2))
    return t


def oak_large_4():
    t = oak("oak_large_4", "A wide oak to rest under: four arms carry a flat dome.", 9)
    t.trunk(0, 7)
    for x, z in ((1, 3), (7, 5), (5, 1), (3, 7)):
        t.branch((4, 4, 4), (x, 6, z))
    t.disc(5, 3.6)
    t.disc(6, 4.1)
    t.disc(7, 3.6)
    t.disc(8, 2.3)
    for x in range(3, 6):  # it is hollow near the trunk
        for z in range(3, 6):
            if t.cells.get((x, 5, z)) in ("L", "l"):
                del t.cells[x, 5, z]
    return t


def birch():
    t = Tree(
        "birch",
        "A birch: slender, with a narrow crown that ends in a point. Some stand up to two nodes higher than others.",
        5,
        "kyr_core:birchtree",
        "kyr_core:birchleaves",
    )
    t.trunk(0, 8)
    t.chances[1] = t.chances[2] = 128
    t.disc(4, 0.5, rim=0.6)
    t.disc(5, 2, rim=0.3)
    t.disc(6, 2.3, rim=0)
    t.disc(7, 1.5, rim=0.6)
    t.disc(8, 1, rim=0.5)
    t.disc(9, 1, rim=0)
    return t


def birch_bee_nest():
    return with_bee_nest(birch(), "A birch in which bees live.", 4)


def birch_tall():
    t = Tree(
        "birch_tall",
        "A tall birch: a long white trunk with a slim crown, up to three nodes higher in some.",
        5,
        "kyr_core:birchtree",
        "kyr_core:birchleaves",
    )
    t.trunk(0, 12)
    t.chances[1] = t.chances[3] = t.chances[5] = 128
    for y, (radius, rim) in enumerate(
        ((0.5, 0.6), (2, 0.3), (2.3, 0), (2, 0.3), (1.5, 0.6), (1, 0.5), (1, 0), (0, 0)), 7
    ):
        t.disc(y, radius, rim=rim)
    return t


def spruce(name, text, radii, low, thin=()):
    """One radius for each layer from the lowest branches to the tip."""
    t = Tree(name, text, 7, "kyr_core:sprucetree", "kyr_core:spruceleaves")
    for i, radius in enumerate(radii):
        t.disc(low + i, radius, rim=0.5 if radius > 1 else 0)
    t.trunk(0, low + len(radii) - 2)
    for y in thin:
        t.chances[y] = 128
    return t


def spruce_1():
    return spruce(
        "spruce_1", "A spruce whose boughs hang in three tiers.", [3.2, 2.1, 1, 2.6, 1.5, 1, 1.5, 1, 0], 2, [1]
    )


def spruce_2():
    return spruce("spruce_2", "A tall spruce, narrow as a spire.", [2.1, 1, 2.1, 1, 1.5, 1, 1.5, 1, 1, 0], 2, [1])


def spruce_3():
    return spruce(
        "spruce_3",
        "A bushy spruce: its lowest boughs nearly touch the ground.",
        [3.2, 2.9, 2.1, 2.9, 2.1, 1.5, 2.1, 1, 1, 0],
        1,
    )


def spruce_4():
    return spruce(
        "spruce_4",
        "A broad old spruce with long boughs, bare above each tier.",
        [2.6, 3.2, 1, 2.9, 1.5, 0, 2.1, 1, 0, 1, 0],
        2,
        [1],
    )


def spruce_5():
    return spruce("spruce_5", "A young spruce, a little cone.", [2.1, 2.1, 1.5, 1.5, 1, 1, 0], 1)


def spruce_tall():
    return spruce(
        "spruce_tall",
        "A spruce that has shot up among others: a high bare trunk with a narrow crown.",
        [1, 2.1, 1, 2.6, 1.5, 2.1, 1, 2.1, 1, 1.5, 1, 1, 0],
        7,
        [2, 4],
    )


def spruce_lollipop():
    t = spruce("spruce_lollipop", "A spruce that wind and snow have left a round head.", [0], 9, [1])
    t.cloud((3, 7, 3), 2.5, 2.5)
    return t


def spruce_matchstick():
    return spruce(
        "spruce_matchstick",
        "A spruce starved of light: a tuft of needles on a thin pole.",
        [1, 1.5, 1, 0],
        8,
        [1, 3, 5],
    )


def spruce_huge(name, text, radii, low, top_logs):
    t = Tree(name, text, 10, "kyr_core:sprucetree", "kyr_core:spruceleaves", (4.5, 4.5))
    for i, radius in enumerate(radii):
        t.disc(low + i, radius, rim=0.5 if radius > 1.6 else 0)
    top = low + len(radii) - 1
    t.trunk(0, top - top_logs)
    return t


def spruce_huge_1():
    return spruce_huge(
        "spruce_huge_1",
        "A giant spruce, full from top to bottom.",
        [4.6, 3.6, 2.3, 4.3, 3, 1.6, 3.7, 2.6, 1.6, 3.3, 2.1, 0.8, 2.6, 1.6, 0.8, 1.6, 0.8, 0.8],
        5,
        2,
    )


def spruce_huge_2():
    return spruce_huge(
        "spruce_huge_2",
        "A giant spruce of the deep forest: a bare trunk with its crown high up in the light.",
        [1.6, 3.7, 2.6, 1.6, 3.3, 2.3, 0.8, 2.3, 1.6, 0.8, 0.8],
        13,
        2,
    )


def spruce_huge_3():
    return spruce_huge(
        "spruce_huge_3",
        "A giant spruce with wide tiers and much air between them.",
        [4.6, 2.3, 0, 4.3, 1.6, 0, 3.7, 1.6, 0, 3, 1.6, 0, 2.3, 0.8, 0.8],
        8,
        2,
    )


def spruce_huge_4():
    return spruce_huge(
        "spruce_huge_4",
        "A giant spruce, old and slim.",
        [1.6, 3, 1.6, 3, 1.6, 2.6, 0.8, 2.6, 0.8, 2.3, 0.8, 1.6, 0.8, 0.8],
        10,
        2,
    )


def spruce_huge_up_1():
    return spruce_huge(
        "spruce_huge_up_1",
        "A giant of the old taiga: its trunk is bare up to a small crown.",
        [1.6, 3.3, 3.7, 1.6, 3, 1.6, 2.3, 0.8, 0.8],
        18,
        2,
    )


def spruce_huge_up_2():
    t = spruce_huge(
        "spruce_huge_up_2",
        "A giant of the old taiga with the stubs of its dead boughs.",
        [2.3, 3.7, 1.6, 3.3, 2.3, 0.8, 2.3, 0.8, 0.8],
        16,
        2,
    )
    for x, y, z in ((3, 7, 4), (6, 10, 5), (4, 12, 3), (5, 13, 6)):
        t.branch((x, y, z), (x, y, z))
        t.cells[x, y, z] = "z" if x in (4, 5) else "x"
    return t


def spruce_huge_up_3():
    return spruce_huge(
        "spruce_huge_up_3",
        "A giant of the old taiga: a tuft half way up, and a pointed crown far above it.",
        [1.6, 2.6, 0.8, 0, 0, 0, 1.6, 3.3, 2.3, 3, 1.6, 2.3, 0.8, 1.6, 0.8, 0.8],
        12,
        2,
    )


def acacia(name, text, size):
    return Tree(name, text, size, "kyr_core:acaciatree", "kyr_core:acacialeaves")


def umbrella(t, x, y, z, radius):
    """The crown of an acacia: a flat roof with a smaller one on top."""
    t.disc(y, radius, (x, z))
    t.disc(y + 1, radius - 1.3, (x, z))


def acacia_1():
    t = acacia("acacia_1", "A wide acacia that forks near the ground: two roofs at different heights.", 11)
    t.trunk(0, 2)
    t.branch((5, 3, 5), (8, 6, 5))
    umbrella(t, 8, 7, 5, 2.3)
    t.branch((4, 2, 5), (2, 4, 5))
    umbrella(t, 2, 5, 4, 2.3)
    return t


def acacia_2():
    t = acacia("acacia_2", "An acacia that leans to one side under a broad roof.", 9)
    t.trunk(0, 2)
    t.branch((5, 3, 4), (6, 4, 4))
    t.trunk(5, 5, (6, 4))
    umbrella(t, 5, 6, 4, 3)
    return t


def acacia_3():
    t = acacia("acacia_3", "An upright acacia with a small second roof on a side branch.", 9)
    t.trunk(0, 6)
    umbrella(t, 4, 7, 4, 3)
    t.branch((4, 3, 5), (4, 4, 6))
    umbrella(t, 4, 5, 6, 1.5)
    return t


def acacia_4():
    t = acacia("acacia_4", "A young acacia: a straight trunk and one round roof.", 7)
    t.trunk(0, 4)
    t.chances[1] = 128
    umbrella(t, 3, 5, 3, 2.9)
    return t


def acacia_5():
    t = acacia("acacia_5", "A great acacia with three arms, each under a roof of its own.", 11)
    t.trunk(0, 3)
    for x, y, z, radius in ((8, 7, 5, 2.3), (2, 6, 5, 1.6), (5, 5, 2, 1.6)):
        t.branch((5, 3, 5), (x, y - 1, z))
        umbrella(t, x, y, z, radius)
    return t


def acacia_6():
    t = acacia("acacia_6", "A bent acacia: the trunk makes a step to the side.", 7)
    t.trunk(0, 2)
    t.trunk(3, 5, (2, 3))
    umbrella(t, 3, 6, 3, 2.6)
    return t


def acacia_7():
    t = acacia("acacia_7", "A small acacia that forks close under its roof.", 7)
    t.trunk(0, 3)
    t.branch((3, 3, 3), (1, 5, 3))
    t.branch((3, 3, 3), (5, 5, 3))
    umbrella(t, 3, 6, 3, 2.9)
    return t


def dark_oak():
    t = Tree(
        "dark_oak",
        "A dark oak: a thick trunk under a dense, low dome that lets little light through.",
        8,
        "kyr_core:darktree",
        "kyr_core:darkleaves",
    )
    t.trunk(0, 6)
    t.chances[1] = 128
    for start, end in (((3, 3, 4), (1, 5, 5)), ((4, 3, 3), (6, 5, 2)), ((3, 4, 3), (2, 5, 1)), ((4, 4, 4), (5, 5, 6))):
        t.branch(start, end)
    t.disc(5, 3.7, rim=0.6)
    t.disc(6, 3.7, rim=0.6)
    t.disc(7, 2.3, rim=0.6)
    return t


def jungle_tree():
    t = Tree(
        "jungle_tree",
        "A jungle tree: a long bare trunk with vines, and a small crown on top. Some stand up to two nodes higher than "
        "others.",
        5,
        "kyr_core:jungletree",
        "kyr_core:jungleleaves",
    )
    t.trunk(0, 9)
    t.chances[1] = t.chances[3] = 128
    t.disc(8, 2.3)
    t.disc(9, 2.3)
    t.disc(10, 1, rim=0.5)
    t.hang_pods(south=[2], east=[4])
    for x, z, sign in ((1, 2, "E"), (3, 2, "W"), (2, 1, "N"), (2, 3, "S")):
        t.strand(x, 7, z, sign, 5)
    return t


def jungle(name, text, size):
    return Tree(name, text, size, "kyr_core:jungletree", "kyr_core:jungleleaves")


def jungle_tree_2():
    t = jungle("jungle_tree_2", "A slim jungle tree with a round crown, in the light above the lower ones.", 7)
    t.trunk(0, 13)
    t.chances[2] = t.chances[4] = t.chances[6] = 128
    t.cloud((3, 13, 3), 2.9, 2.4)
    t.hang_pods(south=[2, 8], west=[4], north=[3], east=[7])
    t.hang_vines(3, 5)
    return t


def jungle_tree_3():
    t = jungle("jungle_tree_3", "A jungle tree that forks: two crowns at different heights.", 9)
    t.trunk(0, 6)
    t.chances[1] = 128
    t.branch((4, 7, 4), (2, 10, 5))
    t.branch((4, 6, 4), (6, 8, 3))
    for x, y, z, radius in ((2, 10, 5, 2.1), (6, 8, 3, 2.3)):
        t.disc(y, radius, (x, z))
        t.disc(y + 1, radius - 0.8, (x, z))
    t.hang_vines(2, 5)
    return t


def jungle_tree_4():
    t = jungle("jungle_tree_4", "An old jungle tree in three storeys, deep in vines.", 9)
    t.trunk(0, 13)
    t.chances[1] = 128
    t.hang_pods(south=[3], west=[2, 4], north=[7])
    for y, radius, x, z in ((5, 1.6, 6, 4), (9, 2.3, 3, 5), (13, 3.2, 4, 4)):
        t.branch((4, y - 1, 4), (x, y - 1, z))
        t.disc(y, radius, (x, z))
        t.disc(y + 1, radius - 1, (x, z))
    t.hang_vines(1, 4)
    return t


def jungle_bush(name, text, size):
    return Tree(name, text, size, "kyr_core:jungletree", "kyr_core:leaves")


def jungle_bush_oak_leaves():
    t = jungle_bush("jungle_bush_oak_leaves", "A bush of the jungle floor.", 5)
    t.trunk(0, 0)
    t.disc(0, 2.1, rim=0.3)
    t.disc(1, 1.5, rim=0.6)
    t.disc(2, 0, rim=1)
    return t


def jungle_bush_oak_leaves_2():
    t = jungle_bush("jungle_bush_oak_leaves_2", "A great bush of the jungle floor, with two stems.", 7)
    t.trunk(0, 1)
    t.branch((4, 0, 2), (4, 1, 2))
    t.cloud((2.8, 0.6, 3.2), 2.6, 2)
    t.cloud((4.3, 0.2, 1.8), 2, 1.4)
    return t


def jungle_tree_huge(name, text, pads, height=22, crown=(4.9, 5.6, 4.3, 2.6)):
    t = jungle(name, text, 14)
    t.trunk(0, height)
    for x, z, top in ((5, 6, 2), (8, 7, 1), (6, 8, 3), (7, 5, 1)):  # buttresses
        t.trunk(-1, top, (x, z))
    for y, radius in enumerate(crown, height - 1):
        t.disc(y, radius)
    for x, z in ((3, 5), (10, 8), (8, 3), (5, 10)):
        t.branch((6 + (x > 6), height - 3, 6 + (z > 6)), (x, height - 1, z))
    for x, y, z in pads:
        t.branch((6 + (x > 6), y - 2, 6 + (z > 6)), (x, y, z))
        t.disc(y, 1.5, (x, z))
        t.disc(y + 1, 1, (x, z), rim=0)
    t.hang_vines(3, 7)
    return t


def jungle_tree_huge_1():
    return jungle_tree_huge(
        "jungle_tree_huge_1",
        "A giant of the jungle, with leaves on two of its side branches.",
        [(10, 11, 7), (4, 15, 9)],
    )


def jungle_tree_huge_2():
    return jungle_tree_huge(
        "jungle_tree_huge_2",
        "A giant of the jungle with many branches, from low above the ground up to the crown.",
        [(3, 8, 5), (10, 12, 4), (9, 15, 11), (3, 17, 8)],
    )


def jungle_tree_huge_3():
    t = jungle_tree_huge(
        "jungle_tree_huge_3",
        "A giant of the jungle whose top rises out of a second, lower crown.",
        [(10, 9, 9)],
        26,
        (3.6, 4.6, 3.3, 1.6),
    )
    t.disc(17, 4.3)
    t.disc(18, 5)
    t.disc(19, 3)
    return t


def jungle_tree_huge_4():
    return jungle_tree_huge(
        "jungle_tree_huge_4",
        "A giant of the jungle, lower than others, with a heavy dome.",
        [(4, 9, 10), (10, 10, 4)],
        17,
        (5.6, 6.1, 5.6, 4.6, 2.6),
    )


def cherry(name, text, size, trunk=None):
    return Tree(
        name,
        text,
        size,
        "kyr_cherry_blossom:cherrytree",
        "kyr_cherry_blossom:cherryleaves",
        trunk,
        "kyr_cherry_blossom",
        0,
    )


def tree_1():
    t = cherry("tree_1", "A young cherry tree under a cloud of blossoms.", 5)
    t.trunk(0, 5)
    t.disc(4, 2.3, rim=0.6)
    t.disc(5, 2.3, rim=0.6)
    t.disc(6, 1.5, rim=0.6)
    t.disc(7, 0.5, rim=0.6)
    for x, z in ((0, 1), (4, 3), (1, 4), (3, 0)):
        t.put(x, 3, z, "L")
    return t


def tree_2():
    t = cherry("tree_2", "A cherry tree that leans: its bough carries blossoms far out to one side.", 6, (2, 2))
    t.trunk(0, 3)
    t.branch((3, 3, 3), (4, 5, 4))
    t.branch((2, 4, 2), (1, 5, 1))
    t.cloud((3.6, 6, 3.6), 2.3, 1.6)
    t.cloud((1.2, 6, 1.2), 1.9, 1.3)
    for x, z in ((5, 3), (3, 5), (0, 2)):
        t.put(x, 4, z, "L")
    return t


def tree_3():
    t = cherry("tree_3", "An old cherry tree: three arms hold a wide roof, from whose edge the blossoms droop.", 7)
    t.trunk(0, 3)
    for x, z in ((1, 2), (5, 3), (3, 5)):
        t.branch((3, 3, 3), (x, 5, z))
    t.disc(5, 3.2)
    t.disc(6, 3.2)
    t.disc(7, 2.1)
    t.disc(8, 0.8)
    for x in range(1, 6):  # it is hollow near the trunk
        for z in range(1, 6):
            if t.cells.get((x, 5, z)) in ("L", "l") and abs(x - 3) + abs(z - 3) < 3:
                del t.cells[x, 5, z]
    for x, z, length in ((0, 2, 1), (6, 4, 2), (2, 6, 2), (4, 0, 1), (0, 4, 2), (6, 2, 1)):
        for y in range(5 - length, 5):
            t.put(x, y, z, "L")
    return t


class Mangrove(Tree):
    """It stands on roots that arch from the trunk into the ground; the lowest layer is theirs."""

    def __init__(self, name, text, size, low, high):
        super().__init__(
            name,
            text,
            size,
            "kyr_mangrove:mangrove_tree",
            "kyr_mangrove:mangroveleaves",
            module="kyr_mangrove",
            more={"R": "kyr_mangrove:mangrove_roots", "p": "kyr_mangrove:hanging_propagule_1 chance 128"},
        )
        self.low = low  # where the trunk begins
        self.trunk(low, high)

    def roots(self, *feet):
        """One to each foot, flat at first and steeper farther out."""
        cx, cz = self.middle
        self.line((cx, -1, cz), (cx, self.low - 1, cz), "R")
        for x, z in feet:
            steps, y = max(abs(x - cx), abs(z - cz)), self.low
            for i in range(1, int(steps) + 1):
                down = self.low - round((self.low + 1) * (i / steps) ** 2)
                at = [math.floor(a + (b - a) * i / steps + 0.5) for a, b in ((cx, x), (cz, z))]
                self.line((at[0], min(y, self.low), at[1]), (at[0], down, at[1]), "R")
                y = down

    def crown(self, *clouds):
        """Flat clouds of leaves, each at the end of a bough. Propagules and vines hang from them."""
        cx, cz = self.middle
        for x, y, z, radius in clouds:
            self.branch((cx, y - 2, cz), (x, y - 1, z))
            self.disc(y - 1, radius - 0.8, (x, z), rim=0.8)
            self.disc(y, radius, (x, z))
            self.disc(y + 1, radius - 1.2, (x, z))
        for (x, y, z), sign in sorted(self.cells.items()):
            if sign == "L" and y > self.low + 1 and (x, y - 1, z) not in self.cells and (x * 3 + z * 5 + y) % 7 == 0:
                self.cells[x, y - 1, z] = "p"
        self.hang_vines(self.low + 3, 6)
        return self


# The first two stand here and there, the others close together.
def mangrove_1():
    t = Mangrove("tree_1", "An old mangrove of the shore: low and broad, on a thicket of roots.", 13, 3, 7)
    t.roots((2, 6), (10, 7), (6, 2), (5, 10), (3, 3), (9, 3), (9, 10))
    return t.crown((6, 8, 6, 2.9), (9, 7, 8, 2.3), (3, 7, 5, 2.3), (7, 7, 3, 1.9))


def mangrove_2():
    t = Mangrove("tree_2", "A mangrove that stands high on its roots.", 11, 4, 7)
    t.roots((2, 5), (8, 4), (5, 1), (6, 8), (2, 8))
    return t.crown((5, 8, 5, 2.6), (3, 7, 7, 1.6), (8, 7, 4, 1.9))


def mangrove_3():
    t = Mangrove("tree_3", "A young mangrove with few roots.", 5, 2, 5)
    t.roots((0, 2), (3, 4))
    return t.crown((2, 6, 2, 1.6))


def mangrove_4():
    t = Mangrove("tree_4", "A tall slim mangrove with one crown above the other.", 7, 4, 14)
    t.roots((1, 3), (4, 1), (4, 5))
    return t.crown((3, 15, 3, 1.9), (4, 11, 2, 1.4), (2, 9, 4, 1.2))


def mangrove_5():
    t = Mangrove("tree_5", "A tall mangrove that bends toward the light.", 7, 3, 9)
    t.roots((1, 2), (4, 1), (3, 5))
    return t.crown((5, 12, 4, 1.9), (2, 9, 2, 1.2))


def mangrove_bee_nest():
    t = mangrove_2()
    t = with_bee_nest(t, "A mangrove in which bees live.", 5)
    t.file = t.file.replace("tree_2_", "")
    return t


class Mushroom(Drawing):
    """Its hat shows skin outside and pores inside. The letters lie around the s as they do on a keyboard, in capitals
    where more of the hat is above."""

    FACES = {
        "q": "0110",
        "w": "0010",
        "e": "1010",
        "a": "0100",
        "s": "0000",
        "d": "1000",
        "z": "0101",
        "x": "0001",
        "c": "1001",
    }

    def __init__(self, color, text, size, height):
        node = f"kyr_mushrooms:{color}_mushroom_block"
        legend = {"T": f"{node}_stem"} | {sign: f"{node}_cap_10{faces}" for sign, faces in self.FACES.items()}
        legend |= {sign.upper(): f"{node}_cap_00{faces}" for sign, faces in self.FACES.items()}
        super().__init__(f"ITEMS/kyr_mushrooms/schematics/kyr_mushrooms_giant_{color}", text, size, legend, -1)
        self.line((size // 2, 0, size // 2), (size // 2, height - 1, size // 2), "T")
        self.hat = set()

    def square(self, y, reach, cut, hollow=False):
        """A layer of the hat: a square without its corners, or only the rim of one."""

        def holds(x, z, reach):
            return max(abs(x), abs(z)) <= reach and abs(x) + abs(z) <= 2 * reach - cut

        places = range(-reach, reach + 1)
        self.hat |= {
            (x, y, z) for x in places for z in places if holds(x, z, reach) and not (hollow and holds(x, z, reach - 1))
        }

    def done(self):
        sides = ((1, 0), (-1, 0), (0, 1), (0, -1))
        for x, y, z in self.hat:
            faces = "".join("01"[(x + dx, y, z + dz) not in self.hat and dx * x + dz * z > 0] for dx, dz in sides)
            sign = next(sign for sign, known in self.FACES.items() if known == faces)
            self.put(x + self.size // 2, y, z + self.size // 2, sign.upper() if (x, y + 1, z) in self.hat else sign)
        return self


def giant_brown():
    m = Mushroom(
        "brown", "A giant brown mushroom: as tall as a tree, under a wide hat that bulges in the middle.", 11, 9
    )
    m.chances[1] = m.chances[2] = 160
    m.square(8, 5, 3, hollow=True)
    m.square(9, 5, 3)
    m.square(10, 3, 1)
    return m.done()


def giant_red():
    m = Mushroom("red", "A giant red mushroom: a high bell, hollow inside, that hangs far down around its stem.", 9, 10)
    m.chances[1] = m.chances[2] = 160
    for y in (6, 7, 8):
        m.square(y, 4, 2, hollow=True)
    m.square(9, 4, 2)
    m.square(10, 3, 1)
    return m.done()


TREES = [
    oak_classic,
    oak_classic_bee_nest,
    oak_balloon,
    oak_swamp,
    oak_large_1,
    oak_large_2,
    oak_large_3,
    oak_large_4,
    birch,
    birch_bee_nest,
    birch_tall,
    spruce_1,
    spruce_2,
    spruce_3,
    spruce_4,
    spruce_5,
    spruce_tall,
    spruce_lollipop,
    spruce_matchstick,
    spruce_huge_1,
    spruce_huge_2,
    spruce_huge_3,
    spruce_huge_4,
    spruce_huge_up_1,
    spruce_huge_up_2,
    spruce_huge_up_3,
    acacia_1,
    acacia_2,
    acacia_3,
    acacia_4,
    acacia_5,
    acacia_6,
    acacia_7,
    dark_oak,
    jungle_tree,
    jungle_tree_2,
    jungle_tree_3,
    jungle_tree_4,
    jungle_tree_huge_1,
    jungle_tree_huge_2,
    jungle_tree_huge_3,
    jungle_tree_huge_4,
    jungle_bush_oak_leaves,
    jungle_bush_oak_leaves_2,
    tree_1,
    tree_2,
    tree_3,
    mangrove_1,
    mangrove_2,
    mangrove_3,
    mangrove_4,
    mangrove_5,
    mangrove_bee_nest,
    giant_brown,
    giant_red,
]

if __name__ == "__main__":
    write(TREES)
