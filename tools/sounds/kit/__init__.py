"""What recipes under data/sounds/effects write with: from kit import *"""
import ctypes

try:  # long waves come and go by the thousand: keep their memory instead of giving it back each time
    libc = ctypes.CDLL("libc.so.6")
    libc.mallopt(-4, 0)
    libc.mallopt(-1, 1 << 30)
except OSError:
    pass  # another C library: only slower

from .recipes import sound
from .waves import *
