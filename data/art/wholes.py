"""Figures drawn as one picture each, for the ghost under a finger and the like."""
import animals  # noqa: F401  imported first, since these modules must register their pictures
import tanks  # noqa: F401
import wagons  # noqa: F401
import rigs  # noqa: F401
from kit import put_together

for name in (
    'rig',
    'rig_snow',
    'rig_deep',
    'silo_0',
    'wagon_short_neutral',
    'wagon_long_neutral',
    'mole',
    'mole_diamond',
    'mole_water',
    'mole_dynamite',
):
    put_together('world/' + name)
put_together('people/dowser_searching')
