#!/usr/bin/env python3
"""Writes assets/figures/Worker.glb, a skinned figure of 1.75 m with its poses, and its thumbnail Worker.png.

Both files are checked in; run this after changing the figure. The axes are glTF's: the figure faces +z, and its left
is +x. The order of PARTS is that of the materials, and the order of POSES that of the dropdown, in Worker.xml.
"""
import json
import math
import pathlib
import struct
import zlib

FOLDER = pathlib.Path(__file__).resolve().parent.parent / "assets/figures"
SIDES = 16

# name: parent, position at rest
JOINTS = {"Hips": (None, (0, .95, 0)), "Spine": ("Hips", (0, 1.06, 0)), "Chest": ("Spine", (0, 1.25, 0)),
          "Head": ("Chest", (0, 1.52, 0))}
for side, s in (("Left", 1), ("Right", -1)):
    JOINTS.update({
        f"{side} upper arm": ("Chest", (s * .195, 1.42, 0)),
        f"{side} forearm": (f"{side} upper arm", (s * .235, 1.12, 0)),
        f"{side} hand": (f"{side} forearm", (s * .25, .86, 0)),
        f"{side} thigh": ("Hips", (s * .09, .92, 0)),
        f"{side} shin": (f"{side} thigh", (s * .1, .5, 0)),
        f"{side} foot": (f"{side} shin", (s * .1, .08, 0))})
NAMES = list(JOINTS)
PARTS = {"jacket": (235, 120, 25), "trousers": (45, 65, 105), "skin": (205, 165, 135), "boots": (40, 40, 42),
         "helmet": (240, 240, 235)}
vertices = {part: [] for part in PARTS}  # position, normal, joints
triangles = {part: [] for part in PARTS}


def minus(a, b):
    return [p - q for p, q in zip(a, b)]


def cross(a, b):
    return [a[1] * b[2] - a[2] * b[1], a[2] * b[0] - a[0] * b[2], a[0] * b[1] - a[1] * b[0]]


def unit(a):
    length = math.hypot(*a) or 1
    return [p / length for p in a]


def loft(part, rings):
    """A closed body through level ellipses, from the bottom up: x, y, z, half width, half depth, joints."""
    rings = [(*rings[0][:3], 0, 0, *rings[0][5:]), *rings, (*rings[-1][:3], 0, 0, *rings[-1][5:])]
    grid = [[(x + w * math.sin(2 * math.pi * k / SIDES), y, z + d * math.cos(2 * math.pi * k / SIDES))
             for k in range(SIDES)] for x, y, z, w, d, *_ in rings]
    first, last = len(vertices[part]), len(grid) - 1
    for i, ring in enumerate(grid):
        for k, point in enumerate(ring):
            normal = (0, -1, 0) if i == 0 else (0, 1, 0) if i == last else unit(
                cross(minus(ring[(k + 1) % SIDES], ring[k - 1]), minus(grid[i + 1][k], grid[i - 1][k])))
            vertices[part].append((point, normal, [NAMES.index(name) for name in rings[i][5:]]))
            if i < last:
                a, b = first + i * SIDES + k, first + i * SIDES + (k + 1) % SIDES
                triangles[part] += [(a, b, b + SIDES), (a, b + SIDES, a + SIDES)]


loft("trousers", [(0, .82, 0, .1, .07, "Hips"), (0, .87, -.005, .165, .11, "Hips"), (0, .95, -.005, .172, .115, "Hips"),
                  (0, 1.02, 0, .155, .105, "Hips")])
loft("jacket", [(0, .98, 0, .172, .12, "Hips"), (0, 1.06, 0, .162, .115, "Hips", "Spine"),
                (0, 1.15, 0, .162, .115, "Spine"), (0, 1.25, .005, .172, .122, "Spine", "Chest"),
                (0, 1.34, .005, .182, .122, "Chest"), (0, 1.42, 0, .19, .1, "Chest"),
                (0, 1.465, -.005, .15, .075, "Chest"), (0, 1.5, -.005, .065, .06, "Chest")])
loft("skin", [(0, 1.48, 0, .05, .052, "Chest"), (0, 1.525, .003, .048, .052, "Chest", "Head"),
              (0, 1.54, .02, .054, .074, "Head"), (0, 1.58, .015, .069, .088, "Head"),
              (0, 1.63, .008, .077, .096, "Head"), (0, 1.69, .005, .072, .09, "Head")])
loft("skin", [(0, 1.59, .102, .016, .016, "Head"), (0, 1.6, .103, .015, .02, "Head"), (0, 1.64, .098, .007, .007, "Head")])
for x in (-.031, .031):  # the eyes
    loft("boots", [(x, 1.629, .094, .004, .003, "Head"), (x, 1.635, .094, .011, .005, "Head"),
                   (x, 1.641, .094, .004, .003, "Head")])
