#!/usr/bin/env python3
"""Draws the trees, bushes, logs and cacti of brenmoor: writes their schematics anew, for all or for those named.

Heights count from the sapling, which stands on the ground; the file begins one layer lower, in the ground. Trees that
grow from saplings have files of their own: there only the foot of the trunk takes the place of what stands there.
"""
from drawing import Drawing, write

NEAR = {
    "default:tree": 3,
    "default:jungletree": 2,
    "default:pine_tree": 3,
    "default:acacia_tree": 2,
    "default:aspen_tree": 3,
}


class Plant(Drawing):
    game = "brenmoor"

    def __init__(self, name, text, size, legend, ground=-1):
        super().__init__(f"default/schematics/{name}", text, size, legend, ground)


class Tree(Plant):
    def __init__(self, name, text, size, log, leaves, sapling, more=None, ground=-1):
        trunk = log if sapling else f"{log} force"
        legend = {
            "F": f"{log} force",
            "T": trunk,
            "x": f"{log} byte 12",
            "z": f"{log} byte 6",
            **(more or {}),
            "L": leaves,
            "l": f"{leaves} chance 170",
        }
        super().__init__(name + "_from_sapling" * sapling, text, size, legend, ground)
        self.log, self.leaves = log, leaves

    def trunk(self, top, low=0, at=None):
        x, z = at or (int(self.middle[0]), int(self.middle[1]))
        self.line((x, low, z), (x, top, z), "T")
        if not at:
            self.put(x, 0, z, "F")

    def __str__(self):
        """Leaves that no log holds would hang in the air for ever when the tree is felled."""
        logs = [at for at, sign in self.cells.items() if self.legend[sign].startswith(self.log)]
        for at, sign in self.cells.items():
            if self.legend[sign].startswith(self.leaves):
                nearest = min(max(abs(a - b) for a, b in zip(at, log)) for log in logs)
                assert nearest <= NEAR[self.log], f"{self.file}: leaves at {at} are {nearest} nodes away from the trunk"
        return super().__str__()


def apple_tree(sapling=False):
    t = Tree(
        "apple_tree",
        "An apple tree: a round crown on a short trunk, apples in its lower rim.",
        7,
        "default:tree",
        "default:leaves",
        sapling,
        {"A": "default:apple chance 60"},
    )
    t.trunk(4)
    t.cloud((3, 4.2, 3), 2.9, 2)
    for x, z in ((1, 3), (5, 3), (3, 1), (3, 5), (1, 1), (5, 5), (2, 5), (5, 2)):
        if (x, 2, z) not in t.cells:
            t.put(x, 2, z, "A")
    t.chances[1] = 128
    return t


def jungle_tree(sapling=False):
    t = Tree(
        "jungle_tree",
        "A jungle tree: a tall trunk with a crown in the light and a tuft of leaves half way up.",
        5,
        "default:jungletree",
        "default:jungleleaves",
        sapling,
    )
    t.trunk(12)
    for x, z in ((1, 2), (3, 2), (2, 1), (2, 3)):
        t.put(x, 0, z, "x" if z == 2 else "z")
    t.disc(6, 1, rim=0.5)
    for y, radius, rim in ((10, 1, 0.5), (11, 2.3, 0.6), (12, 2.3, 0.6), (13, 1, 0.5), (14, 0.5, 0.6)):
        t.disc(y, radius, rim=rim)
    t.chances[2] = t.chances[4] = t.chances[8] = 128
    return t


