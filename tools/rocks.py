#!/usr/bin/env python3
"""Draws the coral reefs, ice spikes and boulders of tarnwick: writes their schematics anew, for all or for those named.

Heights count from the ground, so the lowest node above it stands at 0; the file begins one layer lower, in the ground.
"""
import math

from drawing import Drawing, write


class Rock(Drawing):
    def __init__(self, name, text, size, node):
        super().__init__(
            f"MAPGEN/kyr_structures/schematics/{name}", text, size, {"R": node, "r": f"{node} chance 150"}, -1
        )

    def dome(self, x, y, z, radius, height, rim=0.15):
        self.cloud((x, y, z), radius, height, rim, "R", "r")

    def pillar(self, x, z, top):
        self.line((x, -1, z), (x, top, z), "R")

    def above_ground(self):
        """Without what lies deeper than the ground's own layer."""
        self.cells = {at: sign for at, sign in self.cells.items() if at[1] >= self.ground}
        return self


# Reefs stand close together: each is small, so that the sea floor shows between them.
def reef(kind, form, text, size=5):
    return Rock(f"kyr_structures_coral_{kind}_{form}", text, size, f"kyr_ocean:{kind}_coral_block")


def brain_1():
    r = reef("brain", 1, "A dome of brain coral.")
    r.dome(2, -0.5, 2, 1.9, 2.6)
    return r.above_ground()


def brain_2():
    r = reef("brain", 2, "Two low domes of brain coral.")
    r.dome(1, -0.5, 1, 1.3, 1.6)
    r.dome(3, -0.5, 3, 1.3, 2.6)
    return r.above_ground()


def tube_1():
    r = reef("tube", 1, "A cluster of tube coral, like the pipes of an organ.")
    for x, z, top in ((2, 2, 5), (1, 2, 3), (2, 1, 2), (3, 2, 4), (3, 3, 1), (2, 4, 2)):
        r.pillar(x, z, top)
    return r


def tube_2():
    r = reef("tube", 2, "Pipes of tube coral that stand apart.")
    for x, z, top in ((0, 1, 2), (2, 3, 4), (3, 1, 1), (4, 3, 3)):
        r.pillar(x, z, top)
    return r


def bubble_1():
    r = reef("bubble", 1, "Bubble coral, ball upon ball.")
    r.dome(2, 0, 2, 1.4, 1.4)
    r.dome(2, 3, 2, 1.1, 1.6)
    return r.above_ground()


def bubble_2():
    r = reef("bubble", 2, "A ball of bubble coral on a stem.")
    r.pillar(2, 2, 2)
    r.dome(2, 3, 2, 1.9, 1.5)
    return r


# Fire coral stands in thin ragged blades.
def blade(rock, start, end, heights):
    for i, top in enumerate(heights):
        x, z = (math.floor(a + (b - a) * i / (len(heights) - 1) + 0.5) for a, b in zip(start, end))
        rock.pillar(x, z, top)


def fire_1():
    r = reef("fire", 1, "Two crossed blades of fire coral, ragged like flames.")
    blade(r, (0, 2), (4, 2), (1, 3, 5, 2, 3))
    blade(r, (2, 0), (2, 4), (2, 1, 5, 3, 0))
    return r


def fire_2():
    r = reef("fire", 2, "A blade of fire coral.")
    blade(r, (0, 1), (4, 3), (0, 3, 2, 4, 1))
    return r


# Horn coral branches like antlers.
def antler(rock, x, z, *arms):
    rock.pillar(x, z, 1)
    for dx, dz, top in arms:
        rock.line((x, 1, z), (x + dx, 2, z + dz), "R")
        rock.line((x + dx, 2, z + dz), (x + dx, top, z + dz), "R")


def horn_1():
    r = reef("horn", 1, "A horn coral: its arms reach out and turn upward.")
    antler(r, 2, 2, (2, 0, 4), (-2, 0, 3), (0, 2, 5), (0, -2, 3), (0, 0, 4))
    return r


def horn_2():
    r = reef("horn", 2, "A young horn coral with two arms.")
    antler(r, 2, 2, (1, 1, 3), (-1, -1, 4))
    return r


