#!/usr/bin/env python3
"""Draws the buildings and ruins of tarnwick: writes their schematics anew, for all or for those named.

Every building stands in a square; heights count from its own lowest layer.
"""
import math
import random
from functools import partial

from drawing import Drawing, write

AIR = "-"


class Building(Drawing):
    """Later strokes cover earlier ones. "-" clears a place, "." leaves it as it is."""

    def __init__(self, name, text, size, legend, module="kyr_structures"):
        width, self.depth = size if isinstance(size, tuple) else (size, size)
        folder = "ITEMS" if module == "kyr_portals" else "MAPGEN"
        file = name if module == "kyr_villages" else f"{module}_{name}"
        super().__init__(f"{folder}/{module}/schematics/{file}", text, width, {AIR: "air force", **legend})

    def put(self, x, y, z, sign):
        if 0 <= x < self.size and 0 <= z < self.depth and y >= 0:
            if sign == ".":
                self.cells.pop((x, y, z), None)
            else:
                self.cells[x, y, z] = sign

    def layer(self, y):
        return ["".join(self.cells.get((x, y, z), ".") for x in range(self.size)) for z in reversed(range(self.depth))]

    def box(self, low, high, sign):
        for x in range(low[0], high[0] + 1):
            for y in range(low[1], high[1] + 1):
                for z in range(low[2], high[2] + 1):
                    self.put(x, y, z, sign)

    def room(self, low, high, wall, floor=None, roof=None, inside=AIR):
        """Four walls around something, with a floor and a roof."""
        self.box(low, high, wall)
        self.box((low[0] + 1, low[1], low[2] + 1), (high[0] - 1, high[1], high[2] - 1), inside)
        for y, sign in ((low[1], floor), (high[1], roof)):
            if sign:
                self.box((low[0], y, low[2]), (high[0], y, high[2]), sign)

    def mirrored(self, x, y, z, sign):
        """The same at all four sides."""
        last = self.size - 1
        for a, b in (
            (x, z),
            (last - x, z),
            (x, last - z),
            (last - x, last - z),
            (z, x),
            (last - z, x),
            (z, last - x),
            (last - z, last - x),
        ):
            self.put(a, y, b, sign)

    def pyramid(self, low, height, sign, step=1):
        """From a whole layer up to its middle."""
        for i in range(height):
            n = i * step
            self.box((n, low + i, n), (self.size - 1 - n, low + i, self.size - 1 - n), sign)


# Small things of the deserts


def desert_well():
    b = Building(
        "desert_well",
        "A well in the desert, under a roof on four pillars.",
        5,
        {
            "S": "kyr_core:sandstone",
            "W": "kyr_core:water_source",
            "s": "kyr_stairs:slab_sandstone",
            "C": "kyr_core:sandstonecarved",
        },
    )
    b.box((0, 0, 0), (4, 2, 4), "S")
    b.box((2, 1, 2), (2, 2, 2), "W")
    for x, z in ((1, 2), (3, 2), (2, 1), (2, 3)):
        b.put(x, 2, z, "W")
    b.box((0, 3, 0), (4, 6, 4), AIR)
    for x, z in ((1, 1), (3, 1), (1, 3), (3, 3)):
        b.box((x, 3, z), (x, 4, z), "S")
    b.box((1, 5, 1), (3, 5, 3), "s")
    b.put(2, 5, 2, "C")
    return b


def fossil(kind, form, text, size):
    return Building(
        f"fossil_{kind}_{form}", text, size, {"B": "kyr_core:bone_block", "b": "kyr_core:bone_block chance 200"}
    )