def emergent_jungle_tree(sapling=False):
    t = Tree(
        "emergent_jungle_tree",
        "A giant of the jungle. Its roots reach deep, and its crown stands high above all others.",
        7,
        "default:jungletree",
        "default:jungleleaves",
        sapling,
        {"R": "default:jungletree force"},
        -5,
    )
    for x, z, top in ((3, 3, 25), (2, 3, 24), (4, 3, 24), (3, 2, 24), (3, 4, 24)):
        t.line((x, -5, z), (x, -1, z), "R")
        t.trunk(top, at=(x, z))
    t.put(3, 0, 3, "F")
    for x, z, top in ((1, 3, 2), (5, 3, 1), (3, 1, 1), (3, 5, 2), (2, 2, 4), (4, 4, 3), (2, 4, 3), (4, 2, 5)):
        t.trunk(top, -2, (x, z))
    for y, radius, rim in (
        (13, 2.1, 0.5),
        (17, 2.3, 0.6),
        (18, 1.5, 0.6),
        (21, 2.3, 0.7),
        (22, 3.2, 0.6),
        (23, 3.2, 0.6),
        (24, 2.9, 0.6),
        (25, 2.1, 0.5),
        (26, 1, 0.5),
    ):
        t.disc(y, radius, rim=rim)
    return t


def pine(name, text, sapling, radii, low, snow=False):
    """One radius for each layer from the lowest branches to the tip."""
    t = Tree(name, text, 5, "default:pine_tree", "default:pine_needles", sapling, {"S": "default:snow"})
    t.trunk(low + len(radii) - 3)
    for i, radius in enumerate(radii):
        t.disc(low + i, radius, rim=0.6 if radius > 0.5 else 0, perhaps="L" if snow else "l")
    if snow:
        for x, y, z in sorted(t.cells):
            if t.cells[x, y, z] == "L" and (x, y + 1, z) not in t.cells:
                t.put(x, y + 1, z, "S")
    return t


TALL, SMALL = [2.2, 1.5, 0.5, 2, 1, 0.5, 1.5, 1, 0.5, 0], [2, 1, 1.5, 0.5, 1, 0]


def pine_tree(sapling=False):
    return pine("pine_tree", "A pine: boughs in tiers around a straight trunk.", sapling, TALL, 4)


def small_pine_tree(sapling=False):
    return pine("small_pine_tree", "A small pine that still has its lowest boughs.", sapling, SMALL, 2)


