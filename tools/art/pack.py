"""Packs rectangles into pages along a skyline, tallest first."""


def pack(rects, page):
    """rects: (key, w, h). Gives the page sizes and key -> (page, x, y)."""
    skylines, heights, where = [], [], {}
    for key, w, h in sorted(rects, key=lambda r: (-r[2], -r[1], r[0])):
        for i in range(len(skylines) + 1):
            if i == len(skylines):
                skylines.append([(0, 0, page)])
                heights.append(0)
            spot = find(skylines[i], w, h, page)
            if spot:
                x, y = spot
                raise_line(skylines[i], x, y + h, w)
                heights[i] = max(heights[i], y + h)
                where[key] = (i, x, y)
                break
    return [(page, (h + 3) // 4 * 4) for h in heights], where


def find(line, w, h, page):
    best = None
    for i, (x, _, _) in enumerate(line):
        if x + w > page:
            break
        y, j, left = 0, i, w
        while left > 0:
            y = max(y, line[j][1])
            left -= line[j][2]
            j += 1
        if y + h <= page and (best is None or (y, x) < (best[1], best[0])):
            best = (x, y)
    return best


def raise_line(line, x, y, w):
    out = []
    for sx, sy, sw in line:
        if sx < x:
            out.append((sx, sy, min(sw, x - sx)))
        if sx + sw > x + w:
            start = max(sx, x + w)
            out.append((start, sy, sx + sw - start))
    out.append((x, y, w))
    line[:] = sorted(out)
