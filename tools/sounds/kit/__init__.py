"""What recipes under data/sounds/effects write with: from kit import *"""
from .recipes import sound
from .waves import *
