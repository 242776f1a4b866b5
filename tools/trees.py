#!/usr/bin/env python3
"""Draws the trees of tarnwick: writes their schematics anew, for all trees or for those named.

A tree is a few strokes: trunks, branches, round and flat clouds of leaves. Heights count from the ground, so the lowest
log stands at 0; the file begins one layer lower, in the ground. The rims of clouds are thin: each tree that grows has
other gaps there.
"""
import math
import pathlib
import sys

FOLDER = pathlib.Path(__file__).parent.parent / "games/tarnwick/mods/ITEMS/kyr_core/schematics"
LYING = {"x": 12, "z": 6}                            # parameter bytes of logs
# Vines: where the wall is that they cling to, and the parameter byte. In capitals they are there half of the time.
WALLS = {"e": (1, 0, 2), "w": (-1, 0, 3), "n": (0, 1, 4), "s": (0, -1, 5)}


class Tree:
    def __init__(self, name, text, size, log, leaves, trunk=None):
        self.name, self.text, self.size, self.log, self.leaves = name, text, size, log, leaves
        self.middle = trunk or ((size - 1) / 2, (size - 1) / 2)
        self.cells, self.chances = {}, {}

    def put(self, x, y, z, sign):
        """Logs win over leaves, sure leaves over perhaps some. What lies outside is left out."""
        strength = "lLxzT"
        old = self.cells.get((x, y, z))
        if 0 <= x < self.size and 0 <= z < self.size and (old is None or strength.index(sign) > strength.index(old)):
            self.cells[x, y, z] = sign

    def trunk(self, low, high, at=None):
        """Upright logs in every column that the middle touches: one, or four for a thick trunk."""
        cx, cz = at or self.middle
        for x in {math.floor(cx), math.ceil(cx)}:
            for z in {math.floor(cz), math.ceil(cz)}:
                for y in range(low, high + 1):
                    self.put(x, y, z, "T")

    def branch(self, start, end):
        """From one log to another; lying where it goes sideways rather than up."""
        d = [b - a for a, b in zip(start, end)]
        steps = max(1, *(abs(n) for n in d))
        sign = "T" if abs(d[1]) >= max(abs(d[0]), abs(d[2])) else "x" if abs(d[0]) >= abs(d[2]) else "z"
        for i in range(steps + 1):
            x, y, z = (math.floor(a + n * i / steps + 0.5) for a, n in zip(start, d))
            self.put(x, y, z, sign)

    def disc(self, y, radius, at=None, rim=0.6):
        """A flat round layer of leaves, thin for the width of its rim."""
        cx, cz = at or self.middle
        for x in range(self.size):
            for z in range(self.size):
                d = math.hypot(x - cx, z - cz)
                if d <= radius + rim:
                    self.put(x, y, z, "L" if d <= radius else "l")

    def cloud(self, at, radius, height, rim=0.2):
        """A round mass of leaves; the radii reach to its outermost leaves."""
        cx, cy, cz = at
        for x in range(self.size):
            for y in range(math.floor(cy - height), math.ceil(cy + height) + 1):
                for z in range(self.size):
                    d = math.hypot((x - cx) / radius, (y - cy) / height, (z - cz) / radius)
                    if d <= 1 + rim:
                        self.put(x, y, z, "L" if d <= 1 else "l")

    def strand(self, x, y, z, sign, length):
        """Vines from this height down, as far as there is room."""
        for at in range(y, max(y - length, -1), -1):
            if (x, at, z) in self.cells or not (0 <= x < self.size and 0 <= z < self.size):
                return
            self.cells[x, at, z] = sign

    def hang_vines(self, low, every):
        """Here and there on the trunk and from the edges of the crown."""
        for (x, y, z), sign in sorted(self.cells.items()):
            for wall, (dx, dz, _) in WALLS.items():
                if sign in "TL" and y >= low and (x - dx, y - 1, z - dz) not in self.cells and (x * 5 + y * 3 + z * 7 + dx) % every == 0:
                    self.strand(x - dx, y, z - dz, wall, 1 + (x + z) % 4)

    def layer(self, y):
        return ["".join(self.cells.get((x, y, z), ".") for x in range(self.size)) for z in reversed(range(self.size))]

    def __str__(self):
        used = set(self.cells.values())
        lines = [f"# {self.text}", f"T {self.log}"]
        lines += [f"{s} {self.log} byte {byte}" for s, byte in LYING.items() if s in used]
        lines += [f"L {self.leaves}"] + ([f"l {self.leaves} chance 170"] if "l" in used else [])
        for sign, (_, _, byte) in WALLS.items():
            lines += [f"{s} kyr_core:vine byte {byte}{chance}" for s, chance in ((sign, ""), (sign.upper(), " chance 128")) if s in used]
        lines += ["", "layer 0", *self.layer(-1)]
        top = max(y for _, y, _ in self.cells)
        low = 0
        while low <= top:
            high = low
            while high < top and self.layer(high + 1) == self.layer(low) and self.chances.get(high + 1) == self.chances.get(low):
                high += 1
            heights = f"{low + 1}" if low == high else f"{low + 1}-{high + 1}"
            chance = f" chance {self.chances[low]}" if low in self.chances else ""
            lines += ["", f"layer {heights}{chance}", *self.layer(low)]
            low = high + 1
        return "\n".join(lines) + "\n"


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
    for x in range(3, 6):           # it is hollow near the trunk
        for z in range(3, 6):
            if t.cells.get((x, 5, z)) in ("L", "l"):
                del t.cells[x, 5, z]
    return t


