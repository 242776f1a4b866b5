"""What the scripts beside this one share: a schematic as cells, written the way doc/schematics.md tells."""
import math
import pathlib
import sys

GAMES = pathlib.Path(__file__).parent.parent / "games"


class Drawing:
    """Signs at places. The legend tells what each stands for; of two at one place the one that comes first in it stays."""
    game = "tarnwick"
    source = ""  # says to readers of the file where it comes from

    def __init__(self, file, text, size, legend, ground=0):
        self.file, self.text, self.size, self.legend = file, text, size, legend
        self.ground = ground                        # the height of the lowest layer
        self.middle = ((size - 1) / 2, (size - 1) / 2)
        self.cells, self.chances = {}, {}

    def put(self, x, y, z, sign):
        """What lies outside is left out."""
        order = list(self.legend)
        old = self.cells.get((x, y, z))
        if 0 <= x < self.size and 0 <= z < self.size and (old is None or order.index(sign) < order.index(old)):
            self.cells[x, y, z] = sign

    def disc(self, y, radius, at=None, rim=0.6, sure="L", perhaps="l"):
        """A flat round layer, thin for the width of its rim."""
        cx, cz = at or self.middle
        for x in range(self.size):
            for z in range(self.size):
                d = math.hypot(x - cx, z - cz)
                if d <= radius + rim:
                    self.put(x, y, z, sure if d <= radius else perhaps)

    def cloud(self, at, radius, height, rim=0.2, sure="L", perhaps="l"):
        """A round mass; the radii reach to its outermost cells."""
        cx, cy, cz = at
        for x in range(self.size):
            for y in range(math.floor(cy - height), math.ceil(cy + height) + 1):
                for z in range(self.size):
                    d = math.hypot((x - cx) / radius, (y - cy) / height, (z - cz) / radius)
                    if d <= 1 + rim:
                        self.put(x, y, z, sure if d <= 1 else perhaps)

    def line(self, start, end, sign):
        """From one place to another, ends included."""
        d = [b - a for a, b in zip(start, end)]
        steps = max(1, *(int(abs(n)) for n in d))
        for i in range(steps + 1):
            self.put(*(math.floor(a + n * i / steps + 0.5) for a, n in zip(start, d)), sign)

    def layer(self, y):
        return ["".join(self.cells.get((x, y, z), ".") for x in range(self.size)) for z in reversed(range(self.size))]

    def __str__(self):
        used = set(self.cells.values())
        lines = [f"# {text}" for text in (self.text, self.source) if text]
        lines += [f"{sign} {node}" for sign, node in self.legend.items() if sign in used]
        low, top = self.ground, max(y for _, y, _ in self.cells)
        while low <= top:
            high = low
            while high < top and self.layer(high + 1) == self.layer(low) and self.chances.get(high + 1) == self.chances.get(low):
                high += 1
            heights = "-".join(str(y - self.ground) for y in sorted({low, high}))
            chance = f" chance {self.chances[low]}" if low in self.chances else ""
            lines += ["", f"layer {heights}{chance}", *self.layer(low)]
            low = high + 1
        return "\n".join(lines) + "\n"


def write(drawings, named={}):
    """Those that are named on the command line, or all. A drawing is a function that gives one; some have names apart."""
    script = pathlib.Path(sys.argv[0]).name
    by_name = {draw.__name__: draw for draw in drawings} | named
    names = sys.argv[1:] or list(by_name)
    for name in names:
        if name not in by_name:
            sys.exit(f"tools/{script} draws no {name!r}. It draws: {', '.join(by_name)}")
    for name in names:
        drawing = by_name[name]()
        drawing.source = f"Drawn by `tools/{script} {name}`: change it there."
        path = GAMES / drawing.game / "mods" / f"{drawing.file}.mts"
        path.parent.mkdir(exist_ok=True)
        path.write_text(str(drawing))