def skull(form, size, height):
    b = fossil("skull", form, "The skull of something that lived here long ago.", size)
    last = size - 1
    b.room((0, 0, 0), (last, height, last), "b", roof="B")
    b.box((1, 1, 1), (last - 1, height - 1, last - 1), ".")
    for x in (1, last - 1):
        b.box((x, height - 2, 0), (x, height - 1, 0), ".")  # the eyes
    b.box((size // 2, 1, 0), (size // 2, 1, 0), ".")
    return b


def spine(form, length, ribs):
    b = fossil("spine", form, "A row of ribs along a spine.", length)
    middle = length // 2
    b.box((0, ribs, middle), (length - 1, ribs, middle), "B")
    for x in range(1, length, 3):
        for side in (-1, 1):
            for i in range(1, ribs + 1):
                if i < ribs:
                    b.put(x, ribs, middle + side * i, "b")
                b.put(x, ribs - i, middle + side * ribs, "b")
    return b


# Temples


def desert_temple():
    b = Building(
        "desert_temple",
        "A pyramid of sandstone between two towers. Its treasure lies in a shaft below the hall, around plates that "
        "set off TNT.",
        19,
        {
            "S": "kyr_core:sandstone",
            "H": "kyr_core:sandstonesmooth",
            "C": "kyr_core:sandstonecarved",
            "O": "kyr_colorblocks:hardened_clay_orange",
            "B": "kyr_colorblocks:hardened_clay_blue",
            "T": "kyr_tnt:tnt",
            "p": "corvels_pressureplates:pressure_plate_stone_off",
            "n": "kyr_chests:chest byte 0",
            "e": "kyr_chests:chest byte 1",
            "s": "kyr_chests:chest byte 2",
            "w": "kyr_chests:chest byte 3",
        },
    )
    ground, m = 11, 9  # the floor of the hall; the middle
    b.box((m - 3, 0, m - 3), (m + 3, ground, m + 3), "S")
    b.box((m - 2, 2, m - 2), (m + 2, ground - 1, m + 2), AIR)
    b.box((m - 1, 0, m - 1), (m + 1, 0, m + 1), "T")
    b.box((m - 2, 1, m - 2), (m + 2, 1, m + 2), "H")
    for x, z in ((m, m), (m - 1, m - 1), (m - 1, m + 1), (m + 1, m - 1), (m + 1, m + 1)):
        b.put(x, 2, z, "p")
    for x, z, sign in ((m, m + 2, "n"), (m + 2, m, "e"), (m, m - 2, "s"), (m - 2, m, "w")):
        b.put(x, 2, z, sign)
    for i in range(9):
        b.box((i, ground + i, i), (18 - i, ground + i, 18 - i), "S")
        if i:
            b.box((i + 1, ground + i, i + 1), (17 - i, ground + i, 17 - i), AIR if i < 7 else "S")
    for x in range(m - 3, m + 4):
        for z in range(m - 3, m + 4):
            if abs(x - m) + abs(z - m) in (2, 3):
                b.put(x, ground, z, "O")
    b.put(m, ground, m, "B")
    for x in (0, 14):
        b.room((x, ground, 0), (x + 4, ground + 8, 4), "S", floor="S", roof="H")
        b.box((x + 1, ground + 5, 0), (x + 3, ground + 5, 0), "C")
        b.put(x + 2, ground + 4, 0, "O")
    b.box((m - 1, ground + 1, 0), (m + 1, ground + 3, 4), AIR)
    b.box((m - 1, ground + 4, 4), (m + 1, ground + 4, 4), "C")
    return b


def temple_in_the_jungle(name, text, stone, mossy):
    b = Building(
        name,
        text,
        15,
        {
            "C": stone,
            "M": f"{mossy}",
            "V": "kyr_core:vine byte 5 chance 150",
            "n": "kyr_chests:trapped_chest_small byte 0",
            "s": "kyr_chests:trapped_chest_small byte 2",
            "T": "kyr_torches:torch_wall byte 4",
            "L": "kyr_stairs:stair_cobble byte 0",
        },
    )
    draw = random.Random(name)

    def stones(low, high):
        for x in range(low[0], high[0] + 1):
            for y in range(low[1], high[1] + 1):
                for z in range(low[2], high[2] + 1):
                    b.put(x, y, z, draw.choice("CCM"))

    stones((0, 0, 0), (14, 4, 14))  # the cellar
    b.box((1, 1, 1), (13, 3, 13), AIR)
    stones((5, 1, 1), (5, 3, 13))  # two rooms and a corridor
    stones((9, 1, 1), (9, 3, 13))
    b.box((5, 1, 3), (5, 2, 3), AIR)
    b.box((9, 1, 11), (9, 2, 11), AIR)
    b.put(2, 1, 12, "n")
    b.put(12, 1, 2, "s")
    stones((1, 5, 1), (13, 8, 13))  # the hall
    b.box((2, 5, 2), (12, 8, 12), AIR)
    stones((1, 9, 1), (13, 9, 13))
    stones((3, 10, 3), (11, 12, 11))
    b.box((4, 10, 4), (10, 12, 10), AIR)
    stones((3, 13, 3), (11, 13, 11))
    b.box((6, 9, 6), (8, 9, 8), AIR)
    b.box((6, 5, 1), (8, 7, 1), AIR)  # the door
    for i in range(5):  # the way down
        b.box((7, 4 - i, 4 + i), (7, 6, 4 + i), AIR)
        b.put(7, 4 - i, 4 + i, "L")
    for y in range(6, 12):
        for x in range(2, 13, 3):
            b.put(x, y, 0, "V")
    return b


def jungle_temple():
    return temple_in_the_jungle(
        "jungle_temple",
        "A temple that the jungle has taken back. Its chests lie in the cellar.",
        "kyr_core:cobble",
        "kyr_core:mossycobble",
    )


def jungle_temple_nice():
    return temple_in_the_jungle(
        "jungle_temple_nice",
        "A temple of bricks in the jungle, better kept than others.",
        "kyr_core:stonebrick",
        "kyr_core:stonebrickmossy",
    )


# Huts and houses


def witch_hut():
    b = Building(
        "witch_hut",
        "A hut on trunks over the swamp, with a cauldron and a mushroom in a pot.",
        9,
        {
            "T": "kyr_core:tree",
            "P": "kyr_core:sprucewood",
            "F": "kyr_fences:spruce_fence",
            "C": "kyr_cauldrons:cauldron",
            "B": "kyr_crafting_table:crafting_table",
            "M": "kyr_flowerpots:flower_pot_mushroom_red",
            "s": "kyr_stairs:slab_sprucewood",
        },
    )
    for x, z in ((1, 2), (7, 2), (1, 7), (7, 7)):
        b.box((x, 0, z), (x, 4, z), "T")
    b.box((1, 1, 1), (7, 1, 7), "P")
    b.box((1, 2, 1), (7, 4, 7), AIR)
    b.room((1, 2, 2), (7, 4, 7), "P")
    for x, z in ((1, 2), (7, 2), (1, 7), (7, 7)):
        b.box((x, 1, z), (x, 4, z), "T")
    b.box((0, 5, 0), (8, 5, 8), "s")
    b.box((2, 5, 2), (6, 5, 7), "P")
    b.box((4, 2, 2), (4, 3, 2), AIR)  # the door, the windows, the porch
    for x, y, z in ((1, 3, 5), (7, 3, 5), (4, 3, 7)):
        b.put(x, y, z, AIR)
    b.put(1, 2, 1, "F")
    b.put(7, 2, 1, "F")
    b.put(2, 2, 6, "C")
    b.put(3, 2, 6, "B")
    b.put(7, 3, 5, "M")
    return b


def woodland(name, text, size, storeys):
    b = Building(
        name,
        text,
        size,
        {
            "L": "kyr_core:darktree",
            "P": "kyr_core:darkwood",
            "B": "kyr_core:birchwood",
            "D": "kyr_deepslate:deepslate",
            "R": "kyr_wool:red_carpet",
            "r": "kyr_wool:brown_carpet",
            "G": "kyr_core:glass",
            "W": "kyr_heads:wither_skeleton byte 0",
            "K": "kyr_barrels:barrel_closed",
            "S": "kyr_books:bookshelf",
            "c": "kyr_chests:chest_small byte 2",
            "t": "kyr_torches:torch byte 1",
            "l": "kyr_core:ladder byte 3",
            "s": "kyr_stairs:slab_darkwood",
        },
    )
    last = size - 1
    for storey in range(storeys):
        y = storey * 5
        b.room((0, y, 0), (last, y + 5, last), "P", roof="B")
        b.box((1, y, 1), (last - 1, y, last - 1), "B" if storey else "D")
        for x in range(0, size, 5):
            for z in (0, last):
                b.box((x, y, z), (x, y + 5, z), "L")
                b.box((z, y, x), (z, y + 5, x), "L")
        for x in range(2, last - 1, 5):
            for z in (0, last):
                b.box((x, y + 2, z), (x + 1, y + 3, z), "G")
                b.box((z, y + 2, x), (z, y + 3, x + 1), "G")
        middle = last // 2  # four rooms
        b.box((middle, y + 1, 1), (middle, y + 4, last - 1), "P")
        b.box((1, y + 1, middle), (last - 1, y + 4, middle), "P")
        for a in (middle // 2, middle + middle // 2):
            b.box((middle, y + 1, a), (middle, y + 2, a), AIR)
            b.box((a, y + 1, middle), (a, y + 2, middle), AIR)
        b.box((2, y + 1, 2), (middle - 2, y + 1, middle - 2), "R" if storey % 2 else "r")
        b.box((last - 4, y + 1, last - 1), (last - 2, y + 3, last - 1), "S")
        b.put(last - 1, y + 1, 1, "K")
        b.put(last - 2, y + 1, 1, "K")
        b.put(1, y + 1, last - 1, "c")
        b.put(middle + 2, y + 1, middle + 2, "t")
        b.put(middle - 2, y + 1, last - 2, "t")
        b.put(last - 1, y + 1, middle + 1, "W")
    for y in range(1, storeys * 5 - 4):
        b.put(1, y, middle + 1, "l")
    for x in (last // 2 - 3, last // 2 - 2):  # the door
        b.box((x, 1, 0), (x, 3, 0), AIR)
    top = storeys * 5
    b.box((0, top + 1, 0), (last, top + 1, last), "s")
    b.box((3, top + 1, 3), (last - 3, top + 1, last - 3), "P")
    return b


def woodland_cabin():
    return woodland("woodland_cabin", "A dark house of three storeys, deep in the woods.", 27, 3)


def woodland_outpost():
    return woodland("woodland_outpost", "A small house in the woods that nobody should enter alone.", 17, 2)


# Pillagers live on its floors of oak and birch. Its roof is of other wood: nobody gets down from there.
def outpost(name, text, tree, planks, fence, roof):
    b = Building(
        name,
        text,
        19,
        {
            "L": tree,
            "P": planks,
            "F": fence,
            "O": "kyr_core:stripped_oak",
            "b": "kyr_stairs:slab_birchwood_top",
            "r": roof,
            "C": "kyr_core:cobble",
            "w": "kyr_walls:cobble",
            "A": "kyr_anvils:anvil_damage_2",
            "c": "kyr_chests:chest_small byte 0",
            "l": "kyr_core:ladder byte 2",
            "p": "corvels_pressureplates:pressure_plate_stone_off",
            "n": "corvels_button:button_stone_off byte 1",
            "t": "kyr_torches:torch byte 1",
            "s": "kyr_stairs:slab_cobble",
        },
    )
    low, high = 6, 12  # the tower
    b.box((low, 0, low), (high, 0, high), "C")
    for y in (0, 5, 10, 15):
        b.room((low, y, low), (high, y + 5, high), "P", floor="C" if not y else "O")
        for x in (low, high):
            for z in (low, high):
                b.box((x, y, z), (x, y + 5, z), "L")
        for x in (low + 2, high - 2):
            b.put(x, y + 3, low, AIR)
            b.put(x, y + 3, high, AIR)
    b.box((low + 1, 10, low + 1), (high - 1, 10, high - 1), "b")
    b.box((low - 1, 20, low - 1), (high + 1, 20, high + 1), "O")
    b.box((low - 1, 21, low - 1), (high + 1, 24, high + 1), AIR)
    b.room((low - 1, 21, low - 1), (high + 1, 21, high + 1), "F")
    for x in (low - 1, high + 1):
        for z in (low - 1, high + 1):
            b.box((x, 21, z), (x, 24, z), "F")
    b.box((low - 1, 25, low - 1), (high + 1, 25, high + 1), "r")
    b.box((low + 1, 26, low + 1), (high - 1, 26, high - 1), "P")
    for y in range(1, 21):
        b.put(high - 1, y, 9, "l")
    b.box((9, 1, low), (9, 2, low), AIR)  # the door
    b.put(low + 1, 11, low + 1, "c")
    b.put(low + 1, 16, high - 1, "c")
    b.put(low + 1, 6, low + 1, "A")
    b.put(9, 21, 9, "t")
    b.put(9, 1, 9, "t")
    for x, z in ((0, 1), (15, 1), (1, 14)):  # cages outside
        roof = 3 if x else 4  # a golem is taller than its guards
        b.room((x, 0, z), (x + 3, roof, z + 3), "F", floor="C", roof="s")
        b.put(x + 1, 1, z + 1, "p" if x else "n")
    b.box((14, 0, 13), (17, 0, 16), "C")
    b.room((14, 1, 13), (17, 1, 16), "w")
    return b


def pillager_outpost():
    return outpost(
        "pillager_outpost",
        "A watchtower of dark oak, with cages beside it.",
        "kyr_core:darktree",
        "kyr_core:darkwood",
        "kyr_fences:dark_oak_fence",
        "kyr_stairs:slab_darkwood_top",
    )


def pillager_outpost_2():
    return outpost(
        "pillager_outpost_2",
        "A watchtower of spruce, with cages beside it.",
        "kyr_core:sprucetree",
        "kyr_core:sprucewood",
        "kyr_fences:spruce_fence",
        "kyr_stairs:slab_sprucewood_top",
    )


# The way to the End


def end_portal_room_simple():
    b = Building(
        "end_portal_room_simple",
        "The room with the portal to the End: over a pool of lava, up a stair, and guarded.",
        13,
        {
            "B": "kyr_core:stonebrick",
            "L": "kyr_core:lava_source",
            "G": "kyr_mobspawners:spawner",
            "i": "panes:bar_flat",
            "s": "kyr_stairs:stair_stonebrick byte 0",
            "t": "kyr_torches:torch byte 1",
            "n": "kyr_portals:end_portal_frame byte 0",
            "e": "kyr_portals:end_portal_frame byte 1",
            "S": "kyr_portals:end_portal_frame byte 2",
            "w": "kyr_portals:end_portal_frame byte 3",
        },
    )
    b.room((0, 0, 0), (12, 8, 12), "B", floor="B", roof="B")
    b.box((3, 1, 4), (9, 3, 11), "B")
    b.box((5, 1, 6), (7, 2, 8), "L")
    b.box((5, 3, 6), (7, 3, 8), AIR)
    for i in range(3):
        b.put(4, 3, 6 + i, "e")
        b.put(8, 3, 6 + i, "w")
        b.put(5 + i, 3, 5, "n")
        b.put(5 + i, 3, 9, "S")
        b.box((5, i + 1, i + 1), (7, i + 1, i + 1), "s")
        b.box((5, i + 2, i + 1), (7, 7, i + 1), AIR)
        if i:
            b.box((5, 1, i + 1), (7, i, i + 1), "B")
    b.put(6, 4, 4, "G")
    for z in (1, 11):
        for x in (1, 11):
            b.put(x, 1, z, "L")
    b.box((5, 1, 0), (7, 3, 0), AIR)
    for x in (2, 10):
        b.put(x, 1, 2, "t")
        b.put(x, 1, 10, "t")
    return b


# The underworld

FORTRESS = "kyr_nether_fortresses"
BRICKS = {
    "N": "kyr_nether:nether_brick",
    "F": "kyr_fences:nether_brick_fence",
    "K": "kyr_blackstone:blackstone_chiseled_polished",
    "G": "kyr_mobspawners:spawner",
    "s": "kyr_stairs:stair_nether_brick byte 0",
    "W": "kyr_nether:nether_wart",
    "o": "kyr_nether:soul_sand",
}


# Decks lie high enough for bridges that stand on the bottom of the lava sea. Those that lead away from an outpost begin
# two layers lower than it does.
OUTPOST_DECK, BRIDGE_DECK = 13, 15


def nether_outpost():
    b = Building(
        "nether_outpost",
        "A keep of dark bricks. On its roof stands the cage of the blazes.",
        25,
        {**BRICKS, "l": "kyr_core:ladder byte 3"},
        FORTRESS,
    )
    deck = OUTPOST_DECK
    b.room((4, 0, 4), (20, deck, 20), "N", floor="N", roof="N")
    for x in (8, 16):
        for z in (8, 16):
            b.box((x, 1, z), (x, deck - 1, z), "N")
    b.box((11, 1, 4), (13, 3, 4), AIR)
    b.box((5, 1, 12), (5, deck, 12), "l")
    b.box((4, deck + 1, 4), (20, deck + 9, 20), AIR)
    b.room((4, deck + 1, 4), (20, deck + 1, 20), "F")
    b.box((8, deck + 1, 8), (16, deck + 3, 16), "N")
    b.room((8, deck + 4, 8), (16, deck + 4, 16), "F")
    b.put(12, deck + 4, 12, "G")
    for i in range(3):
        b.box((11, deck + 1, 5 + i), (13, deck + 1 + i, 5 + i), "N")
        b.box((11, deck + 1 + i, 5 + i), (13, deck + 1 + i, 5 + i), "s")
    b.box((11, deck + 4, 8), (13, deck + 4, 8), AIR)
    for x in (4, 20):  # gates to all sides
        b.box((11, deck + 1, x), (13, deck + 1, x), AIR)
        b.box((x, deck + 1, 11), (x, deck + 1, 13), AIR)
    b.box((0, deck, 11), (3, deck, 13), "N")
    b.box((21, deck, 11), (24, deck, 13), "N")
    b.box((11, deck, 0), (13, deck, 3), "N")
    b.box((11, deck, 21), (13, deck, 24), "N")
    for x in (6, 18):
        for z in (6, 18):
            b.put(x, deck, z, "K")
    return b


def nether_bridge(form, text, roofed=False, garden=False, broken=0):
    b = Building(f"nether_bridge_{form}", text, 25, BRICKS, FORTRESS)
    end, deck = 24 - broken, BRIDGE_DECK
    rail = deck + 1
    b.box((10, deck - 1, 0), (14, deck, end), "N")
    b.box((10, rail, 0), (10, rail, end), "F")
    b.box((14, rail, 0), (14, rail, end), "F")
    b.box((11, rail, 0), (13, rail + 3, end), AIR)
    for z in range(2, end, 8):  # arches
        b.box((10, 0, z), (14, deck - 2, z + 1), "N")
        b.box((10, deck - 2, z - 1), (14, deck - 2, z + 2), "N")
    for z in range(4, end, 6):
        b.put(12, deck, z, "K")
    if roofed:
        b.box((10, rail, 6), (14, rail + 3, 18), "N")
        b.box((11, rail, 6), (13, rail + 2, 18), AIR)
        for z in range(8, 18, 3):
            b.put(10, rail + 1, z, "F")
            b.put(14, rail + 1, z, "F")
    if garden:
        b.box((8, deck - 1, 9), (16, deck, 15), "N")
        b.room((8, rail, 9), (16, rail, 15), "F")
        for x in (9, 14):
            b.box((x, deck, 10), (x + 1, deck, 14), "o")
            b.box((x, rail, 10), (x + 1, rail, 14), "W")
        b.box((11, rail, 9), (13, rail, 9), AIR)
        b.box((11, rail, 15), (13, rail, 15), AIR)
    return b


def nether_bridge_1():
    return nether_bridge(1, "A bridge of dark bricks on arches.")


def nether_bridge_2():
    return nether_bridge(2, "A bridge with a covered walk.", roofed=True)


def nether_bridge_3():
    return nether_bridge(3, "A bridge with beds of nether wart.", garden=True)


def nether_bridge_4():
    return nether_bridge(4, "A bridge that ends in the air.", broken=7)


BLACKSTONE = {
    "B": "kyr_blackstone:blackstone",
    "P": "kyr_blackstone:blackstone_brick_polished",
    "s": "kyr_stairs:slab_blackstone_polished",
    "g": "kyr_blackstone:blackstone_gilded",
    "w": "kyr_blackstone:wall",
    "O": "kyr_blackstone:nether_gold",
    "c": "kyr_chests:chest_small byte 0",
    "M": "kyr_nether:magma",
    "L": "kyr_lanterns:lantern_floor byte 1",
    "a": "kyr_lanterns:chain",
}


def bulwark(form, towers, height):
    b = Building(
        f"nether_bulwark_{form}",
        "A keep of blackstone. What is inside comes from another drawing.",
        27,
        BLACKSTONE,
        FORTRESS,
    )
    draw = random.Random(form)
    b.box((1, 0, 1), (25, 0, 25), "P")
    b.room((1, 1, 1), (25, height, 25), "B")
    b.room((1, height + 1, 1), (25, height + 1, 25), "w")
    for x in range(3, 25, 4):
        for z in (1, 25):
            b.box((x, 4, z), (x, 5, z), AIR)
            b.box((z, 4, x), (z, 5, x), AIR)
    b.box((2, height - 1, 2), (24, height - 1, 4), "s")
    b.box((2, height - 1, 22), (24, height - 1, 24), "s")
    corners = [(0, 0), (22, 0), (0, 22), (22, 22)][:towers]
    for x, z in corners:
        b.room((x, 0, z), (x + 4, height + 4, z + 4), "P", floor="P", roof="P")
        b.box((x + 2, height + 5, z + 2), (x + 2, height + 5, z + 2), "L")
    b.box((12, 1, 1), (14, 4, 1), AIR)  # the gate
    b.box((11, 5, 1), (15, 5, 1), "g")
    for _ in range(30):  # age
        x, y = draw.randrange(2, 25), draw.randrange(height - 2, height + 1)
        b.put(x, y, draw.choice((1, 25)), AIR)
    return b


def interior(form, text):
    b = Building(f"nether_bulwark_interior_{form}", text, 19, BLACKSTONE, FORTRESS)
    if form == 1:  # a hall with gold in its middle
        b.box((6, 1, 6), (12, 1, 12), "P")
        b.box((8, 2, 8), (10, 2, 10), "g")
        b.put(9, 3, 9, "O")
        b.put(9, 2, 12, "c")
        b.put(9, 2, 6, "c")
    elif form == 2:  # stables
        for x in (2, 8, 14):
            b.room((x, 1, 3), (x + 3, 1, 7), "w")
            b.put(x + 1, 0, 5, "O")
        b.box((3, 1, 13), (15, 1, 13), "P")
        b.put(9, 2, 13, "c")
    elif form == 3:  # a bridge over magma
        b.box((3, 0, 3), (15, 0, 15), "M")
        b.box((8, 1, 2), (10, 1, 16), "P")
        b.box((2, 1, 8), (16, 1, 10), "P")
        b.put(9, 2, 9, "c")
        b.put(3, 1, 3, "O")
    else:  # a treasury on pillars
        for x in (4, 14):
            for z in (4, 14):
                b.box((x, 1, z), (x, 6, z), "P")
        b.box((4, 7, 4), (14, 7, 14), "s")
        b.box((6, 1, 6), (12, 1, 12), "s")
        b.put(8, 2, 8, "c")
        b.put(10, 2, 10, "c")
        b.put(9, 1, 9, "O")
    return b


# The End


def end_exit_portal():
    b = Building(
        "end_exit_portal",
        "The way out of the End: a basin of bedrock around a pillar. The bottom layer lies below the portal.\n"
        "# On the pillar lies the egg of the first dragon, which stays there when the portal opens or closes.",
        9,
        {
            "B": "kyr_core:bedrock",
            "P": "kyr_portals:portal_end",
            "E": "kyr_end:end_stone",
            "t": "kyr_torches:torch_wall byte 4",
        },
    )
    for x in range(9):
        for z in range(9):
            far = math.hypot(x - 4, z - 4)
            if far < 3.6:
                b.put(x, 0, z, "B" if far < 2.9 else "E")
                b.put(x, 1, z, "P" if far < 2.9 else "B")
                b.box((x, 2, z), (x, 6, z), AIR)
    b.box((4, 1, 4), (4, 4, 4), "B")
    b.put(4, 5, 4, ".")
    return b


def end_gateway_portal():
    b = Building(
        "end_gateway_portal",
        "A gateway between two caps of bedrock.",
        3,
        {"B": "kyr_core:bedrock", "G": "kyr_portals:portal_gateway"},
    )
    for y in (1, 3):
        for x, z in ((1, 1), (0, 1), (2, 1), (1, 0), (1, 2)):
            b.put(x, y, z, "B")
    b.put(1, 0, 1, "B")
    b.put(1, 4, 1, "B")
    b.put(1, 2, 1, "G")
    return b


PURPUR = {
    "P": "kyr_end:purpur_block",
    "I": "kyr_end:purpur_pillar",
    "O": "kyr_core:obsidian",
    "c": "kyr_chests:chest_small byte 0",
    "E": "kyr_chests:ender_chest_small byte 0",
    "b": "kyr_brewing:stand_000",
    "v": "kyr_chests:violet_shulker_box_small byte 0",
    "f": "kyr_itemframes:item_frame byte 0",
    "r": "kyr_end:end_rod byte 1",
    "g": "kyr_core:glass",
}


def hull(b, middle, length, width, height, sign, keel=0):
    """A boat along z that narrows towards its ends and its keel."""
    for z in range(length):
        along = 1 - abs(2 * z / (length - 1) - 1) ** 3
        for y in range(height):
            half = round(width * along * (0.5 + 0.5 * (y + 1) / height))
            for x in range(-half, half + 1):
                b.put(middle + x, keel + y, z, sign if abs(x) == half or y == 0 else AIR)
                if y == height - 1 and abs(x) < half:
                    b.put(middle + x, keel + y, z, AIR)


def end_shipwreck_1():
    b = Building(
        "end_shipwreck_1",
        "A ship of purpur that sails the End. Somebody hung a pair of wings in its cabin.",
        29,
        PURPUR,
    )
    hull(b, 14, 29, 5, 8, "P")
    b.box((10, 4, 4), (18, 4, 24), "P")  # the deck
    b.box((11, 5, 18), (17, 10, 26), "P")
    b.box((12, 5, 19), (16, 9, 25), AIR)
    b.box((13, 5, 18), (15, 7, 18), AIR)
    b.put(14, 7, 25, "f")
    b.put(12, 5, 25, "c")
    b.put(16, 5, 25, "c")
    b.put(12, 5, 20, "E")
    b.put(16, 5, 20, "b")
    b.put(12, 5, 22, "v")
    b.box((14, 5, 11), (14, 22, 11), "I")  # the mast
    b.box((10, 16, 11), (18, 16, 11), "P")
    b.box((10, 11, 12), (18, 15, 12), "g")
    b.put(14, 23, 11, "r")
    b.put(14, 8, 1, "O")
    b.put(14, 9, 1, "O")
    return b


def end_boat():
    b = Building("end_boat", "A small boat of purpur that drifts over the islands.", 17, PURPUR)
    hull(b, 8, 17, 3, 4, "P")
    b.box((6, 1, 5), (10, 1, 11), "P")
    b.box((8, 2, 8), (8, 9, 8), "I")
    b.box((6, 5, 8), (10, 8, 8), "g")
    b.box((8, 2, 8), (8, 9, 8), "I")
    b.put(7, 2, 11, "c")
    b.put(9, 2, 11, "c")
    return b


# Ruined portals

RUINS = {
    "O": "kyr_core:obsidian",
    "o": "kyr_core:obsidian chance 170",
    "G": "kyr_core:goldblock",
    "L": "kyr_core:lava_source",
    "N": "kyr_nether:netherrack",
    "B": "kyr_core:stonebrick",
    "b": "kyr_core:stonebrick chance 190",
    "s": "kyr_stairs:slab_stonebrick chance 150",
    "c": "kyr_chests:chest_small byte 0",
}


def ruined_portal(form, wide, high, text):
    b = Building(f"ruined_portal_{form}", text, 11, RUINS)
    draw = random.Random(form)
    for x in range(11):
        for z in range(11):
            far = math.hypot(x - 5, z - 5)
            if far < 5.3:
                b.put(x, 4, z, draw.choice("NNNB" if far < 4 else "NNbs."))
                b.put(x, 3, z, "N")
                if far < 4.5:
                    b.box((x, 5, z), (x, 5 + high, z), AIR)
    for _ in range(3):
        b.put(draw.randrange(3, 8), 4, draw.randrange(6, 9), "L")
    left = 5 - wide // 2
    for x in range(left, left + wide):
        b.put(x, 4, 5, "O")
        b.put(x, 3 + high, 5, "o")
    for y in range(4, 4 + high):
        b.put(left, y, 5, "O" if y < 6 else "o")
        b.put(left + wide - 1, y, 5, "O" if y < 7 else "o")
    b.put(left - 1, 5, 5, "b")
    b.put(left + wide, 5, 5, "b")
    b.put(left + wide, 6, 5, "s")
    b.put(draw.randrange(4, 7), 5, 4, "G")
    b.put(8, 5, 7, "G")
    b.put(3, 5, 3, "c")
    return b


def ruined_portal_99():
    b = ruined_portal(99, 4, 5, "A portal that has sunk into a pool of lava.")
    b.box((4, 4, 6), (6, 4, 8), "L")
    return b


# Igloos


def igloo_top():
    b = Building(
        "igloo_top",
        "A dome of snow with a bed, a furnace and books. The ladder of a basement may end in its floor, at 7, 0, 3.",
        (9, 7),
        {
            "S": "kyr_core:snowblock",
            "I": "kyr_core:packed_ice",
            "F": "kyr_furnaces:furnace byte 1",
            "K": "kyr_books:bookshelf",
            "W": "kyr_wool:white_carpet",
            "C": "kyr_crafting_table:crafting_table",
            "t": "kyr_torches:torch byte 1",
            "B": "kyr_beds:bed_red_bottom byte 0",
            "b": "kyr_beds:bed_red_top byte 0",
        },
    )
    for x in range(9):
        for z in range(7):
            b.put(x, 0, z, "S")
            for y in range(1, 7):
                far = math.hypot((x - 5) / 3.6, (z - 3) / 3.4, max(y - 2, 0) / 4.2)
                inside = AIR if far <= 0.78 else "S" if far <= 1.05 or y == 1 else "."
                b.put(x, y, z, inside)
    b.box((0, 2, 2), (1, 4, 4), "S")  # the way in, one step above the floor
    b.box((0, 2, 3), (2, 3, 3), AIR)
    b.put(5, 1, 1, "F")
    b.put(6, 1, 1, "C")
    b.put(5, 1, 5, "K")
    b.put(4, 1, 5, "t")
    b.put(6, 1, 4, "B")
    b.put(6, 1, 5, "b")
    b.put(4, 1, 3, "W")
    b.put(5, 1, 3, "W")
    b.put(8, 3, 3, "I")
    return b


def igloo_basement():
    """However it is turned, everything that is looked for lies within 5 nodes of its lowest corner."""
    b = Building(
        "igloo_basement",
        "Two cells and a laboratory under an igloo. The ladder comes in at 7, 3.",
        (9, 7),
        {
            "B": "kyr_core:stonebrick",
            "M": "kyr_core:stonebrickmossy",
            "i": "panes:bar_flat",
            "c": "kyr_chests:chest_small byte 0",
            "b": "kyr_brewing:stand_000",
            "K": "kyr_books:bookshelf",
            "l": "kyr_core:ladder byte 2",
            "t": "kyr_torches:torch byte 1",
            "C": "kyr_cauldrons:cauldron",
        },
    )
    b.room((0, 0, 0), (8, 4, 6), "B", floor="B", roof="B")
    for cell, bars in ((1, 2), (5, 4)):
        b.box((1, 1, min(cell, bars)), (4, 3, max(cell, bars)), "B")
        b.put(3, 0, cell, "M")
        b.box((3, 1, cell), (3, 3, cell), AIR)
        b.box((3, 1, bars), (3, 3, bars), "i")
    b.put(5, 1, 5, "c")
    b.put(5, 1, 4, "b")
    b.put(5, 1, 1, "K")
    b.put(6, 1, 1, "C")
    b.put(1, 1, 3, "t")
    b.box((7, 1, 3), (7, 4, 3), "l")
    return b


# The sea floor


def ocean_ruin(name, text, stone, old, form):
    b = Building(
        name,
        text,
        13,
        {
            "S": stone,
            "s": f"{stone} chance 150",
            "O": f"{old} chance 200",
            "c": "kyr_chests:chest_small byte 0",
            "g": "kyr_core:gravel",
            "m": "kyr_nether:magma",
            "w": "kyr_core:water_source",
        },
    )
    side = 6 + 2 * (form % 3)
    low, high = (12 - side) // 2, (12 + side) // 2
    b.box((low, 0, low), (high, 0, high), "S")
    b.box((low + 1, 1, low + 1), (high - 1, 4, high - 1), "w")
    b.room((low, 1, low), (high, 1, high), "S", inside="w")
    b.room((low, 2, low), (high, 2, high), "O", inside="w")
    b.room((low, 3, low), (high, 3, high), "s", inside="w")
    for x in (low, high):
        for z in (low, high):
            b.box((x, 1, z), (x, 2 + form, z), "S")
    b.box((6, 1, low), (6, 2, low), "w")
    b.put(low + 1, 1, high - 1, "c")
    b.put(high - 1, 1, low + 2, "g")
    b.put(6, 0, 6, "m")
    return b


def cold(form):
    return ocean_ruin(
        f"ocean_ruins_cold_{form}",
        "A house of bricks that the sea took.",
        "kyr_core:stonebrick",
        "kyr_core:stonebrickmossy",
        form,
    )


def warm(form):
    return ocean_ruin(
        f"ocean_ruins_warm_{form}",
        "A house of sandstone that the sea took.",
        "kyr_core:sandstone",
        "kyr_core:sandstonesmooth",
        form,
    )


def wreck(name, text, low=0, high=15, damage=0):
    b = Building(
        f"shipwreck_{name}",
        text,
        16,
        {
            "P": "kyr_core:sprucewood",
            "T": "kyr_core:sprucetree",
            "F": "kyr_fences:spruce_fence",
            "c": "kyr_chests:chest_small byte 0",
        },
    )
    hull(b, 7, 16, 4, 6, "P")
    b.box((5, 3, 2), (9, 3, 13), "P")
    b.box((4, 6, 9), (10, 9, 13), "P")  # the cabin
    b.box((5, 4, 10), (9, 8, 12), AIR)
    b.box((6, 4, 9), (8, 6, 9), AIR)
    b.box((3, 13, 6), (11, 13, 6), "F")  # the mast
    b.box((7, 4, 6), (7, 16, 6), "T")
    b.put(6, 4, 12, "c")
    b.put(7, 1, 8, "c")
    b.put(7, 1, 4, "c")
    draw = random.Random(name)
    for _ in range(damage):
        x, y, z = draw.randrange(2, 12), draw.randrange(2, 14), draw.randrange(0, 16)
        if not (x <= 7 <= x + 2 and z <= 6 <= z + 2):  # the mast stands
            b.box((x, y, z), (x + 2, y + 2, z + 2), ".")
    b.box((0, 0, 0), (15, 20, low - 1), ".")
    b.box((0, 0, high + 1), (15, 20, 15), ".")
    for cell in [cell for cell, sign in b.cells.items() if sign == AIR]:
        b.cells.pop(cell)  # the water stays
    return b


def shipwreck_full_damaged():
    return wreck("full_damaged", "A whole ship with holes in it.", damage=10)


def shipwreck_full_normal():
    return wreck("full_normal", "A whole ship on the sea floor.")


def shipwreck_full_back_damaged():
    return wreck("full_back_damaged", "A ship whose stern has broken off.", high=11, damage=3)


def shipwreck_half_front():
    return wreck("half_front", "The bow of a ship.", high=7)


def shipwreck_half_back():
    return wreck("half_back", "The stern of a ship.", low=7)


def temple_in_the_sea(name, text, floors):
    b = Building(
        name,
        text,
        23,
        {
            "P": "kyr_ocean:prismarine",
            "B": "kyr_ocean:prismarine_brick",
            "D": "kyr_ocean:prismarine_dark",
            "L": "kyr_ocean:sea_lantern",
            "d": "kyr_stairs:slab_prismarine_dark",
            "w": "kyr_walls:prismarine",
            "G": "kyr_core:goldblock",
            "c": "kyr_chests:chest_small byte 0",
            "W": "kyr_core:water_source",
        },
    )
    for floor in range(floors):
        low, y = 1 + 3 * floor, 7 * floor
        high = 22 - low
        b.box((low, y, low), (high, y, high), "B")
        b.room((low, y + 1, low), (high, y + 6, high), "P", inside="W")
        b.box((low, y + 7, low), (high, y + 7, high), "B")
        for x in (low, high):
            for z in (low, high):
                b.box((x, y, z), (x, y + 7, z), "D")
        for x in range(low + 3, high - 1, 4):
            b.put(x, y + 3, low, "L")
            b.put(x, y + 3, high, "L")
            b.put(x, y + 1, low + 2, "d")
            b.put(x, y + 1, high - 2, "d")
            b.box((x, y + 1, 11), (x, y + 2, 11), "w")
        b.box((10, y + 1, low), (12, y + 3, low), "W")
        if floor:
            b.box((11, y, 8), (12, y, 9), "W")
    top = 7 * floors
    b.box((9, 1, 14), (13, 4, 17), "D")
    b.box((10, 2, 15), (12, 3, 16), "G")
    b.put(3, 1, 17, "c")
    b.put(18, 1, 17, "c")
    b.put(11, top + 1, 11, "L")
    return b


def ocean_temple():
    return temple_in_the_sea("ocean_temple", "A temple of prismarine in two storeys, full of water and guarded.", 2)


def ocean_temple_2():
    return temple_in_the_sea("ocean_temple_2", "A temple of prismarine in three storeys, full of water and guarded.", 3)


# Portals to the underworld that are placed by name


def nether_portal_frame(name, text, lit):
    b = Building(name, text, 4, {"O": "kyr_core:obsidian", "p": "kyr_portals:portal byte 0"}, "kyr_portals")
    b.box((0, 0, 1), (3, 4, 1), "O")
    b.box((1, 1, 1), (2, 3, 1), "p" if lit else AIR)
    return b


def nether_portal():
    return nether_portal_frame("nether_portal", "A frame of obsidian that waits for fire.", False)


def nether_portal_open():
    return nether_portal_frame("nether_portal_open", "A portal to the underworld, lit.", True)


# Villages. The lowest layer lies in the ground; a building fits into the width and depth that its village gives it.

VILLAGE = {
    "L": "kyr_core:tree",
    "W": "kyr_core:wood",
    "C": "kyr_core:cobble",
    "g": "panes:pane_natural_flat",
    "x": "panes:pane_natural_flat byte 1",
    "D": "kyr_doors:wooden_door_b_1 byte 0",
    "d": "kyr_doors:wooden_door_t_1 byte 0",
    "B": "kyr_beds:bed_red_bottom byte 0",
    "b": "kyr_beds:bed_red_top byte 0",
    "c": "kyr_chests:chest byte 2",
    "t": "kyr_torches:torch byte 1",
    "u": "kyr_torches:torch_wall byte 4",
    "s": "kyr_stairs:slab_wood",
    "k": "kyr_books:bookshelf",
    "T": "kyr_crafting_table:crafting_table",
    "F": "kyr_furnaces:furnace byte 2",
    "S": "kyr_smoker:smoker byte 2",
    "K": "kyr_barrels:barrel_closed byte 1",
    "M": "kyr_blast_furnace:blast_furnace byte 2",
    "A": "kyr_anvils:anvil",
    "P": "kyr_brewing:stand_000",
    "f": "kyr_fences:fence",
    "E": "kyr_core:dirt_with_grass",
    "Q": "kyr_core:stonebrickcarved",
    "q": "kyr_core:stonebrick",
    "w": "kyr_core:water_source",
    "o": "kyr_farming:soil_wet",
    "h": "kyr_farming:wheat_5",
    "r": "kyr_core:brick_block",
    "v": "kyr_core:lava_source",
    "J": "kyr_loom:loom",
    "Z": "kyr_lectern:lectern byte 0",
    "G": "kyr_stonecutter:stonecutter",
    "H": "kyr_hay:block",
    "n": "kyr_bells:bell",
    "a": "kyr_composters:composter",
    "i": "panes:bar_flat",
}


def village(name, text, width, depth):
    return Building(name, text, (width, depth), VILLAGE, "kyr_villages")


def house(b, low, high, height, wall="W", floor="C", roof="W", steps=4):
    """Posts at the corners, walls with windows, a door to the south, a roof in steps."""
    (x0, z0), (x1, z1) = low, high
    b.room((x0, 0, z0), (x1, height, z1), wall, floor=floor)
    for x in (x0, x1):
        for z in (z0, z1):
            b.box((x, 0, z), (x, height, z), "L")
    for x in range(x0 + 2, x1 - 1, 3):
        b.put(x, 2, z1, "g")
    for z in range(z0 + 2, z1 - 1, 3):
        b.put(x0, 2, z, "x")
        b.put(x1, 2, z, "x")
    middle = (x0 + x1) // 2
    b.put(middle, 1, z0, "D")
    b.put(middle, 2, z0, "d")
    step = 0
    while x0 + step <= x1 - step and z0 + step <= z1 - step and step < steps:
        b.box((x0 + step, height + 1 + step, z0 + step), (x1 - step, height + 1 + step, z1 - step), roof)
        step += 1
    if height > 3:
        b.put(middle + 1, 3, z1 - 1, "u")
    else:
        b.put(middle, 1, z1 - 1, "t")
    return middle


def bed(b, x, z):
    """Its head to the north."""
    b.put(x, 1, z, "B")
    b.put(x, 1, z + 1, "b")


def belltower():
    b = village("belltower", "The tower in the middle of a village, with its bell.", 5, 5)
    b.box((0, 0, 0), (4, 0, 4), "q")
    for x, z in ((0, 0), (4, 0), (0, 4), (4, 4)):
        b.box((x, 1, z), (x, 5, z), "Q")
    b.box((0, 6, 0), (4, 6, 4), "q")
    b.box((1, 7, 1), (3, 7, 3), "q")
    b.put(2, 8, 2, "Q")
    b.put(2, 5, 2, "n")
    b.put(0, 1, 2, "f")
    b.put(4, 1, 2, "f")
    return b


def large_house():
    b = village("large_house", "A house for a family.", 12, 12)
    house(b, (0, 1), (11, 11), 4)
    b.box((6, 1, 7), (6, 4, 10), "W")
    b.put(6, 1, 8, AIR)
    b.put(6, 2, 8, AIR)
    for x in (3, 8):
        b.put(x, 3, 10, "u")
    bed(b, 8, 9)
    bed(b, 10, 9)
    bed(b, 2, 9)
    b.put(1, 1, 3, "T")
    b.put(1, 1, 4, "F")
    b.put(10, 1, 3, "c")
    b.put(1, 1, 6, "K")
    return b


def blacksmith():
    b = village("blacksmith", "A smithy, open to the street, with its hearth.", 8, 11)
    house(b, (0, 5), (7, 10), 4, wall="C")
    b.box((0, 0, 0), (7, 0, 4), "C")
    for x in (0, 7):
        b.box((x, 1, 0), (x, 3, 0), "f")
    b.box((0, 4, 0), (7, 4, 4), "s")
    b.room((0, 1, 2), (2, 1, 4), "C", inside="v")
    b.put(1, 0, 3, "C")
    b.put(4, 1, 3, "A")
    b.put(6, 1, 3, "M")
    b.put(6, 1, 4, "G")
    b.put(6, 1, 9, "c")
    b.put(1, 1, 9, "F")
    bed(b, 4, 8)
    return b


def butcher():
    b = village("butcher", "A butcher's shop with a yard.", 12, 8)
    house(b, (0, 1), (7, 7), 4)
    b.box((8, 0, 1), (11, 0, 7), "E")
    b.room((8, 1, 1), (11, 1, 7), "f")
    b.box((9, 1, 1), (10, 1, 1), AIR)
    b.put(1, 1, 6, "S")
    b.put(6, 1, 3, "K")
    b.put(1, 1, 3, "c")
    bed(b, 5, 5)
    return b


def church():
    b = village("church", "A church with a tower over its door.", 13, 13)
    house(b, (2, 3), (10, 12), 5, wall="C", roof="C")
    b.room((4, 0, 0), (8, 11, 4), "C", floor="q", roof="q")
    b.box((5, 1, 4), (7, 3, 4), AIR)
    b.put(6, 1, 0, "D")
    b.put(6, 2, 0, "d")
    b.put(6, 8, 0, "g")
    b.put(6, 12, 2, "Q")
    b.put(6, 10, 2, "n")
    for z in (6, 8):
        b.box((3, 1, z), (4, 1, z), "s")
        b.box((8, 1, z), (9, 1, z), "s")
    b.put(6, 1, 10, "P")
    b.put(6, 1, 11, "Z")
    b.put(3, 1, 11, "t")
    b.put(9, 1, 5, "c")
    bed(b, 9, 10)
    return b


def farm():
    b = village("farm", "A field of wheat around a ditch.", 9, 7)
    b.room((0, 0, 0), (8, 0, 6), "L", inside="o")
    b.box((4, 0, 1), (4, 0, 5), "w")
    b.box((1, 1, 1), (3, 1, 5), "h")
    b.box((5, 1, 1), (7, 1, 5), "h")
    b.put(0, 1, 0, "a")
    b.put(8, 1, 6, "t")
    return b


def lamp():
    b = village("lamp", "A lamp post.", 3, 4)
    b.box((0, 0, 0), (2, 0, 3), "E")
    b.put(1, 0, 1, "C")
    b.box((1, 1, 1), (1, 3, 1), "f")
    b.put(1, 4, 1, "W")
    b.put(1, 5, 1, "t")
    return b


def library():
    b = village("library", "A house full of books.", 12, 12)
    house(b, (0, 1), (11, 11), 4, wall="C", steps=3)
    for z in (4, 6, 8):
        b.box((2, 1, z), (4, 2, z), "k")
        b.box((7, 1, z), (9, 2, z), "k")
    b.put(2, 3, 10, "u")
    b.put(5, 1, 10, "Z")
    b.put(1, 1, 2, "c")
    b.put(10, 1, 2, "T")
    bed(b, 9, 9)
    return b


def medium_house():
    b = village("medium_house", "A house with a loom.", 9, 12)
    house(b, (0, 2), (8, 11), 4, steps=3)
    b.box((3, 0, 0), (5, 0, 1), "C")
    bed(b, 1, 9)
    bed(b, 7, 9)
    b.put(1, 1, 4, "T")
    b.put(7, 1, 4, "J")
    b.put(7, 1, 6, "c")
    b.put(1, 1, 6, "F")
    return b


def small_house():
    b = village("small_house", "A small house.", 9, 8)
    house(b, (1, 1), (7, 7), 3)
    bed(b, 2, 5)
    bed(b, 6, 5)
    b.put(2, 1, 3, "T")
    b.put(6, 1, 3, "c")
    return b


def tavern():
    b = village("tavern", "A tavern with tables and a counter.", 12, 10)
    house(b, (0, 1), (11, 9), 5)
    for x in (2, 9):
        for z in (3, 5):
            b.put(x, 1, z, "f")
            b.put(x, 2, z, "s")
    b.box((3, 1, 7), (8, 1, 7), "W")
    b.box((4, 1, 8), (6, 1, 8), "K")
    b.put(7, 1, 8, "S")
    b.put(1, 1, 8, "c")
    bed(b, 10, 7)
    return b


def well():
    b = village("well", "The well.", 6, 8)
    b.box((0, 0, 0), (5, 0, 7), "E")
    b.room((1, 0, 2), (4, 0, 5), "C", inside="w")
    b.room((1, 1, 2), (4, 1, 5), "C")
    for x in (1, 4):
        for z in (2, 5):
            b.box((x, 2, z), (x, 3, z), "f")
    b.box((1, 4, 2), (4, 4, 5), "s")
    return b


def numbered(name, draw, *forms):
    """The forms of one building, from 1 on, each with what it is drawn with."""
    return {f"{name}_{n}": partial(draw, n, *form) for n, form in enumerate(forms, 1)}


write(
    [
        desert_well,
        desert_temple,
        jungle_temple,
        jungle_temple_nice,
        witch_hut,
        woodland_cabin,
        woodland_outpost,
        pillager_outpost,
        pillager_outpost_2,
        end_portal_room_simple,
        nether_outpost,
        nether_bridge_1,
        nether_bridge_2,
        nether_bridge_3,
        nether_bridge_4,
        end_exit_portal,
        end_gateway_portal,
        end_shipwreck_1,
        end_boat,
        ruined_portal_99,
        igloo_top,
        igloo_basement,
        shipwreck_full_damaged,
        shipwreck_full_normal,
        shipwreck_full_back_damaged,
        shipwreck_half_front,
        shipwreck_half_back,
        ocean_temple,
        ocean_temple_2,
        nether_portal,
        nether_portal_open,
        belltower,
        large_house,
        blacksmith,
        butcher,
        church,
        farm,
        lamp,
        library,
        medium_house,
        small_house,
        tavern,
        well,
    ],
    {
        **numbered("fossil_skull", skull, (5, 4), (6, 5), (7, 5), (5, 5)),
        **numbered("fossil_spine", spine, (13, 3), (11, 4), (13, 4), (9, 3)),
        **numbered("nether_bulwark", bulwark, (4, 10), (2, 12), (4, 8), (0, 11)),
        **numbered(
            "nether_bulwark_interior",
            interior,
            ("A hall with a block of gold on a pedestal.",),
            ("Stables.",),
            ("Bridges over magma.",),
            ("A treasury on pillars.",),
        ),
        **numbered(
            "ruined_portal",
            ruined_portal,
            (4, 5, "A portal that nobody can use any more."),
            (5, 5, "A wide portal in pieces."),
            (4, 6, "A high portal in pieces."),
            (6, 5, "A portal of which the middle is missing."),
            (5, 6, "The largest of the broken portals."),
        ),
        **numbered("ocean_ruins_cold", cold, *[()] * 3),
        **numbered("ocean_ruins_warm", warm, *[()] * 4),
    },
)