def birch():
    t = Tree("birch", "A birch: slender, with a narrow crown that ends in a point. Some stand up to two nodes higher than others.", 5,
             "kyr_core:birchtree", "kyr_core:birchleaves")
    t.trunk(0, 8)
    t.chances[1] = t.chances[2] = 128
    t.disc(4, 0.5, rim=0.6)
    t.disc(5, 2, rim=0.3)
    t.disc(6, 2.3, rim=0)
    t.disc(7, 1.5, rim=0.6)
    t.disc(8, 1, rim=0.5)
    t.disc(9, 1, rim=0)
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
    return spruce("spruce_1", "A spruce whose boughs hang in three tiers.", [3.2, 2.1, 1, 2.6, 1.5, 1, 1.5, 1, 0], 2, [1])


def spruce_2():
    return spruce("spruce_2", "A tall spruce, narrow as a spire.", [2.1, 1, 2.1, 1, 1.5, 1, 1.5, 1, 1, 0], 2, [1])


def spruce_3():
    return spruce("spruce_3", "A bushy spruce: its lowest boughs nearly touch the ground.", [3.2, 2.9, 2.1, 2.9, 2.1, 1.5, 2.1, 1, 1, 0], 1)


def spruce_huge(name, text, radii, low, top_logs):
    t = Tree(name, text, 10, "kyr_core:sprucetree", "kyr_core:spruceleaves", (4.5, 4.5))
    for i, radius in enumerate(radii):
        t.disc(low + i, radius, rim=0.5 if radius > 1.6 else 0)
    top = low + len(radii) - 1
    t.trunk(0, top - top_logs)
    return t


def spruce_huge_1():
    return spruce_huge("spruce_huge_1", "A giant spruce, full from top to bottom.",
                       [4.6, 3.6, 2.3, 4.3, 3, 1.6, 3.7, 2.6, 1.6, 3.3, 2.1, 0.8, 2.6, 1.6, 0.8, 1.6, 0.8, 0.8], 5, 2)


def spruce_huge_2():
    return spruce_huge("spruce_huge_2", "A giant spruce of the deep forest: a bare trunk with its crown high up in the light.",
                       [1.6, 3.7, 2.6, 1.6, 3.3, 2.3, 0.8, 2.3, 1.6, 0.8, 0.8], 13, 2)