def coral_velm():
    """The kinds stand around the ring side by side, in the middle pickles shine on dead coral."""
    kinds = ("brain", "horn", "bubble", "tube", "fire")
    r = Rock(
        "coral_velm",
        "A rare reef: a ring of all corals with arches over it, and sea pickles that light its middle.",
        17,
        "kyr_ocean:dead_brain_coral_block",
    )
    r.legend = {sign: f"kyr_ocean:{kind}_coral_block" for sign, kind in zip("BHOTF", kinds)} | r.legend
    r.legend |= {str(n): f"kyr_ocean:sea_pickle_{n}_dead_brain_coral_block" for n in (2, 3, 4)}
    for step in range(120):
        turn = step / 120
        angle, sign = turn * math.tau, "BHOTF"[int(turn * 5)]
        top = round(1.6 + 1.6 * math.sin(turn * math.tau * 5))
        for radius in (5.6, 6.4, 7.2):
            x, z = round(8 + radius * math.cos(angle)), round(8 + radius * math.sin(angle))
            r.line((x, -1, z), (x, top if radius == 6.4 else top - 1, z), sign)
    for quarter in range(4):  # half arches that meet over the middle
        angle = (quarter + 0.4) * math.tau / 4
        for step in range(40):
            rise = step / 39 * math.tau / 4
            x, z = (8 + 6.4 * math.cos(rise) * side for side in (math.cos(angle), math.sin(angle)))
            r.put(round(x), round(1 + 6 * math.sin(rise)), round(z), "BHTF"[quarter])
    r.disc(-1, 4.6, rim=0, sure="R")
    for x, z, n in ((8, 8, 4), (6, 7, 3), (9, 6, 2), (10, 9, 3), (7, 10, 4), (5, 9, 2), (8, 5, 3), (11, 7, 2)):
        r.cells[x, -1, z] = str(n)
    return r


def spike(name, text, size, radii):
    r = Rock(name, text, size, "kyr_core:packed_ice")
    for y, radius in enumerate(radii, -1):
        r.disc(y, radius, rim=0.35 if radius > 1 else 0, sure="R", perhaps="r")
    return r


def ice_spike_small():
    r = spike(
        "kyr_structures_ice_spike_small",
        "A spike of ice, as high as a house; some are up to three nodes higher.",
        5,
        [2.3, 2.3, 1.9, 1.5, 1.5, 1, 1, 1, 1, 0, 0, 0],
    )
    r.chances = {4: 128, 6: 128, 9: 128}
    return r


def ice_spike_large():
    r = spike(
        "kyr_structures_ice_spike_large",
        "A needle of ice that stands out far over the plain, some higher than others.",
        7,
        [3.3, 3.2, 3.2, 2.9, 2.9, 2.5, 2.5, 2.3, 2.3, 2.3, 1.9, 1.9, 1.9, *[1.5] * 5, *[1] * 6, *[0] * 4],
    )
    r.chances = {y: 170 for y in (8, 12, 15, 16, 20, 21, 24)}
    return r


def boulder():
    r = Rock(
        "kyr_structures_boulder", "A boulder that the ice has left behind, deep in moss.", 5, "kyr_core:mossycobble"
    )
    r.dome(1.8, 0.3, 2, 2.1, 2, rim=0.1)
    r.dome(3, 0, 2.3, 1.7, 1.6, rim=0.1)
    return r.above_ground()


def boulder_small():
    r = Rock("kyr_structures_boulder_small", "A small mossy boulder.", 3, "kyr_core:mossycobble")
    r.dome(1, 0.2, 1, 1.5, 1.5, rim=0)
    return r.above_ground()


if __name__ == "__main__":
    write(
        [
            brain_1,
            brain_2,
            tube_1,
            tube_2,
            bubble_1,
            bubble_2,
            fire_1,
            fire_2,
            horn_1,
            horn_2,
            coral_velm,
            ice_spike_small,
            ice_spike_large,
            boulder,
            boulder_small,
        ]
    )
