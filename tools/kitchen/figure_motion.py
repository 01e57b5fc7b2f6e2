"""Poses over time. What a person would add by hand between two poses is worked out here: limbs that
reach, hair and cloth that lag behind."""
import math

from figure_geometry import applied, clock, matrix, near, times, turned
from package import Fault

RATE = 30
CHANNELS = ("a", "x", "y", "sx", "sy", "o")
REST = {"a": None, "x": 0.0, "y": 0.0, "sx": 1.0, "sy": 1.0, "o": 1.0}


class Rig:
    """Poses over time: bones in their order, joints, reaching limbs and what trails."""

    def __init__(self, source):
        self.source = source
        self.names = self.sorted_names()
        self.index = {name: i for i, name in enumerate(self.names)}
        self.parent = [self.index.get(source.bones[n][0], -1) for n in self.names]
        self.joint = [source.bones[n][1:] for n in self.names]
        self.rest = []
        for i, (x, y) in enumerate(self.joint):
            px, py = self.rest[self.parent[i]] if self.parent[i] >= 0 else (0, 0)
            self.rest.append((px + x, py + y))

    def sorted_names(self):
        """Parents first, though a figure may hang a bone on one that is written later."""
        names, bones = [], self.source.bones

        def add(name):
            if name not in names:
                if bones[name][0]:
                    add(bones[name][0])
                names.append(name)

        for name in bones:
            add(name)
        return names

    def settled(self, pose):
        """Every channel of every bone as numbers. Feet become the places they reach."""
        values = []
        for i, name in enumerate(self.names):
            value = {**REST, "v": "", "o": 0.0 if name in self.source.hidden else 1.0, **pose.get(name, {})}
            if value["a"] is None:
                # As drawn, a bone goes with its parent; feet stay flat.
                value["a"] = self.source.hung.get(name, 0.0)
                if self.parent[i] > 0 and name not in self.source.reaches:
                    value["a"] += values[self.parent[i]]["a"]
            values.append(value)
        for foot, (upper, lower, _) in self.source.reaches.items():
            given = pose.get(foot, {})
            if "x" in given or ("a" not in pose.get(upper, {}) and "a" not in pose.get(lower, {})):
                continue
            x, y = self.places(values)[self.index[foot]]
            rx, ry = self.rest[self.index[foot]]
            values[self.index[foot]].update(x=x - rx, y=y - ry)
        return values

    def places(self, values, solve=False):
        """Where the joints are inside the body; sets the angles of reaching limbs on the way."""
        places = [(0.0, 0.0)] * len(self.names)
        skipped = set(self.source.reaches)

        def place(i):
            p = self.parent[i]
            angle = values[p]["a"] if p > 0 else 0.0
            x, y = self.joint[i]
            if not solve or self.names[i] not in skipped:
                x, y = x + values[i]["x"], y + values[i]["y"]
            x, y = turned(x, y, angle)
            return (places[p][0] + x, places[p][1] + y) if p >= 0 else (x, y)

        for i in range(1, len(self.names)):
            places[i] = place(i)
        if solve:
            for foot, (upper, lower, way) in self.source.reaches.items():
                i = self.index[foot]
                x, y = self.rest[i][0] + values[i]["x"], self.rest[i][1] + values[i]["y"]
                self.reach(values, places, upper, lower, self.joint[i], way, x, y)
            for i in range(1, len(self.names)):
                places[i] = place(i)
            for hand, (upper, lower, way, held, hx, hy) in self.source.grips.items():
                h = self.index[held]
                x, y = turned(hx, hy, values[h]["a"])
                self.reach(values, places, upper, lower, self.joint[self.index[hand]], way,
                           places[h][0] + x, places[h][1] + y)
            for i in range(1, len(self.names)):
                places[i] = place(i)
        return places

    def reach(self, values, places, upper, lower, end, way, x, y):
        """Bends a limb of two bones so that its end comes to (x, y), or as near as it gets."""
        u, l = self.index[upper], self.index[lower]
        dx, dy = x - places[u][0], y - places[u][1]
        first, second = math.hypot(*self.joint[l]), math.hypot(*end)
        far = min(max(math.hypot(dx, dy), abs(first - second) + 0.01), first + second - 0.01)
        bend = math.degrees(math.acos((first ** 2 + far ** 2 - second ** 2) / (2 * first * far)))
        angle = clock(dx, dy) + way * bend
        kx, ky = turned(0, -first, angle)
        tx, ty = turned(0, -far, clock(dx, dy))
        values[u]["a"] = near(angle - clock(*self.joint[l]), values[u]["a"])
        values[l]["a"] = near(clock(tx - kx, ty - ky) - clock(*end), values[u]["a"])

    def locals(self, values):
        """Angles as they stand in the parent, as the engine wants them."""
        out = []
        for i, value in enumerate(values):
            p = self.parent[i]
            angle = value["a"] - (values[p]["a"] if p > 0 else 0)
            offset = (0, 0) if self.names[i] in self.source.reaches else (value["x"], value["y"])
            out.append({"a": angle, "x": self.joint[i][0] + offset[0], "y": self.joint[i][1] + offset[1],
                        "sx": value["sx"], "sy": value["sy"], "v": value["v"],
                        "o": value["o"] * (out[p]["o"] if p >= 0 else 1)})
        px, py = self.source.pivot
        tx, ty = turned(-px, -py, out[0]["a"])
        out[0].update(x=out[0]["x"] + px + tx, y=out[0]["y"] + py + ty)
        return out

    def matrices(self, frame):
        out = []
        for i, v in enumerate(frame):
            own = matrix(v["a"], v["x"], v["y"], v["sx"], v["sy"])
            out.append(times(out[self.parent[i]], own) if self.parent[i] >= 0 else own)
        return out