def spruce_huge_3():
    return spruce_huge("spruce_huge_3", "A giant spruce with wide tiers and much air between them.",
                       [4.6, 2.3, 0, 4.3, 1.6, 0, 3.7, 1.6, 0, 3, 1.6, 0, 2.3, 0.8, 0.8], 8, 2)


def spruce_huge_4():
    return spruce_huge("spruce_huge_4", "A giant spruce, old and slim.",
                       [1.6, 3, 1.6, 3, 1.6, 2.6, 0.8, 2.6, 0.8, 2.3, 0.8, 1.6, 0.8, 0.8], 10, 2)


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
    t = Tree("dark_oak", "A dark oak: a thick trunk under a dense, low dome that lets little light through.", 8, "kyr_core:darktree", "kyr_core:darkleaves")
    t.trunk(0, 6)
    t.chances[1] = 128
    for start, end in (((3, 3, 4), (1, 5, 5)), ((4, 3, 3), (6, 5, 2)), ((3, 4, 3), (2, 5, 1)), ((4, 4, 4), (5, 5, 6))):
        t.branch(start, end)
    t.disc(5, 3.7, rim=0.6)
    t.disc(6, 3.7, rim=0.6)
    t.disc(7, 2.3, rim=0.6)
    return t


def jungle_tree():
    t = Tree("jungle_tree", "A jungle tree: a long bare trunk with vines, and a small crown on top. Some stand up to two nodes higher than others.", 5,
             "kyr_core:jungletree", "kyr_core:jungleleaves")
    t.trunk(0, 9)
    t.chances[1] = t.chances[3] = 128
    t.disc(8, 2.3)
    t.disc(9, 2.3)
    t.disc(10, 1, rim=0.5)
    for x, z, sign in ((1, 2, "E"), (3, 2, "W"), (2, 1, "N"), (2, 3, "S")):
        t.strand(x, 7, z, sign, 5)
    return t


def jungle_tree_huge(name, text, pads):
    t = Tree(name, text, 14, "kyr_core:jungletree", "kyr_core:jungleleaves")
    t.trunk(0, 22)
    for x, z, height in ((5, 6, 2), (8, 7, 1), (6, 8, 3), (7, 5, 1)):  # buttresses
        t.trunk(-1, height, (x, z))
    t.disc(21, 4.9)
    t.disc(22, 5.6)
    t.disc(23, 4.3)
    t.disc(24, 2.6)
    for x, z in ((3, 5), (10, 8), (8, 3), (5, 10)):
        t.branch((6 + (x > 6), 19, 6 + (z > 6)), (x, 21, z))
    for x, y, z in pads:
        t.branch((6 + (x > 6), y - 2, 6 + (z > 6)), (x, y, z))
        t.disc(y, 1.5, (x, z))
        t.disc(y + 1, 1, (x, z), rim=0)
    t.hang_vines(3, 7)
    return t


def jungle_tree_huge_1():
    return jungle_tree_huge("jungle_tree_huge_1", "A giant of the jungle, with leaves on two of its side branches.", [(10, 11, 7), (4, 15, 9)])


def jungle_tree_huge_2():
    return jungle_tree_huge("jungle_tree_huge_2", "A giant of the jungle with many branches, from low above the ground up to the crown.",
                            [(3, 8, 5), (10, 12, 4), (9, 15, 11), (3, 17, 8)])


TREES = [oak_classic, oak_balloon, oak_large_1, oak_large_2, oak_large_3, oak_large_4, birch, spruce_1, spruce_2, spruce_3,
         spruce_huge_1, spruce_huge_2, spruce_huge_3, spruce_huge_4, acacia_1, acacia_2, acacia_3, acacia_4, acacia_5, acacia_6,
         acacia_7, dark_oak, jungle_tree, jungle_tree_huge_1, jungle_tree_huge_2]

if __name__ == "__main__":
    FOLDER.mkdir(exist_ok=True)
    for draw in TREES:
        if len(sys.argv) < 2 or draw.__name__ in sys.argv[1:]:
            (FOLDER / f"kyr_core_{draw.__name__}.mts").write_text(str(draw()))