loft("helmet", [(0, 1.66, .022, .098, .135, "Head"), (0, 1.668, .022, .098, .135, "Head"),
                (0, 1.673, .005, .088, .106, "Head"), (0, 1.705, .005, .08, .098, "Head"),
                (0, 1.735, .005, .056, .07, "Head"), (0, 1.75, .005, .02, .028, "Head")])
for side, s in (("Left", 1), ("Right", -1)):
    arm, forearm, hand, thigh, shin, foot = (
        f"{side} {name}" for name in ("upper arm", "forearm", "hand", "thigh", "shin", "foot"))
    loft("jacket", [(s * .25, .88, 0, .033, .036, forearm), (s * .243, 1.04, 0, .045, .047, forearm),
                    (s * .235, 1.12, 0, .046, .05, forearm, arm), (s * .226, 1.2, 0, .05, .054, arm),
                    (s * .205, 1.37, 0, .056, .062, arm), (s * .195, 1.43, 0, .052, .058, arm),
                    (s * .185, 1.465, 0, .028, .034, arm)])
    loft("skin", [(s * .245, .69, .004, .007, .02, hand), (s * .25, .73, .002, .013, .038, hand),
                  (s * .252, .8, 0, .019, .043, hand), (s * .25, .86, 0, .02, .028, hand, forearm),
                  (s * .25, .9, 0, .022, .028, forearm)])
    loft("skin", [(s * .24, .76, .062, .007, .008, hand), (s * .243, .79, .052, .011, .013, hand),
                  (s * .248, .845, .018, .013, .016, hand)])
    loft("trousers", [(s * .1, .11, 0, .05, .055, shin), (s * .1, .33, -.008, .06, .066, shin),
                      (s * .1, .43, 0, .06, .064, shin), (s * .1, .5, .005, .062, .07, shin, thigh),
                      (s * .098, .58, .004, .068, .074, thigh), (s * .092, .8, 0, .086, .096, thigh),
                      (s * .088, .91, 0, .086, .1, thigh, "Hips"), (s * .08, .98, 0, .06, .07, "Hips")])
    loft("boots", [(s * .1, 0, .055, .052, .14, foot), (s * .1, .03, .055, .054, .142, foot),
                   (s * .1, .065, .045, .049, .125, foot), (s * .1, .095, .008, .046, .072, foot),
                   (s * .1, .15, 0, .044, .05, foot, shin)])


def both(angles):
    return {f"{side} {name}": value for name, value in angles.items() for side in ("Left", "Right")}


# Degrees about x: negative swings a hanging limb forward, positive bends the back forward. Each pose is lowered until it
# stands on the floor.
POSES = {
    "Standing": {},
    "Walking": {"Left thigh": -24, "Left shin": 8, "Left foot": 4, "Right thigh": 12, "Right shin": 20, "Right foot": -8,
                "Left upper arm": 20, "Left forearm": -12, "Right upper arm": -22, "Right forearm": -28},
    "Sitting": both({"thigh": -88, "shin": 88, "upper arm": -15, "forearm": -62}),
    "Kneeling": {"Left thigh": -92, "Left shin": 92, "Right thigh": 4, "Right shin": 104, "Right foot": -20, "Spine": 8,
                 **both({"upper arm": -30, "forearm": -55})},
    "Bending": {"Hips": 35, "Spine": 18, "Chest": 12, "Head": -20,
                **both({"thigh": -62, "shin": 38, "foot": -11, "upper arm": -72, "forearm": -15})},
    "Carrying": {"Spine": -3, **both({"upper arm": -14, "forearm": -76})},
    "Reaching forward": {"Spine": 6, "Right upper arm": -92, "Right forearm": -4},
    "Reaching up": {"Head": -22, **both({"upper arm": -160, "forearm": -10})},
}


def posed(point, joint, pose):
    x, y, z = point
    while joint:
        parent, (_, pivot_y, pivot_z) = JOINTS[joint]
        angle = math.radians(pose.get(joint, 0))
        dy, dz = y - pivot_y, z - pivot_z
        y, z = pivot_y + dy * math.cos(angle) - dz * math.sin(angle), pivot_z + dy * math.sin(angle) + dz * math.cos(angle)
        joint = parent
    return x, y, z