def acacia_tree(sapling=False):
    t = Tree(
        "acacia_tree",
        "An acacia: the trunk divides into four arms that carry a wide, flat roof.",
        9,
        "default:acacia_tree",
        "default:acacia_leaves",
        sapling,
    )
    t.trunk(3)
    for x, z in ((2, 2), (6, 2), (2, 6), (6, 6)):
        t.put((x + 4) // 2, 4, (z + 4) // 2, "T")
        t.put(x, 5, z, "T")
    t.disc(6, 3.7, rim=0.6)
    t.disc(7, 1.5, rim=0.8)
    for x, z in ((2, 2), (6, 2), (2, 6), (6, 6)):
        t.disc(5, 1, (x, z), rim=0.5)
    t.chances[1] = 128
    return t


def aspen_tree(sapling=False):
    t = Tree(
        "aspen_tree",
        "An aspen: a slim white trunk with a high, narrow crown.",
        5,
        "default:aspen_tree",
        "default:aspen_leaves",
        sapling,
    )
    t.trunk(9)
    for y, radius, rim in (
        (5, 0.5, 0.6),
        (6, 1.5, 0.6),
        (7, 2.2, 0.3),
        (8, 2.2, 0.3),
        (9, 1.5, 0.6),
        (10, 1, 0.5),
        (11, 0.5, 0.6),
    ):
        t.disc(y, radius, rim=rim)
    t.chances[2] = t.chances[3] = 128
    return t


def grown(draw):
    """The same tree as it grows from a sapling."""

    def drawing():
        return draw(True)

    drawing.__name__ = draw.__name__ + "_from_sapling"
    return drawing


def snowy_pine_tree_from_sapling():
    return pine("snowy_pine_tree", "A pine with snow on its boughs.", True, TALL, 4, True)


def snowy_small_pine_tree_from_sapling():
    return pine("snowy_small_pine_tree", "A small pine with snow on its boughs.", True, SMALL, 2, True)


class Row(Plant):
    """Along x, one node wide: what lies on the ground or stands in one place."""

    def __init__(self, name, text, length, legend):
        super().__init__(name, text, length, legend, 0)

    def layer(self, y):
        return super().layer(y)[-1:]


def log(name, text, node, signs):
    def drawing():
        row = Row(name, text, len(signs), {"X": f"{node} byte 12", "x": f"{node} byte 12 chance 128"})
        for x, sign in enumerate(signs):
            row.put(x, 0, 0, sign)
        return row

    drawing.__name__ = name
    return drawing


def papyrus(name, soil):
    def drawing():
        row = Row(
            name,
            f"Papyrus in shallow water, with its foot on {soil}.",
            1,
            {"D": f"{soil} force", "P": "default:papyrus force", "p": "default:papyrus"},
        )
        for y, sign in enumerate("DPppp"):
            row.put(0, y, 0, sign)
        row.chances[3] = row.chances[4] = 150
        return row

    drawing.__name__ = name
    return drawing


def bush(name, stem, leaves, text):
    def drawing():
        b = Plant(name, text, 3, {"F": f"{stem} force", "L": leaves, "l": f"{leaves} chance 150"})
        b.put(1, 0, 1, "F")
        b.disc(0, 1, rim=0.5)
        b.disc(1, 0.5, rim=0.6)
        return b

    drawing.__name__ = name
    return drawing


def blueberry_bush():
    leaves, berries = "default:blueberry_bush_leaves", "default:blueberry_bush_leaves_with_berries"
    b = Plant(
        "blueberry_bush",
        "A low bush full of blueberries. It begins above the ground.",
        3,
        {"F": f"{berries} force", "B": berries, "L": leaves, "l": f"{leaves} chance 128"},
        0,
    )
    b.put(1, 0, 1, "F")
    b.disc(0, 1, rim=0.5, sure="B")
    b.put(1, 1, 1, "B")
    return b


def large_cactus():
    """As many nodes as its seedling's timer allows for: 14."""
    c = Plant(
        "large_cactus",
        "An old cactus with two arms.",
        5,
        {"F": "default:cactus force", "C": "default:cactus", "x": "default:cactus byte 12"},
    )
    c.put(2, 0, 2, "F")
    c.line((2, 1, 2), (2, 5, 2), "C")
    for side, height in ((-1, 2), (1, 3)):
        c.put(2 + side, height, 2, "x")
        c.put(2 + 2 * side, height, 2, "x")
        c.line((2 + 2 * side, height + 1, 2), (2 + 2 * side, height + 2, 2), "C")
    return c


TREES = [apple_tree, jungle_tree, emergent_jungle_tree, pine_tree, small_pine_tree, acacia_tree, aspen_tree]

write(
    TREES
    + [grown(tree) for tree in TREES]
    + [
        snowy_pine_tree_from_sapling,
        snowy_small_pine_tree_from_sapling,
        log("apple_log", "A fallen apple tree.", "default:tree", "xXXX"),
        log("jungle_log", "A fallen jungle tree.", "default:jungletree", "xXXXXx"),
        log("pine_log", "A fallen pine.", "default:pine_tree", "xXXXXx"),
        log("acacia_log", "A fallen acacia.", "default:acacia_tree", "XXx"),
        log("aspen_log", "A fallen aspen.", "default:aspen_tree", "xXXXx"),
        papyrus("papyrus_on_dirt", "default:dirt"),
        papyrus("papyrus_on_dry_dirt", "default:dry_dirt"),
        bush("bush", "default:bush_stem", "default:bush_leaves", "A bush."),
        bush("acacia_bush", "default:acacia_bush_stem", "default:acacia_bush_leaves", "A bush of the savanna."),
        bush("pine_bush", "default:pine_bush_stem", "default:pine_bush_needles", "A bush of cold lands."),
        blueberry_bush,
        large_cactus,
    ]
)
