#!/usr/bin/env python3
"""Draws the rooms of lumquist's levels: `tools/rooms.py` all of them, `tools/rooms.py 37_pool_0` one.

Each is a segment of its level. Segments are turned and put side by side as chance will have it, so every one leaves the
middle of its four sides open; floors of a level lie at one height, that at which its players arrive."""
import random

from drawing import Drawing, write

SIGNS = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789"
SOUTH, WEST, NORTH, EAST = range(4)

# Players are 2.21 nodes tall. All that they walk through is at least so many nodes high.
DOOR = 3

# The bytes of things whose base lies on a wall to that side or under a ceiling, of things that are turned to that side,
# and of ladders on it.
ON_WALL = {SOUTH: 4, WEST: 12, NORTH: 8, EAST: 16}
UNDER_CEILING = 20
TURNED = {SOUTH: 2, WEST: 3, NORTH: 0, EAST: 1}
LADDER = {SOUTH: 5, WEST: 3, NORTH: 4, EAST: 2}


class Room(Drawing):
    """Nodes instead of signs; the last one put at a place stays."""
    game = "lumquist"

    def __init__(self, name, text, size, height):
        pack = "br_154" if name.startswith("154_") else "zadevarur"
        super().__init__(f"PACKS/{pack}/schematics/{name}", text, size, {})
        self.height, self.random = height, random.Random(name)

    def put(self, x, y, z, node):
        if not (0 <= x < self.size and 0 <= y < self.height and 0 <= z < self.size):
            return
        if node is None:
            self.cells.pop((x, y, z), None)
            return
        node = node if node == "air" else "br_core:" + node
        sign = next((s for s, n in self.legend.items() if n == node), None)
        if sign is None:
            sign = SIGNS[len(self.legend)]
            self.legend[sign] = node
        self.cells[x, y, z] = sign

    def fill(self, xs, ys, zs, node):
        """Ranges are numbers or pairs, ends included; None digs."""
        xs, ys, zs = [(r, r) if isinstance(r, int) else r for r in (xs, ys, zs)]
        for x in range(xs[0], xs[1] + 1):
            for y in range(ys[0], ys[1] + 1):
                for z in range(zs[0], zs[1] + 1):
                    self.put(x, y, z, node)

    def layers(self, ys, node):
        self.fill((0, self.size - 1), ys, (0, self.size - 1), node)

    def side(self, which, low, high, depth=0):
        """The cells along one side, as ranges of x and z."""
        edge = depth if which in (SOUTH, WEST) else self.size - 1 - depth
        return ((low, high), edge) if which in (SOUTH, NORTH) else (edge, (low, high))

    def walls(self, ys, node, sides=(SOUTH, WEST, NORTH, EAST), gap=2):
        """Along the sides, open in their middle."""
        middle = self.size // 2
        for which in sides:
            x, z = self.side(which, 0, self.size - 1)
            self.fill(x, ys, z, node)
        for which in sides:
            if gap:
                x, z = self.side(which, middle - gap, middle + gap - 1)
                self.fill(x, ys, z, None)

    def mount(self, x, y, z, node, wall=None):
        """Signs, lights, sockets and handles: on the wall to that side, else under the ceiling."""
        self.fill(x, y, z, f"{node} byte {ON_WALL.get(wall, UNDER_CEILING)}")

    def set_along(self, x, y, z, node, wall):
        """Numbers and boards, flat against the wall to that side."""
        self.fill(x, y, z, f"{node} byte {TURNED[wall]}")

    def lamps(self, y, every, node="ceiling_light_0", first=None):
        first = every // 2 if first is None else first
        for x in range(first, self.size, every):
            for z in range(first, self.size, every):
                self.put(x, y, z, node)

    def partitions(self, ys, node, density, cell=5, openings=None):
        """Thin walls on a grid, with a board along the floor."""
        for x in range(0, self.size, cell):
            for z in range(0, self.size, cell):
                if self.random.random() > density:
                    continue
                if self.random.random() < 0.5:
                    wall = x, (z, z + cell - 1)
                    door = (x, z + cell // 2)
                else:
                    wall = (x, x + cell - 1), z
                    door = (x + cell // 2, z)
                self.fill(wall[0], ys, wall[1], node)
                self.fill(wall[0], ys[0], wall[1], f"{node}_skirting")
                if openings and self.random.random() < openings:
                    self.doorway(door[0], ys[0], door[1])
        self.open_up(ys[0])

    def open_up(self, floor):
        """Adds doorways until every place can be reached from the middle of each side, whatever the neighbours are."""
        middle = self.size // 2
        for which in range(4):
            x, z = self.side(which, middle - 1, middle)
            self.fill(x, (floor, floor + DOOR), z, None)
        while True:
            reached = self.reach((middle, 0), floor)
            closed = [(x, z) for x in range(self.size) for z in range(self.size)
                      if (x, floor, z) not in self.cells and (x, z) not in reached]
            if not closed:
                return
            between = [(x + dx, z + dz) for x, z in closed for dx, dz in ((1, 0), (-1, 0), (0, 1), (0, -1))
                       if (x + 2 * dx, z + 2 * dz) in reached]
            x, z = sorted(between)[len(between) // 2]
            self.doorway(x, floor, z)

    def reach(self, start, floor):
        """The free places to which one can walk from there."""
        reached, ahead = {start}, [start]
        while ahead:
            x, z = ahead.pop()
            for at in ((x + 1, z), (x - 1, z), (x, z + 1), (x, z - 1)):
                inside = 0 <= at[0] < self.size and 0 <= at[1] < self.size
                if inside and at not in reached and (at[0], floor, at[1]) not in self.cells:
                    reached.add(at)
                    ahead.append(at)
        return reached

    def doorway(self, x, floor, z):
        """Through a wall. A frame closes its own node, so it stands over those who walk below."""
        self.fill(x, (floor, floor + DOOR - 1), z, None)
        self.put(x, floor + DOOR, z, "doorframe_0")

    def portal(self, x, floor, z, node="portal_0", frame=None):
        """As high as a door; in a frame of blocks, open to the south."""
        if frame:
            self.fill((x - 1, x + 1), (floor, floor + DOOR), (z, z + 1), frame)
        self.fill(x, (floor, floor + DOOR - 1), z, node)

    def stairs(self, x, y, z, steps, node, to=NORTH, under=None):
        """Steps of three in width from (x, y, z) upwards, and free room over them."""
        dx, dz = {NORTH: (0, 1), EAST: (1, 0), SOUTH: (0, -1), WEST: (-1, 0)}[to]
        for i in range(steps):
            for w in (-1, 0, 1):
                at = (x + dx * i + dz * w, z + dz * i + dx * w)
                self.fill(at[0], (y + i + 1, y + i + 4), at[1], None)
                self.put(at[0], y + i, at[1], f"{node}_stair byte {TURNED[to]}")
                if under and i:
                    self.fill(at[0], (y, y + i - 1), at[1], under)

    def __str__(self):
        if not self.cells:
            self.cells[0, 0, 0] = "."
        text = super().__str__()
        top = max(y for _, y, _ in self.cells)
        return text if top == self.height - 1 else f"{text}\nlayer {self.height - 1}\n"


ROOMS = {}


def room(*names, size=20, height=20):
    """Each of the names is drawn by the function below. It gets the room, the words that tell its kind, its number, and
    whether it has a portal."""
    def add(draw):
        for name in names:
            ROOMS[name] = (draw, size, height)
        return draw
    return add


def parts(name):
    """Of "0_20_2_dark_walls_1_portal": {"dark", "walls"}, 1, True."""
    words = name.split("_")[1:]
    digits = [word for word in words if word.isdigit()]
    kind = {word for word in words if word.isalpha() and word != "portal"}
    return kind, int(digits[-1]) if digits else 0, "portal" in words


# Level 0: yellow wallpaper and humming lamps without end. Under the floor lies a dark hall.

@room("0_20_1_columns_0")
def level_0_hall(r, kind, n, portal):
    r.layers(0, "concrete_dirty_grey")
    for x in (2, 10, 17):
        for z in (2, 10, 17):
            r.fill(x, (1, 19), z, "concrete_dirty_grey")
    r.put(2, 9, 3, "ceiling_light_0")
    r.fill(11, (1, 19), 10, "ladder_steel_0 byte 3")


def yellow(r, wall, light, floor="carpet_0", tiles="ceiling_tiles_yellow"):
    """Floor and ceiling; answers what the walls are made of."""
    r.layers((3, 6), "concrete_dirty_grey")
    r.layers(7, floor)
    r.layers(13, tiles)
    r.lamps(13, 5, light)
    return wall


@room("0_20_2_columns_0", "0_20_2_nolight_columns_0")
def level_0_columns(r, kind, n, portal):
    dark = "nolight" in kind
    wall = yellow(r, "wallpaper_0", "ceiling_light_0_off" if dark else "ceiling_light_0")
    for x in (4, 14):
        for z in (4, 14):
            r.fill((x, x + 1), (8, 12), (z, z + 1), wall)
    r.mount(6, 8, 4, "power_socket", WEST)
    r.mount(13, 8, 15, "power_socket", EAST)
    r.mount(5, 11, 13, "fire_alarm", NORTH)


@room("0_20_2_pitfalls_0")
def level_0_pitfalls(r, kind, n, portal):
    yellow(r, "wallpaper_0", "ceiling_light_0")
    for x in (2, 12):
        for z in (2, 8, 14):
            r.fill((x, x + 4), (3, 7), (z, z + 3), None)
    r.fill(10, (0, 7), 10, "concrete_dirty_grey")
    r.fill(11, (0, 7), 10, "ladder_steel_0 byte 3")


@room(*(f"0_20_2_walls_{i}" for i in range(4)), *(f"0_20_2_nolight_walls_{i}" for i in range(3)),
      *(f"0_20_2_dark_walls_{i}" for i in range(3)), "0_20_2_dark_walls_2_portal", "0_20_2_dark_0",
      "0_20_2_nolight_portal_0", "0_20_2_walls_concrete_0", "0_20_2_walls_concrete_1", "0_20_2_walls_concrete_1_portal")
def level_0_walls(r, kind, n, portal):
    if "concrete" in kind:
        wall = yellow(r, "concrete_grey", "ceiling_light_0", "concrete_dirty_dark_grey", "ceiling_conduit_grey")
    elif "dark" in kind:
        wall = yellow(r, "wallpaper_dark_grey_1", "ceiling_light_0_off", "carpet_dark_grey_1",
                      "ceiling_tiles_dark_grey")
    else:
        wall = yellow(r, "wallpaper_0", "ceiling_light_0_off" if "nolight" in kind else "ceiling_light_0")
    r.partitions((8, 12), wall, (0.45, 0.55, 0.65, 0.75)[n] if kind != {"dark"} else 0.2)
    if portal:
        r.fill((12, 18), (8, 12), (12, 18), None)
        r.portal(15, 8, 15, frame=wall)


@room("0_20_2_doors_0", "0_20_2_doors_1", "0_20_2_doors_0_portal", "0_20_2_doors_1_portal")
def level_0_doors(r, kind, n, portal):
    wall = yellow(r, "wallpaper_0", "ceiling_light_0")
    r.partitions((8, 12), wall, 0.7 + 0.2 * n, 5 + 5 * n, 1)
    if portal:
        r.fill((12, 18), (8, 12), (12, 18), None)
        r.portal(15, 8, 15, frame=wall)


@room("0_20_2_stairs_0_portal")
def level_0_stairs(r, kind, n, portal):
    wall = yellow(r, "wallpaper_0", "ceiling_light_0")
    r.fill((6, 12), (13, 19), (3, 18), wall)
    r.fill((7, 11), (14, 18), (9, 17), None)
    r.stairs(9, 8, 4, 7, "carpet_0", NORTH, "carpet_0")
    r.fill((8, 10), (14, 14), (11, 17), "carpet_0")
    r.portal(9, 15, 16, frame=wall)
    r.put(9, 19, 12, "ceiling_light_0")


# Level 1: halls of concrete, as high as for lorries.

def concrete_hall(r, ceiling=30):
    r.layers((0, 18), "concrete_dirty_grey")
    r.layers(19, "concrete_dirty_light_grey")
    r.layers(ceiling, "ceiling_conduit_grey")
    r.lamps(ceiling, 10)
    for x in (0, 10):
        for z in (0, 10):
            r.fill((x, x + 1), (20, ceiling - 1), (z, z + 1), "concrete_grey")
            r.put(x, 24, z, "ceiling_light_0")
            r.put(x + 1, 24, z + 1, "ceiling_light_0")
    r.set_along(10, 22, 9, "decal_yellow_1", NORTH)
    r.set_along(11, 22, 9, "decal_yellow_0", NORTH)


@room("1_open_0", "1_open_1", "1_open_2", height=80)
def level_1_open(r, kind, n, portal):
    concrete_hall(r)
    if n == 1:
        for z in range(2, 20, 4):
            r.fill((3, 8), 19, z, "concrete_yellow")
    if n == 2:
        r.fill((5, 14), (20, 22), 5, "concrete_dirty_grey")
        r.fill(14, (20, 22), (5, 14), "concrete_dirty_grey")


@room("1_building_0", "1_building_1", "1_building_2", height=80)
def level_1_building(r, kind, n, portal):
    concrete_hall(r)
    wall = ("concrete_white", "concrete_dirty_blue", "concrete_dirty_orange")[n]
    r.fill((4, 16), (20, 25), (4, 16), wall)
    r.fill((5, 15), (20, 24), (5, 15), None)
    r.fill((9, 11), (20, 22), 4, None)
    r.fill(4, (21, 22), (7, 9), None)
    r.put(10, 25, 10, "ceiling_light_0")
    r.mount(6, 24, (7, 9), "ceiling_light_1")
    r.mount(14, 24, (7, 9), "ceiling_light_1_off")
    r.mount(10, 24, 5, "sign_exit")
    r.mount(8, 21, 3, "sign_various_0", NORTH)
    if n == 0:
        r.portal(10, 20, 13, frame=wall)
    else:
        r.fill(10 if n == 1 else (5, 12), (20, 24), 11, wall)


@room("1_stairs_0", "1_ramp_0", height=80)
def level_1_up(r, kind, n, portal):
    concrete_hall(r)
    r.fill((4, 17), 25, (12, 17), "concrete_grey")
    r.fill((4, 17), 26, 12, "handrail byte 2")
    if "stairs" in kind:
        r.stairs(10, 20, 6, 6, "concrete_grey", NORTH, "concrete_grey")
        r.put(15, 26, 12, None)
        for i in range(6):
            r.put(15, 20 + i, 6 + i, "catwalk_stair")
            r.put(16, 21 + i, 6 + i, "handrail_diagonal_right byte 3")
    else:
        for i in range(10):
            r.fill((8, 12), 20 + i // 2, 2 + i, "concrete_grey" + ("" if i % 2 else "_slab"))
            if i > 1:
                r.fill((8, 12), (20, 19 + i // 2), 2 + i, "concrete_grey")
    r.fill((9, 11), (26, 28), 12, None)
    r.put(9, 26, 12, "handrail_end byte 2")
    r.put(11, 26, 12, "handrail_end byte 1")


# Level 2: narrow corridors for pipes, cut into the rock.

def corridor(r, x, z):
    r.fill(x, (20, 22), z, None)


def passages(r, light="ceiling_light_0", pipe="pipe_connector_rust"):
    corridor(r, (8, 11), (0, 19))
    corridor(r, (0, 19), (8, 11))
    for i in (3, 16):
        r.put(i, 23, 9, light)
        r.put(9, 23, i, light)
    r.fill(11, 23, (0, 7), pipe)
    r.fill(11, 23, (12, 19), pipe)
    r.mount(9, 22, 6, "emergency_light_0" if light == "ceiling_light_0" else "emergency_light_off")
    r.mount(8, 21, 14, "emergency_light_1" if light == "ceiling_light_0" else "emergency_light_1_off", WEST)


@room("2_crossroad_0", "2_maze_0", "2_open_0", "2_water_0", height=80)
def level_2(r, kind, n, portal):
    r.layers((0, 26), "concrete_dirty_grey")
    passages(r)
    if "maze" in kind:
        for x in (3, 15):
            corridor(r, (x, x + 1), (2, 17))
        for z in (2, 16):
            corridor(r, (3, 16), (z, z + 1))
        corridor(r, (5, 8), (5, 5))
        r.portal(6, 20, 5, "portal_1_invis")  # a short cut that leads elsewhere
    if "open" in kind:
        r.fill((3, 16), (20, 24), (3, 16), None)
        for x in (6, 13):
            r.fill(x, (20, 24), 6, "duct_0")
            r.fill(x, (20, 24), 13, "duct_0")
        r.put(9, 25, 9, "ceiling_light_0")
    if "water" in kind:
        r.fill((3, 16), (20, 24), (3, 16), None)
        r.fill((4, 15), (17, 18), (4, 15), "water_source")
        r.fill((4, 15), 19, (4, 15), "water_source_top")
        r.fill((4, 15), 19, (9, 10), "catwalk_WE")
        r.put(9, 25, 9, "ceiling_light_0")
        r.mount(5, 21, 16, "sign_exclaim", NORTH)


@room("2_blue_0", "2_blue_1", "2_blue_0_portal", "2_blue_1_portal", "2_green_0", "2_green_1", "2_green_2",
      "2_green_1_portal", "2_green_0_nolight", "2_green_1_nolight", height=80)
def level_2_colors(r, kind, n, portal):
    color = "blue" if "blue" in kind else "green"
    light = "ceiling_light_0_off" if "nolight" in kind else "ceiling_light_0"
    r.layers((0, 26), f"concrete_dirty_{color}")
    r.layers(19, "concrete_grey")
    passages(r, light, f"pipe_connector_{color}")
    if n == 0:
        r.fill((5, 14), (20, 22), (5, 14), None)
        r.fill((8, 11), (20, 22), (9, 10), f"concrete_{color}")
    if n == 2:
        r.fill((2, 6), (20, 22), (9, 17), None)
        r.fill((13, 17), (20, 22), (2, 10), None)
    if portal:
        r.fill((13, 17), (20, 22), (10, 16), None)
        r.portal(15, 20, 15)


# Level 5: corridors of a house without windows, in two storeys.

def storey(r, wall, floor, ceiling, light="ceiling_light_0", high=7):
    r.layers(0, wall)
    r.layers(1, floor)
    r.layers((high + 1, r.height - 1), ceiling)
    r.lamps(high + 1, 6, light)


def locked_door(r, x, z, leaf):
    """In a wall, seen from the west."""
    r.fill(x, (2, 1 + DOOR), (z, z + 1), leaf)
    r.mount(x - 1, 3, z, "door_handle_0_outer", EAST)


@room(*(f"5_10h_{style}_{i}" for style in ("rust", "orange") for i in range(3)), "5_10h_rust_1_portal",
      "5_10h_orange_2_portal", *(f"5_10h_black_{i}" for i in range(4)), "5_10h_black_portal_0", height=10)
def level_5(r, kind, n, portal):
    color = next(c for c in ("rust", "orange", "black") if c in kind)
    carpet = "dark_grey" if color == "black" else "dark_red"
    storey(r, f"concrete_{color}", f"carpet_{carpet}_1", f"ceiling_tiles_{color}")
    wall = f"wallpaper_{color}_{1 + n % 2}"
    r.walls((2, 7), wall, (SOUTH, WEST), 2 + n % 2)
    if n == 1:
        r.fill(10, (2, 7), (0, 6), wall)
    if n >= 2:
        r.fill((5, 15), (2, 7), (5, 15), wall)
        r.fill((6, 14), (2, 7), (6, 14), None)
        for xs in ((6, 8), (12, 14)):
            r.set_along(xs, 2, 6, "skirting_1" if color == "black" else "skirting_0", SOUTH)
        r.fill((9, 11), (2, 4), 5, None)
        r.fill((9, 11), (2, 4), 15, None)
        locked_door(r, 5, 9, "concrete_grey" if color == "black" else "concrete_dark_grey")
    if n == 3:
        r.fill(10, (2, 7), (8, 12), wall)
    if portal:
        r.fill((12, 17), (2, 6), (10, 17), None)
        r.portal(15, 2, 16, frame=wall)


@room("5_20h_black_stairs_0", height=20)
def level_5_stairs(r, kind, n, portal):
    storey(r, "concrete_black", "carpet_dark_grey_1", "ceiling_tiles_black")
    r.layers((8, 10), "concrete_black")
    r.layers(11, "carpet_dark_grey_1")
    r.layers((12, 17), None)
    r.layers((18, 19), "ceiling_tiles_black")
    r.lamps(18, 10, first=4)
    for ys in ((2, 7), (12, 17)):
        r.walls(ys, "wallpaper_black_1", (SOUTH, WEST))
    r.fill((9, 11), (8, 11), (5, 14), None)
    r.stairs(10, 2, 5, 10, "concrete_black", NORTH, "concrete_black")
    r.fill(8, 12, (5, 13), "handrail byte 1")
    r.fill(12, 12, (5, 13), "handrail byte 3")


# Level 12: tunnels that cross a wide channel on bridges.

@room("12_block_0", "12_block_1", size=40, height=80)
def level_12_block(r, kind, n, portal):
    r.layers((0, 21), "concrete_dirty_grey")
    r.layers(22, "concrete_grey")
    if n:
        # Who has fallen into the channel climbs out here.
        for which, inwards in ((SOUTH, NORTH), (WEST, EAST), (NORTH, SOUTH), (EAST, WEST)):
            x, z = r.side(which, 18, 21)
            r.fill(x, (18, 22), z, f"ladder_steel_0 byte {LADDER[inwards]}")
        return
    r.layers((32, 39), "concrete_dirty_grey")
    r.layers(40, "concrete_grey")
    r.fill((12, 27), (23, 31), (12, 27), "concrete_dirty_light_grey")
    for at in range(4, 40, 8):
        for edge in (5, 34):
            r.put(at, 32, edge, "ceiling_light_0")
            r.put(edge, 32, at, "ceiling_light_0")
    for which in range(4):
        for at in (14, 19, 24):
            x, z = r.side(which, at, at + 1, 12)
            r.fill(x, (25, 27), z, "concrete_black")


@room("12_tunnel_0", "12_tunnel_1", "12_tunnel_random_0", "12_tunnel_portal_0", size=40, height=80)
def level_12_tunnel(r, kind, n, portal):
    r.layers((0, 39), "concrete_dirty_grey")
    r.layers(40, "concrete_grey")
    r.fill((14, 25), (23, 31), (0, 39), None)
    r.fill((0, 39), (23, 25), (33, 35), None)
    r.fill((14, 25), 22, (0, 39), "concrete_light_grey")
    for z in range(4, 40, 8):
        r.fill((19, 20), 32, z, "ceiling_light_0")
    if n == 1:
        for x in (15, 24):
            r.fill(x, (23, 31), (2, 3), "concrete_grey")
            r.fill(x, (23, 31), (36, 37), "concrete_grey")
    if "random" in kind:
        for x in ((8, 13), (26, 31)):
            for z in (6, 24):
                r.fill(x, (23, 27), (z, z + 6), None)
                r.put((x[0] + x[1]) // 2, 28, z + 3, "ceiling_light_0")
        r.portal(8, 23, 27, "portal_2")
        r.portal(31, 23, 9, "portal_2")
    if portal:
        for x, door in (((8, 13), 8), ((26, 31), 31)):
            r.fill(x, (23, 27), (17, 22), None)
            r.put((x[0] + x[1]) // 2, 28, 19, "ceiling_light_0")
            for z in (19, 20):
                r.portal(door, 23, z)
    r.mount(14, 25, 1, "sign_various_1", WEST)


@room("12_bridge_0", "12_water_0", size=40, height=80)
def level_12_water(r, kind, n, portal):
    r.layers((0, 9), "concrete_dirty_grey")
    r.layers((10, 17), "water_source")
    r.layers(18, "water_source_top")
    if "bridge" in kind:
        r.fill((14, 25), (21, 22), (0, 39), "concrete_light_grey")
        r.fill(13, 23, (0, 39), "handrail byte 1")
        r.fill(26, 23, (0, 39), "handrail byte 3")
        for x, outside, inwards in ((13, 12, EAST), (26, 27, WEST)):
            r.fill(x, (0, 22), 19, "concrete_grey")
            r.put(x, 23, 19, None)
            r.fill(outside, (10, 22), 19, f"ladder_steel_0 byte {LADDER[inwards]}")
        for z in (9, 29):
            r.fill((17, 22), (0, 20), (z, z + 1), "concrete_grey")
            r.put(13, 22, z, "ceiling_light_0")
            r.put(26, 22, z, "ceiling_light_0")


# Level 17: canals under a heavy ceiling, and drains that let daylight in from far above.

@room("17_fill_0")
def level_17_fill(r, kind, n, portal):
    r.layers((0, 19), "concrete_dirty_dark_grey")


@room("17_canal_0", "17_canal_1", "17_canal_2", "17_canal_2_portal")
def level_17_canal(r, kind, n, portal):
    canal(r)
    if n == 1:
        r.fill((0, 2), (6, 13), (0, 5), "concrete_dirty_dark_grey")
        r.fill((0, 2), (6, 13), (14, 19), "concrete_dirty_dark_grey")
    if n == 2:
        r.fill((6, 13), 5, (8, 11), "catwalk_WE")
        r.fill((15, 19), (6, 13), (0, 6), "concrete_dirty_dark_grey")
    if portal:
        r.fill((14, 18), (6, 13), (13, 18), "concrete_dirty_dark_grey")
        r.fill((14, 17), (6, 8), (14, 17), None)
        r.fill((15, 16), (6, 8), 13, None)
        r.mount(14, 8, 12, "sign_x", NORTH)
        r.fill(17, (6, 5 + DOOR), (15, 16), "portal_0")


def canal(r):
    r.layers((0, 4), "concrete_dirty_dark_grey")
    r.layers(5, "concrete_dirty_grey")
    r.fill((6, 13), (2, 4), (0, 19), "water_source")
    r.fill((6, 13), 5, (0, 19), "water_source_top")
    r.layers((12, 19), "concrete_dirty_dark_grey")
    for z in range(2, 20, 5):
        r.put(3, 12, z, "ceiling_light_0")
        r.put(16, 12, z, "ceiling_light_0")
    for z in (0, 19):
        r.fill((6, 13), 5, z, "catwalk_WE")


@room("17_storm_drains_0", height=80)
def level_17_drains(r, kind, n, portal):
    canal(r)
    r.layers((20, 79), "concrete_dirty_dark_grey")
    r.fill((5, 14), (12, 79), (5, 14), None)
    r.fill(4, (6, 13), 9, "concrete_dirty_dark_grey")
    r.fill(5, (6, 77), 9, "ladder_steel_0 byte 3")
    for y in range(20, 78, 12):
        r.fill((5, 14), y, (11, 14), "catwalk")
    r.fill((5, 14), 78, (5, 14), "catwalk")


# Level 31: towers of equal storeys, with corridors or balconies.

@room("31_10h_corridor_base", "31_10h_balcony_base", "31_10h_corridor_short_base", height=10)
def level_31_base(r, kind, n, portal):
    r.layers((0, 1), "concrete_grey")
    low, high = (4, 15) if "short" in kind else (0, 19)
    r.fill((0, 19), (2, 9), (low, high), "concrete_dirty_grey")
    r.fill((1, 18), (2, 7), (low + 1, high - 1), None)
    r.fill((8, 11), (2, 6), (low, high), None)
    r.fill((0, 19), (2, 6), (8, 11), None)
    r.put(9, 8, 9, "ceiling_light_0")


@room("31_10h_corridor_roof", "31_10h_balcony_roof", "31_10h_corridor_short_roof", height=10)
def level_31_roof(r, kind, n, portal):
    low, high = (4, 15) if "short" in kind else (0, 19)
    r.fill((0, 19), 0, (low, high), "concrete_grey")
    r.fill((0, 19), 1, (low, high), "concrete_dirty_grey")
    r.fill((4, 6), (2, 3), (low + 2, low + 4), "duct_0")
    if "balcony" in kind:
        r.fill((0, 19), 2, 19, "handrail")


def flats(r, low, high, density):
    """One storey: a corridor through the middle, rooms beside it."""
    r.fill((0, 19), 0, (low, high), "concrete_grey")
    r.fill((0, 19), 1, (low, high), "carpet_rust_1")
    r.fill((0, 19), (8, 9), (low, high), "concrete_white")
    r.fill((0, 19), (2, 7), (low, high), "wallpaper_white_1")
    r.fill((0, 19), (2, 6), (8, 11), None)
    r.fill((8, 11), (2, 6), (0, 19), None)
    for x in ((1, 6), (13, 18)):
        for z in ((low + 1, 6), (13, high - 1)):
            if r.random.random() > density:
                continue
            r.fill(x, (2, 6), z, None)
            door = (x[0] + x[1]) // 2
            r.fill(door, (2, 4), 7 if z[1] == 6 else 12, None)
            r.put((x[0] + x[1]) // 2, 7, (z[0] + z[1]) // 2, "ceiling_light_0")
            edge = low if z[1] == 6 else high
            if r.random.random() < 0.6:
                r.fill((x[0] + 1, x[1] - 1), (3, 5), edge, None)
    for at in (3, 16):
        r.put(at, 7, 9, "ceiling_light_0")


@room(*(f"31_10h_corridor_{i}" for i in range(6)), *(f"31_10h_corridor_short_{i}" for i in range(6)), height=10)
def level_31_corridor(r, kind, n, portal):
    low, high = (4, 15) if "short" in kind else (0, 19)
    flats(r, low, high, 0.4 + 0.12 * n)


@room(*(f"31_10h_balcony_{i}{end}" for i in range(7) for end in ("", "_portal")), height=10)
def level_31_balcony(r, kind, n, portal):
    flats(r, 0, 15, 0.3 + 0.1 * n)
    r.fill((0, 19), 0, (16, 19), "concrete_grey")
    r.fill((0, 19), 1, (16, 19), "concrete_light_grey")
    r.fill((0, 19), 2, 19, "handrail")
    for x in range(0, 20, 5 + n % 3):
        r.fill(x, (2, 9), 18, "concrete_white_post")
    if portal:
        r.fill((13, 18), (2, 6), (1, 6), None)
        r.fill((15, 16), (2, 4), 7, None)
        r.portal(15, 2, 3)


@room("31_20h_stairs_0", "31_20h_stairs_1", "31_20h_stairs_0_portal")
def level_31_stairs(r, kind, n, portal):
    for y in (0, 10):
        r.layers(y, "concrete_grey")
        r.layers(y + 1, "carpet_rust_1")
        r.layers((y + 8, y + 9), "concrete_white")
        r.walls((y + 2, y + 7), "wallpaper_white_1")
        r.put(4, y + 8, 4, "ceiling_light_0")
        r.put(15, y + 8, 15, "ceiling_light_0")
    x = 4 if n else 14
    r.fill((x - 1, x + 1), (8, 11), (5, 14), None)
    r.stairs(x, 2, 5, 10, "concrete_white", NORTH, "concrete_white")
    if portal:
        r.portal(4, 2, 15, frame="wallpaper_white_1")


# Level 37: pools of still water in tiled halls, with daylight from above.

def baths(r, tiles="pool_tiles_0", ceiling=28):
    r.layers((14, 19), tiles)
    r.layers(ceiling, "concrete_white")
    r.fill((8, 11), ceiling, (8, 11), None)
    r.lamps(ceiling, 5, "white")


def basin(r, xs, zs, bottom=16):
    r.fill(xs, (bottom, 18), zs, "water_source")
    r.fill(xs, 19, zs, "water_source_top")


@room("37_channel_0", "37_channel_1", "37_channel_2", "37_channel_3", height=80)
def level_37_channel(r, kind, n, portal):
    baths(r)
    for x in (2, 16):
        for z in (2, 16):
            r.fill((x, x + 1), (20, 27), (z, z + 1), "pool_tiles_1")
    if n != 3:
        basin(r, (5, 14), (0, 19))
    if n in (1, 3):
        basin(r, (0, 19), (5, 14))
    if n == 2:
        r.fill((5, 14), 19, (8, 11), "pool_tiles_2")


@room("37_pool_0", "37_stair_0", "37_closed_0", "37_closed_1", "37_closed_1_portal", height=80)
def level_37_rooms(r, kind, n, portal):
    baths(r)
    r.walls((20, 27), "pool_tiles_1", gap=3)
    if "pool" in kind:
        basin(r, (4, 15), (4, 15), 15)
        r.fill((4, 15), 18, 4, "pool_tiles_0")
    if "stair" in kind:
        r.fill((4, 15), 23, (12, 17), "pool_tiles_2")
        r.stairs(9, 20, 9, 4, "pool_tiles_2", NORTH, "pool_tiles_2")
        basin(r, (2, 6), (2, 8))
    if "closed" in kind:
        r.fill((4, 15), (20, 27), (4, 15), "pool_tiles_1")
        r.fill((5, 14), (20, 26), (5, 14), None)
        r.fill((9, 10), (20, 23), 4, None)
        r.put(9, 27, 9, "white")
        basin(r, (7, 12), (8, 12)) if n == 0 else r.fill((8, 11), 20, (10, 11), "pool_tiles_2_slab")
    if portal:
        r.portal(9, 20, 13, frame="pool_tiles_2")


# Level 45: doors that stand on a plain under a dark blue sky.

@room("45_doors_0", "45_sparse_0", "45_sparse_0_portal", height=80)
def level_45(r, kind, n, portal):
    r.layers((38, 39), "concrete_white")
    r.layers(40, "carpet_white_1")
    places = [(10, 10)] if "sparse" in kind else [(4, 4), (14, 5), (5, 14), (15, 15)]
    for i, (x, z) in enumerate(places):
        r.fill((x - 1, x + 1), (41, 41 + DOOR), z, "concrete_light_grey")
        r.fill(x, (41, 40 + DOOR), z, "portal_0" if portal else "portal_1" if i == 3 else None)
        r.put(x, 46, z, "invis_light_14")
    r.put(2, 40, 17, "white")


# Level 51: a store with shelves up to the roof.

def store(r):
    r.layers((0, 1), "concrete_light_grey")
    r.layers((38, 39), "ceiling_conduit_grey")
    r.lamps(38, 10)
    for at in (0, 9):
        r.fill(at, (2, 6), at, "concrete_blue")
        r.put(at, 7, at, "ceiling_light_0")


def shelf(r, x, zs, boxes):
    for z in (zs[0], zs[1]):
        r.fill((x, x + 1), (2, 20), z, "concrete_orange_post")
    for y in range(5, 20, 4):
        r.fill((x, x + 1), y, zs, "concrete_blue")
        for z in range(zs[0] + 1, zs[1]):
            if r.random.random() < boxes:
                box = r.random.choice(("concrete_rust", "concrete_yellow", "concrete_white"))
                r.put(x + r.random.randrange(2), y + 1, z, box)
    middle = (zs[0] + zs[1]) // 2
    r.fill(x, (18, 20), middle, "concrete_orange_post")
    r.put(x, 21, middle, "ceiling_light_0")


@room("51_shelves_0", "51_shelves_1", "51_shelves_0_portal", "51_piles_0", "51_piles_0_portal", "51_car_0", height=40)
def level_51(r, kind, n, portal):
    store(r)
    if "shelves" in kind:
        for x in (4, 12):
            shelf(r, x, (2, 17), 0.3 + 0.4 * n)
    if "piles" in kind:
        for _ in range(14):
            x, z, high = r.random.randrange(2, 16), r.random.randrange(2, 16), r.random.randrange(1, 4)
            box = r.random.choice(("concrete_rust", "concrete_dirty_rust", "concrete_yellow"))
            r.fill((x, x + 1), (2, 1 + high), (z, z + 1), box)
        r.put(9, 6, 9, "ceiling_light_0")
    if "car" in kind:
        r.fill((8, 11), 2, (4, 13), "concrete_dark_red")
        r.fill((8, 11), 3, (6, 11), "concrete_dark_red")
        r.fill((8, 11), 3, (7, 10), "concrete_black")
        for x in (7, 12):
            for z in (5, 12):
                r.put(x, 2, z, "concrete_black_slab")
    if portal:
        r.fill((8, 11), (2, 7), (7, 13), None)
        r.portal(9, 2, 10, frame="concrete_blue")
        r.put(9, 6, 10, "ceiling_light_0")


# Level 62: the white corridors of a hospital.

@room("62_corridors_0", "62_corridors_1", "62_corridors_2", "62_corridors_closed_0", size=40, height=80)
def level_62(r, kind, n, portal):
    r.layers(0, "concrete_light_grey")
    r.layers(1, "pool_tiles_1")
    r.layers((2, 6), "concrete_white")
    r.layers((7, 8), "ceiling_tiles_white")
    for x in (2, 18, 34):
        r.fill((x, x + 3), (2, 5), (0, 39), None)
        r.fill((0, 39), (2, 5), (x, x + 3), None)
        for at in range(4, 40, 5):
            r.put(x + 1, 6, at, "ceiling_light_0")
            r.put(at, 6, x + 1, "ceiling_light_0")
        r.mount(x + 3, 4, 11, "fire_alarm", EAST)
    for i, z in enumerate((9, 25)):
        r.mount(18, 4, z, "sign_phone" if n else "sign_no_entry", WEST)
        r.mount((19, 20), 5, z, "ceiling_light_2" if i else "ceiling_light_3")
    if "closed" in kind:
        for i, z in enumerate((9, 13, 25, 29)):
            ward_door(r, 6, z, i)
        return
    for i, x in enumerate((7, 23)):
        for j, z in enumerate((7, 23)):
            if (i + 2 * j + n) % (n + 2) == 0:
                continue
            r.fill((x, x + 9), (2, 5), (z, z + 9), None)
            r.fill((x + 4, x + 5), (2, 4), z - 1, None)
            r.put(x + 4, 6, z + 5, "ceiling_light_0")
            for bed in (x + 1, x + 7):
                r.fill((bed, bed + 1), 2, (z + 6, z + 8), "carpet_white_1_slab")
    if n == 2:
        r.portal(27, 2, 31, frame="concrete_white")


def ward_door(r, x, z, number):
    """Set back into the wall by half a node, seen from the west."""
    r.fill(x, (2, 1 + DOOR), (z, z + 1), f"concrete_light_grey_slab byte {ON_WALL[EAST]}")
    r.mount(x - 1, 3, z, "door_handle_1", EAST)
    r.set_along(x - 1, 5, z, f"decal_blue_{number}", EAST)


# Level 96: a city. Its houses have storeys of eight nodes, outer walls to the south (corners: and to the east).

@room("16x8_air", size=16, height=8)
def air(r, kind, n, portal):
    r.layers((0, 7), "air")


@room("96_underground_0", size=16, height=8)
def level_96_ground(r, kind, n, portal):
    r.layers((0, 7), "concrete_dirty_grey")


def city_floor(r, y=0, floor="concrete_light_grey"):
    r.layers(y, "concrete_grey")
    r.layers(y + 1, floor)
    r.layers(y + 7, "concrete_white")
    r.put(4, y + 7, 4, "ceiling_light_0")
    r.put(11, y + 7, 11, "ceiling_light_0")


def house_wall(r, sides, window, y=0, color="concrete_dirty_white"):
    for which in sides:
        x, z = r.side(which, 0, 15)
        r.fill(x, (y + 2, y + 6), z, color)
        for at in range(2, 15, window):
            x, z = r.side(which, at, at + 1)
            r.fill(x, (y + 3, y + 5), z, None)


@room("96_corner_0", "96_wall_0", "96_wall_1", "96_wall_2", "96_wall_2_portal", size=16, height=8)
def level_96_wall(r, kind, n, portal):
    city_floor(r)
    house_wall(r, (SOUTH, EAST) if "corner" in kind else (SOUTH,), 4 + n)
    x, z = r.side(SOUTH, 7, 8)
    r.fill(x, (2, 4), z, None)
    if n == 1:
        r.fill((0, 6), (2, 6), 8, "wallpaper_white_2")
    if n == 2:
        r.fill(8, (2, 6), (5, 15), "wallpaper_white_2")
        r.fill(8, (2, 4), (9, 10), None)
    if portal:
        r.portal(12, 2, 11, frame="wallpaper_white_2")


@room("96_middle_0", "96_middle_1", "96_middle_2", "96_middle_0_portal", size=16, height=8)
def level_96_middle(r, kind, n, portal):
    city_floor(r, floor="carpet_grey_1")
    if n < 2:
        r.walls((2, 6), "wallpaper_white_2", (SOUTH, WEST) if n else (SOUTH, WEST, NORTH, EAST), 2)
    if n == 1:
        r.fill((5, 10), (2, 6), (5, 10), "concrete_dirty_white")
    if portal:
        r.portal(11, 2, 11, frame="wallpaper_white_2")


def climb(r, storeys):
    """A flight for each storey, to and fro."""
    for k in range(storeys):
        city_floor(r, 8 * k)
    for k in range(storeys - 1):
        x = 4 if k % 2 == 0 else 11
        r.fill((x - 1, x + 1), (8 * k + 7, 8 * k + 9), (4, 11), None)
        r.stairs(x, 8 * k + 2, 4, 8, "concrete_grey", NORTH, "concrete_grey")


@room("96_stair_0", size=16, height=16)
def level_96_stair(r, kind, n, portal):
    climb(r, 2)


@room("96_stair_continuous_0", "96_stair_continuous_wall_0", size=16, height=72)
def level_96_tower(r, kind, n, portal):
    climb(r, 9)
    if "wall" in kind:
        for k in range(9):
            house_wall(r, (NORTH,), 4, 8 * k)
        r.fill((7, 8), (2, 4), 15, None)


@room("96_road_0", "96_crossroad_0", "96_park_0", "96_blank_ruin", size=16, height=8)
def level_96_outside(r, kind, n, portal):
    if "ruin" in kind:
        r.layers((0, 1), "concrete_ruined_grey")
        for _ in range(12):
            r.fill(r.random.randrange(16), 1, r.random.randrange(16), None)
        return
    r.layers(0, "concrete_dark_grey")
    if "park" in kind:
        r.layers(1, "grass")
        r.fill((6, 9), 2, 8, "concrete_rust_slab")
        return
    r.layers(1, "concrete_black")
    if "crossroad" in kind:
        for x in ((0, 1), (14, 15)):
            r.fill(x, 1, (0, 1), "concrete_light_grey")
            r.fill(x, 1, (14, 15), "concrete_light_grey")
        return
    r.fill((0, 1), 1, (0, 15), "concrete_light_grey")
    r.fill((14, 15), 1, (0, 15), "concrete_light_grey")
    r.fill((7, 8), 1, (2, 5), "concrete_white")
    r.fill((7, 8), 1, (10, 13), "concrete_white")
    r.fill(1, (2, 6), 8, "concrete_dark_grey_post")
    r.put(1, 7, 8, "white")


# Level 154: machine rooms, and ducts over their roofs under the open sky.

@room("154_rooms_0", "154_rooms_1", "154_rooms_0_portal", "154_rooms_1_portal", height=10)
def level_154_rooms(r, kind, n, portal):
    machine_room(r)
    if n:
        r.partitions((2, 6), "concrete_dirty_light_grey", 0.4, 5, 0.7)
        r.walls((2, 6), None, gap=0)
        r.walls((2, 6), "concrete_dirty_light_grey")
        r.open_up(2)
    for x in (4, 14) if n else (4, 9, 14):
        r.fill((x, x + 1), (2, 4), (4, 5), "concrete_rust")
        r.fill(x, (5, 6), 4, "pipe_connector_green")
        r.fill((x, x + 1), 2, (14, 15), "concrete_blue")
        r.fill(x, (3, 6), 15, "pipe_connector_rust")
    if portal:
        r.fill((8, 11), (2, 6), (8, 13), None)
        r.portal(9, 2, 10, frame="concrete_grey")


@room("154_ladder_0", height=20)
def level_154_ladder(r, kind, n, portal):
    machine_room(r)
    r.fill((8, 11), (7, 9), (8, 11), None)
    r.fill(12, (2, 9), 10, "concrete_grey")
    r.fill(11, (2, 9), 10, "ladder_steel_0 byte 2")
    for x in (7, 12):
        r.fill(x, 10, (7, 9), "concrete_dirty_grey_slab")


@room("154_ducts_0", "154_ducts_1", height=10)
def level_154_ducts(r, kind, n, portal):
    r.fill((0, 19), (0, 1), (4, 5), "duct_0")
    if n:
        r.fill((13, 14), (0, 1), (0, 19), "duct_0")
        r.fill((13, 14), (2, 4), (13, 14), "duct_0")
    else:
        r.fill((8, 10), (0, 2), (12, 14), "concrete_dirty_dark_grey")
        r.put(9, 3, 13, "ceiling_light_0")


def machine_room(r):
    r.layers((0, 1), "concrete_dirty_dark_grey")
    r.layers((7, 9), "concrete_dirty_grey")
    r.lamps(7, 5)
    r.walls((2, 6), "concrete_dirty_light_grey")


# Level 167: bare concrete in cubes of sixteen nodes, some with daylight.

def cube(r, wall="concrete_ruined_grey", y=0):
    r.layers(y, wall)
    r.layers(y + 15, wall)
    r.walls((y + 1, y + 14), wall, gap=3)
    for x, z in ((3, 0), (0, 12), (15, 3), (12, 15)):
        r.put(x, y + 5, z, "ceiling_light_0")


def loot(r, xs, zs, y=1):
    r.fill(xs, y, zs, "loot_area_0")


@room(*(f"167_main_{i}" for i in range(6)), "167_main_3_portal", size=16, height=16)
def level_167_main(r, kind, n, portal):
    cube(r, "concrete_ruined_grey" if n % 2 else "concrete_dirty_grey")
    if n in (1, 4):
        r.fill((5, 10), (1, 14), (5, 10), "concrete_dirty_dark_grey")
        r.fill((7, 8), (1, 3), (5, 10), None)
    if n in (2, 5):
        for x in (3, 12):
            for z in (3, 12):
                r.fill(x, (1, 14), z, "concrete_grey")
    if n in (0, 3):
        r.fill((1, 14), 8, (1, 5), "concrete_grey")
        r.fill((1, 14), 9, 5, "handrail")
        r.fill(1, (1, 8), 6, "ladder_steel_0 byte 3")
        r.fill(1, 8, 5, None)
    if n > 3:
        r.fill((2, 5), (9, 12), 0, None)
        r.fill((10, 13), (9, 12), 15, None)
    loot(r, (12, 14), (1, 2))
    if portal:
        r.portal(12, 1, 11, frame="concrete_dirty_grey")


@room(*(f"167_apartment_{i}" for i in range(4)), "167_apartment_0_portal", size=16, height=16)
def level_167_apartment(r, kind, n, portal):
    wall = ("wallpaper_grey_1", "wallpaper_white_1", "wallpaper_dark_grey_2", "wallpaper_rust_1")[n]
    cube(r, "concrete_dirty_grey")
    r.layers((7, 8), "concrete_grey")
    for y in (1, 9):
        r.fill((1, 14), (y, y + 5), 5, wall)
        r.fill((7, 8), (y, y + 2), 5, None)
        if n % 2:
            r.fill(5, (y, y + 5), (6, 14), wall)
            r.fill(5, (y, y + 2), (9, 10), None)
    r.put(10, 7, 10, "ceiling_light_0")
    r.put(10, 15, 10, "ceiling_light_0")
    r.fill((2, 3), (7, 8), (11, 12), None)
    r.fill(1, (1, 8), 12, "ladder_steel_0 byte 3")
    r.fill((10, 13), (11, 13), 15, None)
    loot(r, (12, 14), (12, 14))
    if portal:
        r.portal(3, 1, 2)


@room(*(f"167_flat_{i}" for i in range(4)), size=16, height=16)
def level_167_flat(r, kind, n, portal):
    r.layers(0, "concrete_ruined_grey")
    for which in range(n):
        x, z = r.side(which, 1, 14)
        r.fill(x, 1, z, "concrete_grey")
    if n == 2:
        r.fill((4, 7), (1, 2), (4, 9), "duct_0")
    if n == 1:
        r.fill(10, (1, 6), 10, "concrete_dark_grey_post")


@room(*(f"167_stairs_{i}" for i in range(3)), size=16, height=32)
def level_167_stairs(r, kind, n, portal):
    cube(r)
    cube(r, y=16)
    x = (3, 8, 12)[n]
    r.fill((x - 1, x + 1), (14, 16), (1, 13), None)
    r.fill((1, 14), 8, (9, 14), "concrete_grey")
    r.stairs(x, 1, 1, 8, "concrete_grey", NORTH, "concrete_grey")
    back = x + 3 if x < 10 else x - 3
    r.fill((back - 1, back + 1), (15, 16), (1, 8), None)
    r.stairs(back, 9, 8, 8, "concrete_grey", SOUTH)


@room("167_tall_block_0", "167_tall_block_1", size=16, height=32)
def level_167_block(r, kind, n, portal):
    r.layers((0, 31), "concrete_dirty_grey")
    for y in range(4, 30, 6):
        for which in range(4):
            for at in ((2, 4), (11, 13)) if n else ((6, 9),):
                x, z = r.side(which, *at)
                r.fill(x, (y, y + 2), z, "concrete_black")


# Level 180: the end. Blue fog that carries, and white things on it.

@room(*(f"180_open_{i}" for i in range(5)), "180_arch_0", "180_path_0", "180_path_1", "180_house_0", height=80)
def level_180(r, kind, n, portal):
    r.layers((40, 41), "fog_blue")
    if "open" in kind:
        for _ in range(n):
            x, z = r.random.randrange(2, 17), r.random.randrange(2, 17)
            r.fill(x, (42, 42 + r.random.randrange(4)), z, "concrete_white")
    if "arch" in kind:
        r.fill((6, 13), 49, (9, 10), "concrete_white")
        for x in (6, 13):
            r.fill(x, (42, 48), (9, 10), "concrete_white")
    if "path" in kind:
        r.fill((8, 11), 41, (0, 19), "concrete_white")
        if n:
            r.fill((0, 19), 41, (8, 11), "concrete_white")
            r.put(9, 44, 9, "invis_light_8")
    if "house" in kind:
        r.fill((4, 15), 41, (4, 15), "carpet_white_1")
        r.fill((4, 15), (42, 47), (4, 15), "concrete_white")
        r.fill((5, 14), (42, 46), (5, 14), None)
        r.fill((9, 10), (42, 44), 4, None)
        for x in (4, 15):
            r.fill(x, (43, 45), (8, 11), None)
        r.fill((5, 14), 48, (5, 14), "concrete_dark_red")
        r.fill((6, 13), 49, (6, 13), "concrete_dark_red")
        r.put(9, 47, 9, "white")
        r.portal(9, 42, 13, frame="concrete_white")


def drawn(name):
    def drawing():
        draw, size, height = ROOMS[name]
        r = Room(name, "", size, height)
        draw(r, *parts(name))
        return r
    drawing.__name__ = name
    return drawing


if __name__ == "__main__":
    write(drawn(name) for name in ROOMS)