def write_glb():
    data, views, accessors = bytearray(), [], []

    def add(rows, kind, code="f", limits=False):
        block = b"".join(struct.pack(f"<{len(row)}{code}", *row) for row in rows)
        views.append({"buffer": 0, "byteOffset": len(data), "byteLength": len(block)})
        data.extend(block + bytes(-len(block) % 4))
        accessors.append({"bufferView": len(views) - 1, "componentType": {"f": 5126, "H": 5123}[code], "type": kind,
                          "count": len(rows)})
        if limits:
            accessors[-1].update(min=list(map(min, zip(*rows))), max=list(map(max, zip(*rows))))
        return len(accessors) - 1

    primitives = [{"indices": add([(i,) for corners in triangles[part] for i in corners], "SCALAR", "H"), "attributes": {
        "POSITION": add([v[0] for v in vertices[part]], "VEC3", limits=True),
        "NORMAL": add([v[1] for v in vertices[part]], "VEC3"),
        "JOINTS_0": add([(v[2] + [0] * 3)[:4] for v in vertices[part]], "VEC4", "H"),
        "WEIGHTS_0": add([([1 / len(v[2])] * len(v[2]) + [0] * 3)[:4] for v in vertices[part]], "VEC4")}} for part in PARTS]
    nodes = []
    for name, (parent, place) in JOINTS.items():
        nodes.append({"name": name, "translation": minus(place, JOINTS[parent][1]) if parent else place})
        if parent:
            nodes[NAMES.index(parent)].setdefault("children", []).append(len(nodes) - 1)
    binds = add([(1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, -x, -y, -z, 1) for _, (x, y, z) in JOINTS.values()], "MAT4")

    time, animations = add([(0,)], "SCALAR", limits=True), []
    for name, pose in POSES.items():
        lowest = min(posed(v[0], NAMES[v[2][0]], pose)[1] for part in PARTS for v in vertices[part])
        keys = [("Hips", "translation", add([minus(JOINTS["Hips"][1], (0, lowest, 0))], "VEC3"))]
        for joint, degrees in pose.items():
            half = math.radians(degrees) / 2
            keys.append((joint, "rotation", add([(math.sin(half), 0, 0, math.cos(half))], "VEC4")))
        animations.append({"name": name, "samplers": [{"input": time, "output": key[2]} for key in keys], "channels": [
            {"sampler": i, "target": {"node": NAMES.index(key[0]), "path": key[1]}} for i, key in enumerate(keys)]})

    text = json.dumps({
        "asset": {"version": "2.0"}, "scene": 0, "scenes": [{"nodes": [0, len(nodes)]}],
        "nodes": nodes + [{"name": "Worker", "mesh": 0, "skin": 0}], "meshes": [{"primitives": primitives}],
        "skins": [{"joints": list(range(len(nodes))), "inverseBindMatrices": binds}], "animations": animations,
        "accessors": accessors, "bufferViews": views, "buffers": [{"byteLength": len(data)}]}).encode()
    text += b" " * (-len(text) % 4)
    body = struct.pack("<I4s", len(text), b"JSON") + text + struct.pack("<I4s", len(data), b"BIN\0") + data
    (FOLDER / "Worker.glb").write_bytes(struct.pack("<4sII", b"glTF", 2, 12 + len(body)) + body)


def write_thumbnail(size=256, samples=3):
    side, pixels = size * samples, {}  # by x and y: depth and colour

    def turned(p):
        return p[0] * .8 + p[2] * .6, p[1], p[2] * .8 - p[0] * .6

    for part, colour in PARTS.items():
        points = []
        for position, normal, joints in vertices[part]:
            x, y, z = turned(posed(position, NAMES[joints[0]], POSES["Walking"]))
            nx, ny, nz = turned(normal)
            points.append((side * (.5 + x / 1.9), side * (.97 - y / 1.9), z, .55 + .45 * max(0, -.4 * nx + .5 * ny + .77 * nz)))
        for a, b, c in ([points[i] for i in corners] for corners in triangles[part]):
            area = (b[0] - a[0]) * (c[1] - a[1]) - (b[1] - a[1]) * (c[0] - a[0])
            if area > -1e-9:
                continue
            for y in range(int(min(a[1], b[1], c[1])), int(max(a[1], b[1], c[1])) + 1):
                for x in range(int(min(a[0], b[0], c[0])), int(max(a[0], b[0], c[0])) + 1):
                    u = ((b[0] - x) * (c[1] - y) - (b[1] - y) * (c[0] - x)) / area
                    v = ((c[0] - x) * (a[1] - y) - (c[1] - y) * (a[0] - x)) / area
                    depth, light = (u * a[k] + v * b[k] + (1 - u - v) * c[k] for k in (2, 3))
                    if min(u, v, 1 - u - v) >= 0 and depth > pixels.get((x, y), (-9,))[0]:
                        pixels[x, y] = depth, [channel * light for channel in colour]

    rows = bytearray()
    for y in range(size):
        rows.append(0)
        for x in range(size):
            cell = ((x * samples + i, y * samples + k) for i in range(samples) for k in range(samples))
            hits = [pixels[at][1] for at in cell if at in pixels]
            rows += bytes([int(sum(c) / len(hits)) for c in zip(*hits)] + [255 * len(hits) // samples ** 2] if hits else 4)
    chunks = (b"IHDR" + struct.pack(">IIBBBBB", size, size, 8, 6, 0, 0, 0), b"IDAT" + zlib.compress(rows, 9), b"IEND")
    (FOLDER / "Worker.png").write_bytes(b"\x89PNG\r\n\x1a\n" + b"".join(
        struct.pack(">I", len(chunk) - 4) + chunk + struct.pack(">I", zlib.crc32(chunk)) for chunk in chunks))


write_glb()
write_thumbnail()
