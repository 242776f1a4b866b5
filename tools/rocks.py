#!/usr/bin/env python3
"""Draws the coral reefs, ice spikes and boulders of tarnwick: writes their schematics anew, for all or for those named.

Heights count from the ground, so the lowest node above it stands at 0; the file begins one layer lower, in the ground.
"""
import math

from drawing import Drawing, write


class Rock(Drawing):
    def __init__(self, name, text, size, node):
        super().__init__(f"MAPGEN/kyr_structures/schematics/{name}", text, size, {"R": node, "r": f"{node} chance 150"}, -1)

    def dome(self, x, y, z, radius, height, rim=0.15):
        self.cloud((x, y, z), radius, height, rim, "R", "r")

    def pillar(self, x, z, top):
        self.line((x, -1, z), (x, top, z), "R")

    def above_ground(self):
        """Without what lies deeper than the ground's own layer."""
        self.cells = {at: sign for at, sign in self.cells.items() if at[1] >= self.ground}
        return self


def reef(kind, form, text, size):
    return Rock(f"kyr_structures_coral_{kind}_{form}", text, size, f"kyr_ocean:{kind}_coral_block")


def domes(rock, *all_of_them):
    for x, z, radius, height in all_of_them:
        rock.dome(x, -0.5, z, radius, height)
    return rock.above_ground()


def brain_1():
    return domes(reef("brain", 1, "A great dome of brain coral with a small one beside it.", 9),
                 (3.5, 4, 3.6, 4.2), (7, 2, 1.7, 2))


def brain_2():
    return domes(reef("brain", 2, "Three low domes of brain coral.", 9),
                 (2.4, 2.6, 2.6, 2.6), (6.6, 4, 2.1, 3.2), (3, 6.7, 1.7, 1.7))


# Tube coral grows in upright pipes of all heights.
def tube_1():
    r = reef("tube", 1, "A cluster of tube coral, like the pipes of an organ.", 7)
    for x, z, top in ((3, 3, 6), (2, 3, 4), (3, 2, 5), (4, 4, 3), (1, 2, 2), (5, 3, 4), (3, 5, 3), (2, 1, 1), (4, 1, 2),
                      (1, 5, 1), (5, 5, 0)):
        r.pillar(x, z, top)
    return r


def tube_2():
    r = reef("tube", 2, "Tube coral in a ring around an open middle.", 7)
    for i, top in enumerate((5, 3, 4, 1, 3, 6, 2, 4, 1, 3)):
        angle = i * math.tau / 10
        r.pillar(round(3 + 2.7 * math.cos(angle)), round(3 + 2.7 * math.sin(angle)), top)
    return r


# Bubble coral piles up balls.
def bubble_1():
    r = reef("bubble", 1, "A heap of bubble coral, ball upon ball.", 8)
    for x, y, z, radius in ((2.5, 0.5, 2.5, 2), (5.5, 0, 4, 1.7), (3, 0, 6, 1.4), (3.5, 3.5, 3.5, 1.8), (4.5, 6, 4, 1.1)):
        r.dome(x, y, z, radius, radius)
    return r.above_ground()


def bubble_2():
    r = reef("bubble", 2, "Balls of bubble coral on short stems.", 9)
    for x, y, z, radius in ((2, 3, 2, 1.6), (6.5, 4.5, 3, 1.8), (4, 2, 6.5, 1.5)):
        r.pillar(round(x), round(z), y)
        r.dome(x, y, z, radius, radius)
    return r


# Fire coral stands in thin ragged blades.
def blade(rock, start, end, heights):
    (x0, z0), (x1, z1) = start, end
    for i, top in enumerate(heights):
        share = i / (len(heights) - 1)
        rock.pillar(math.floor(x0 + (x1 - x0) * share + 0.5), math.floor(z0 + (z1 - z0) * share + 0.5), top)


def fire_1():
    r = reef("fire", 1, "Two crossed blades of fire coral, ragged like flames.", 9)
    blade(r, (0, 4), (8, 4), (0, 2, 1, 4, 6, 3, 5, 1, 2))
    blade(r, (3, 0), (5, 8), (1, 3, 2, 5, 6, 2, 4, 2, 0))
    return r