def attitude(m):
    """How a bone stands in the figure: 1, or -1 when it is mirrored, and the angle it had turned by before."""
    return math.copysign(1, m[0] * m[3] - m[1] * m[2]), math.degrees(math.atan2(-m[1], m[3]))


def push(body, root, x, y, vx, vy):
    """How the back below `root` speeds up cloth that has come into it: outwards, and down rather than over the
    shoulder. What lies on the ground stays there, under whoever lies."""
    side, lean = attitude(body)
    rx, ry = applied(body, root["x"], root["y"])
    bx, by = turned(side, 0, side * lean)
    depth = (rx - x) * bx + (ry - y) * by
    if depth < 0 or y < 8:
        return 0, 0
    px, py = turned(side * 3000 * depth, -3000 * depth, side * lean)
    # It clings, or each stop would throw it up.
    return px - 100 * vx, py - 100 * vy


class Movement:
    """One movement as frames."""

    def __init__(self, rig, name, move):
        self.rig, self.name, self.loop = rig, name, move["loop"]
        self.where = move["where"]
        self.thrusts = move["strike"]
        self.blend = move["blend"] / RATE
        self.events, self.sweeps = sorted(move["events"]), move["sweep"]
        keys = move["keys"]
        if not keys:
            raise Fault(self.where, "no frames")
        self.times = [frame for frame, _ in keys]
        self.length = self.times[-1] + (0 if self.loop else 1)
        if self.length < 1:
            raise Fault(self.where, "a looping movement needs a last key, which is the first again")
        if any(frame >= self.length for frame, _, _ in self.events):
            raise Fault(self.where, "an event after the last frame")
        self.poses = [rig.settled(pose) for _, pose in keys]
        self.curves = [{c: self.curve([pose[i][c] for pose in self.poses]) for c in CHANNELS}
                       for i in range(len(rig.names))]
        self.frames = [rig.locals(self.values(f)) for f in range(self.length)]
        self.trail(move["wind"])

    def curve(self, values):
        """Values with tangents that never swing beyond them; none when nothing changes."""
        if all(v == values[0] for v in values):
            return values[0]
        times, n = self.times, len(values)
        slopes = [(values[k + 1] - values[k]) / (times[k + 1] - times[k]) for k in range(n - 1)]

        def tangent(before, after):
            return 0.0 if before * after <= 0 else 2 * before * after / (before + after)

        inner = [tangent(slopes[k - 1], slopes[k]) for k in range(1, n - 1)]
        ends = tangent(slopes[-1], slopes[0]) if self.loop else 0.0
        return values, [ends] + inner + [ends]

    def at(self, curve, time):
        if not isinstance(curve, tuple):
            return curve
        values, tangents = curve
        times = self.times
        time = time % times[-1] if self.loop else min(max(time, 0), times[-1])
        k = max(i for i in range(len(times)) if times[i] <= time)
        if k == len(times) - 1:
            return values[-1]
        span = times[k + 1] - times[k]
        t = (time - times[k]) / span
        return ((1 + 2 * t) * (1 - t) ** 2 * values[k] + t * (1 - t) ** 2 * span * tangents[k]
                + t * t * (3 - 2 * t) * values[k + 1] + t * t * (t - 1) * span * tangents[k + 1])

    def values(self, time):
        out, late = [], []
        for i, name in enumerate(self.rig.names):
            parent = self.rig.parent[i]
            late.append(self.rig.source.late.get(name, late[parent] if parent >= 0 else 0))
            when = time - late[i]
            value = {c: self.at(self.curves[i][c], when) for c in CHANNELS}
            value["v"] = self.poses[max(k for k in range(len(self.times)) if self.times[k] <= time)][i]["v"]
            out.append(value)
        self.rig.places(out, solve=True)
        return out

    def trail(self, wind):
        """Hair and cloth as small weights on strings that want to hang as drawn."""
        rig, trails = self.rig, self.rig.source.trails
        if not trails:
            return
        steps, dt = 4, 1 / RATE / 4
        tips = {}
        order = [i for i, n in enumerate(rig.names) if n in trails]
        # For what hangs on a back, the bone where it begins.
        backs = {}
        for i in order:
            backs[i] = backs.get(rig.parent[i], i if rig.names[i] in rig.source.behind else None)

        def advance(frame, time):
            gust = wind * (1 + 0.5 * math.sin(time / self.length * 2 * math.pi))
            matrices = rig.matrices(frame)
            for i in order:
                length, stiffness, damping, weight = trails[rig.names[i]]
                parent = matrices[rig.parent[i]]
                jx, jy = applied(parent, frame[i]["x"], frame[i]["y"])
                side, lean = attitude(parent)
                rx, ry = turned(0, -length, side * (lean + rig.source.hung.get(rig.names[i], 0)))
                back = backs[i]
                x, y, vx, vy = tips.get(i, (jx + rx, jy + ry, 0.0, 0.0))
                for _ in range(steps):
                    ax = stiffness * (jx + rx - x) - damping * vx + gust
                    ay = stiffness * (jy + ry - y) - damping * vy - 700 * weight
                    if back is not None:
                        px, py = push(matrices[rig.parent[back]], frame[back], x, y, vx, vy)
                        ax, ay = ax + px, ay + py
                    nx, ny = x + (vx + ax * dt) * dt, max(y + (vy + ay * dt) * dt, 7.0)
                    far = math.hypot(nx - jx, ny - jy) or 1.0
                    nx, ny = jx + (nx - jx) * length / far, jy + (ny - jy) * length / far
                    vx, vy = (nx - x) / dt, (ny - y) / dt
                    speed = math.hypot(vx, vy)
                    if speed > 900:
                        vx, vy = vx * 900 / speed, vy * 900 / speed
                    x, y = nx, ny
                tips[i] = (x, y, vx, vy)
                frame[i]["a"] = near(side * clock(x - jx, y - jy) - lean, 0)
                matrices[i] = times(parent, matrix(frame[i]["a"], frame[i]["x"], frame[i]["y"],
                                                   frame[i]["sx"], frame[i]["sy"]))
                for j in range(i + 1, len(matrices)):
                    if rig.parent[j] == i:
                        v = frame[j]
                        matrices[j] = times(matrices[i], matrix(v["a"], v["x"], v["y"], v["sx"], v["sy"]))

        # A loop is run until it meets itself; anything else starts from rest.
        lead = self.frames * (1 + 90 // self.length) if self.loop else [self.frames[0]] * 40
        for time, frame in enumerate(lead):
            advance(frame, time if self.loop else 0)
        for time, frame in enumerate(self.frames):
            advance(frame, time)
