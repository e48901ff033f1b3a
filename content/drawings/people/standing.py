"""Whole figures, for where nobody moves a limb."""
from core import picture

from .puppet import Pose


@picture("people/{who}-standing", who=("derov", "otto"), view=("front",))
@picture("people/{who}-standing-back", who=("derov", "otto"), view=("back",))
def standing(who, view):
    return Pose(who, "stand", view).drawn()
