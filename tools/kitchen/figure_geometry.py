"""Points, turns and boxes of figures. Figures count upwards, SVG downwards; angles are clockwise."""
import math


def turned(x, y, degrees):
    """The point turned clockwise, y upwards."""
    r = math.radians(degrees)
    return x * math.cos(r) + y * math.sin(r), -x * math.sin(r) + y * math.cos(r)


def clock(dx, dy):
    """The angle of a direction: 0 down, 90 forward (left), 180 up."""
    return math.degrees(math.atan2(-dx, -dy))


def matrix(a, x, y, sx, sy):
    r = math.radians(a)
    return (math.cos(r) * sx, -math.sin(r) * sx, math.sin(r) * sy, math.cos(r) * sy, x, y)


def times(m, n):
    return (m[0] * n[0] + m[2] * n[1], m[1] * n[0] + m[3] * n[1],
            m[0] * n[2] + m[2] * n[3], m[1] * n[2] + m[3] * n[3],
            m[0] * n[4] + m[2] * n[5] + m[4], m[1] * n[4] + m[3] * n[5] + m[5])


def applied(m, x, y):
    return m[0] * x + m[2] * y + m[4], m[1] * x + m[3] * y + m[5]


def near(angle, to):
    """The same direction as `angle`, written as the number closest to `to`."""
    return angle + 360 * round((to - angle) / 360)


def grown(box, other):
    """The box round both; the first may be none."""
    if box is None:
        return other
    return (min(box[0], other[0]), min(box[1], other[1]), max(box[2], other[2]), max(box[3], other[3]))