def fire_2():
    r = reef("fire", 2, "Blades of fire coral one behind the other.", 9)
    blade(r, (1, 1), (7, 0), (1, 3, 2, 4, 1, 2, 0))
    blade(r, (0, 4), (8, 4), (2, 1, 4, 3, 6, 5, 3, 4, 1))
    blade(r, (2, 7), (7, 8), (0, 2, 3, 1, 2, 0))
    return r


# Horn coral branches like antlers.
def antler(rock, x, z, arms):
    rock.pillar(x, z, 1)
    for dx, dz, reach, top in arms:
        out = (x + dx * reach, 2, z + dz * reach)
        rock.line((x, 1, z), out, "R")
        rock.line(out, (out[0], top, out[2]), "R")


def horn_1():
    r = reef("horn", 1, "A great horn coral: its arms reach out and turn upward.", 9)
    antler(r, 4, 4, ((1, 0, 3, 5), (-1, 0, 3, 4), (0, 1, 3, 6), (0, -1, 3, 4), (1, 1, 2, 3), (-1, -1, 2, 5), (0, 0, 0, 7)))
    return r


def horn_2():
    r = reef("horn", 2, "Two horn corals with their arms in one another.", 9)
    antler(r, 2, 3, ((1, 0, 2, 5), (-1, 0, 2, 3), (0, 1, 2, 4), (0, -1, 2, 3), (0, 0, 0, 5)))
    antler(r, 6, 5, ((1, 0, 2, 3), (-1, 1, 2, 4), (0, 1, 3, 3), (0, -1, 3, 5), (0, 0, 0, 4)))
    return r


def coral_velm():
    """The kinds stand around the ring side by side, in the middle pickles shine on dead coral."""
    kinds = ("brain", "horn", "bubble", "tube", "fire")
    r = Rock("coral_velm", "A rare reef: a ring of all corals with arches over it, and sea pickles that light its middle.", 17,
             "kyr_ocean:dead_brain_coral_block")
    r.legend = {sign: f"kyr_ocean:{kind}_coral_block" for sign, kind in zip("BHOTF", kinds)} | r.legend
    r.legend |= {str(n): f"kyr_ocean:sea_pickle_{n}_dead_brain_coral_block" for n in (2, 3, 4)}
    for step in range(120):
        turn = step / 120
        angle, sign = turn * math.tau, "BHOTF"[int(turn * 5)]
        top = round(1.6 + 1.6 * math.sin(turn * math.tau * 5))
        for radius in (5.6, 6.4, 7.2):
            x, z = round(8 + radius * math.cos(angle)), round(8 + radius * math.sin(angle))
            r.line((x, -1, z), (x, top if radius == 6.4 else top - 1, z), sign)
    for quarter in range(4):                        # half arches that meet over the middle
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
    r = spike("kyr_structures_ice_spike_small", "A spike of ice, as high as a house; some are up to three nodes higher.", 5,
              [2.3, 2.3, 1.9, 1.5, 1.5, 1, 1, 1, 1, 0, 0, 0])
    r.chances = {4: 128, 6: 128, 9: 128}
    return r


def ice_spike_large():
    r = spike("kyr_structures_ice_spike_large", "A needle of ice that stands out far over the plain, some higher than others.", 7,
              [3.3, 3.2, 3.2, 2.9, 2.9, 2.5, 2.5, 2.3, 2.3, 2.3, 1.9, 1.9, 1.9, *[1.5] * 5, *[1] * 6, *[0] * 4])
    r.chances = {y: 170 for y in (8, 12, 15, 16, 20, 21, 24)}
    return r


def boulder():
    r = Rock("kyr_structures_boulder", "A boulder that the ice has left behind, deep in moss.", 5, "kyr_core:mossycobble")
    r.dome(1.8, 0.3, 2, 2.1, 2, rim=0.1)
    r.dome(3, 0, 2.3, 1.7, 1.6, rim=0.1)
    return r.above_ground()


def boulder_small():
    r = Rock("kyr_structures_boulder_small", "A small mossy boulder.", 3, "kyr_core:mossycobble")
    r.dome(1, 0.2, 1, 1.5, 1.5, rim=0)
    return r.above_ground()


if __name__ == "__main__":
    write([brain_1, brain_2, tube_1, tube_2, bubble_1, bubble_2, fire_1, fire_2, horn_1, horn_2, coral_velm,
           ice_spike_small, ice_spike_large, boulder, boulder_small])
