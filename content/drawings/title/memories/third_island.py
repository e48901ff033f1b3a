"""What offers for the third island show, where the story opens no picture: the goat, and thirty trees."""
from core import picture
from island2.look import lemon
from shapes import at, linear, path, rect, stroke

from ..things import drawn
from .paper import ink, sheet
from .photographs import photograph, tape
from .ship_blueprints import pencil
from .torn_page import handwriting, ruling


@picture("memories/offer-goat")
def goat_with_letter():
    """The goat with a letter, ankle-deep in water that mirrors the sky."""
    sky = rect(-230, -180, 460, 200, 0, linear("#8fd6f0", "#d6f3f4", "#fff6dc"))
    water = rect(-230, -14, 460, 200, 0, linear("#fff0dc", "#bfe9ee", "#7cc9de"))
    shine = stroke("M-180 20h90M20 8h120M-60 108h150M-190 128h70M120 60h60", "#ffffff", 4, opacity=.75)
    cones = "".join(at(x, y, drawn(f"island3/salt-cone-{look}"), scale=size)
                    for x, y, size, look in ((-150, 4, .8, 2), (-92, 14, 1, 1), (176, 8, .9, 3)))
    birds = at(-164, 104, drawn("island3/flamingo-1"), scale=.94) + at(150, 50, drawn("island3/flamingo-1"), scale=.6)
    photo = photograph(sky, water, shine, cones, birds, at(6, 126, drawn("island3/goat"), scale=1.36))
    return at(0, 0, photo, turn=-3) + tape(-190, -142, -42) + tape(196, -146, 40)


@picture("memories/offer-trees")
def thirty_trees():
    """Thirty trees in rows, with a ring around their lemons."""
    rows = "".join(tree(-92 + k % 6 * 40, -96 + k // 6 * 43) for k in range(30))
    ring = ink("M22 46C24 16 74 12 80 42C84 76 28 86 22 50C20 34 40 20 60 22", 4.4, "#d8323e")
    page = sheet("M-150 -164Q0 -170 150 -160L146 142Q0 150 -152 140Z", ("#fffaf0", "#fbeccd", "#ecd0a0"), ruling(),
                 rows, handwriting(-96, 122, 110), lemon(51, 48, 1.5), ring)
    return at(0, 0, page, scale=1.04, turn=4) + at(26, 4, pencil(), scale=.8)


def tree(x, y):
    crown = "M0 0c-16 -4 -14 -27 2 -27c4 -13 24 -9 22 4c13 6 6 25 -8 23Z"
    return at(x, y, path(crown, "#7fbf62", opacity=.85), ink(crown + "M8 0v14", 2.6), scale=.86)
