"""Sounds and music, made from nothing but sums."""


def add_to(package, root):
    pass
