"""What recipes under data/sounds/effects write with: from kit import *"""
import ctypes

try:  # keeps the memory of large arrays for reuse instead of returning it to the system each time
    libc = ctypes.CDLL("libc.so.6")
    libc.mallopt(-4, 0)
    libc.mallopt(-1, 1 << 30)
except OSError:
    pass  # other C libraries lack this setting, which only saves time

from .recipes import sound
from .waves import *
