"""What lives in the sea around the islands: gardens of coral that one sees through the water, and who
swims there."""
import math
import random

from core import picture
from shapes import at, blur, ellipse, group, linear, path, radial, smooth, stroke

from .look import look

WATER = "#2cc3c4"


# ---------- below the water: no outlines, nothing white, and all of it a little blue
@look("sea-garden-1", seed=4, corals=((-96, -14, "fan", "coral"), (-40, -34, "tubes", "tile.purple"), (30, -30, "fan", "pip"),
                                      (104, -6, "brain", "tile.orange"), (-70, 26, "brain", "pip"), (-6, 16, "tubes", "gold"),
                                      (58, 30, "fan", "tile.purple")))
@look("sea-garden-2", seed=9, corals=((-54, -16, "brain", "tile.purple"), (20, -24, "fan", "tile.orange"),
                                      (66, 2, "tubes", "pip"), (-20, 18, "fan", "coral"), (34, 28, "brain", "gold")))
def garden(seed, corals):
    dice = random.Random(seed)
    wide, deep = 1.5 * max(abs(x) for x, *_ in corals) + 20, 66
    rim = [(wide * math.cos(turn) * dice.uniform(.84, 1.08), deep * math.sin(turn) * dice.uniform(.84, 1.08))
           for turn in (i * math.pi / 7 for i in range(14))]
    floor = (path(smooth(rim), "#a8f0dc", opacity=.5, filter=blur(9))
             + at(0, 2, path(smooth(rim), "#e8f7cf", opacity=.5, filter=blur(7)), scale=.8))
    grass = "".join(_seagrass(dice.uniform(-.75, .75) * wide, dice.uniform(-.6, .7) * deep, dice) for _ in range(12))
    grown = "".join(at(x, y, ellipse(8, 3, 34, 13, "#0d6d86", opacity=.4, filter=blur(3)), GROWN[kind](role, dice))
                    for x, y, kind, role in corals)
    fish = "".join(at(dice.uniform(-.6, .6) * wide, dice.uniform(-.7, .5) * deep, _little_fish(role), scale=dice.uniform(.8, 1.1))
                   for role in ("gold.light", "gold.light", "tile.orange.light", "gold.light"))
    ripples = "".join(stroke(f"M{x} {y}q{long * .25} -5 {long * .5} 0t{long * .5} 0", "#ffffff", 3, opacity=.4)
                      for x, y, long in ((dice.uniform(-.8, .4) * wide, dice.uniform(-.8, .8) * deep, dice.uniform(36, 70))
                                         for _ in range(7)))
    return floor + group(grass, grown, fish, opacity=.72) + ripples


def _seagrass(x, y, dice):
    return "".join(stroke(f"M{x + i * 5} {y}q{dice.uniform(-8, 8)} -10 {dice.uniform(-5, 9)} {-dice.uniform(16, 28)}", role, 5)
                   for i, role in enumerate(("#1f9f80", "#35b98a", "#25a884")))


def _fan(role, dice):
    arms = "".join(f"M0 0Q{lean * .2:.0f} {-high * .6:.0f} {lean:.0f} {-high:.0f}"
                   f"M{lean * .4:.0f} {-high * .55:.0f}q{lean * .1 + 7:.0f} -8 {lean * .1 + 9:.0f} -18"
                   for lean, high in ((-27, 32), (-13, 44), (2, 48), (17, 42), (29, 29)))
    return stroke(arms, role + ".dark", 11, transform="translate(2 3)") + stroke(arms, role, 9) + stroke(
        arms, role + ".light", 3, transform="translate(-2 -1)")


def _brain(role, dice):
    folds = "".join(f"M{x} {-4 - 3 * (i % 2)}q3 -9 -1 -16" for i, x in enumerate((-18, -9, 0, 9, 18)))
    return (path("M-30 2C-32 -34 32 -34 30 2Q0 14 -30 2Z", linear(role + ".light", role, role + ".dark"))
            + stroke(folds, role + ".dark", 3.5, opacity=.6))


def _tubes(role, dice):
    return "".join(stroke(f"M{x} 4V{-high}", role + ".dark", 17) + stroke(f"M{x - 1} 2V{-high}", role, 13)
                   + ellipse(x, -high - 1, 8, 4.5, role + ".light") + ellipse(x, -high - 1, 4.5, 2.4, role + ".deep")
                   for x, high in ((-15, 22), (14, 28), (-2, 38), (4, 12)))


GROWN = {"fan": _fan, "brain": _brain, "tubes": _tubes}


def _little_fish(role):
    return path("M-11 0Q-2 -8 9 0Q-2 8 -11 0ZM-8 0L-17 -6V6Z", role)


@picture("island/turtle")
def turtle():
    """A turtle seen from above, as it swims to the left below the water."""
    flippers = ("M-16 -13C-22 -30 -10 -40 4 -44C0 -32 2 -22 4 -14ZM-14 14C-24 26 -16 40 0 42C-4 32 0 22 4 14Z"
                "M26 -10Q38 -20 46 -18Q42 -8 32 -4ZM26 10Q38 20 46 17Q42 8 32 4Z")
    plates = stroke("M-14 -7L2 -10L17 -7M-14 7L2 10L17 7M-14 -7L-20 0L-14 7M2 -10V10M17 -7L24 0L17 7"
                    "M-14 -7L-16 -15M2 -10L3 -18M17 -7L21 -14M-14 7L-16 15M2 10L3 18M17 7L21 14", "#2b7a56", 3, opacity=.8)
    return (at(6, 26, ellipse(0, 0, 40, 17, "#0d6d86", opacity=.3, filter=blur(5)))
            + group(path(flippers, "#63c48a", "#1d7466", 5), ellipse(-35, 0, 12, 9, "#7fd69a", "#1d7466", 5),
                    ellipse(-39, -4, 1.8, 1.8, "#143f48"), ellipse(-39, 4, 1.8, 1.8, "#143f48"),
                    ellipse(3, 0, 29, 20, radial("#d6e27a", "#8fb95a", "#4d9a5c", at=(.4, .3, .8)), "#1d7466", 6), plates,
                    opacity=.86))


@picture("island/dolphin")
def dolphin():
    """A dolphin in the air, on its way to the left."""
    body = ("M-66 10C-60 2 -50 -4 -44 -8C-30 -24 0 -30 26 -18C44 -10 56 4 64 20C78 18 88 24 92 34C80 32 70 34 62 34"
            "C58 42 48 48 38 48C42 40 46 32 50 26C32 14 14 10 -6 12C-24 14 -38 14 -46 12C-54 14 -62 14 -66 10Z")
    return (path(body, linear("#a9dcf6", (.4, "#5fa9dc"), "#3d7fc0"), "#1f4f86", 7)
            + path("M-62 10C-50 8 -38 10 -28 8C-10 4 16 6 40 18C20 12 8 12 -6 13C-24 15 -38 15 -46 13C-54 14 -60 13 -62 10Z",
                   "#eefaff")
            + path("M-2 -26C8 -38 16 -44 26 -44C22 -34 22 -26 26 -17Z", "#5fa9dc", "#1f4f86", 5)
            + path("M-16 8C-14 20 -4 30 8 32C6 22 4 14 2 8Z", "#3d7fc0", "#1f4f86", 5)
            + stroke("M-36 -15C-20 -24 -4 -25 8 -23", "#ffffff", 4, opacity=.7)
            + ellipse(-36, -3, 3.4, 4, "#17284a") + ellipse(-37, -4.4, 1.2, 1.2, "#ffffff")
            + stroke("M-58 8Q-46 9 -38 4", "#1f4f86", 2.5))
