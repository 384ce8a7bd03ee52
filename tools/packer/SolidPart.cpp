#include "SolidPart.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/drawing/Image.h"

namespace {
using Shape = std::vector<Vector2>;  // convex

constexpr size_t k_mostCorners = 8;
constexpr int k_mostRounds = 4;
constexpr float k_right = std::numbers::pi_v<float> / 2;  // a right angle

float Cross(Vector2 a, Vector2 b) {
    return a.x * b.y - a.y * b.x;
}
float Dot(Vector2 a, Vector2 b) {
    return a.x * b.x + a.y * b.y;
}
Vector2 Turned(Vector2 way, float angle) {
    float cosine = std::cos(angle), sine = std::sin(angle);
    return {way.x * cosine - way.y * sine, way.x * sine + way.y * cosine};
}

/// Something of a texel that isn't solid is mixed into whatever is drawn from this rectangle around it.
struct Hole {
    Vector2 middle, reach;

    /// Returns where it begins along a direction.
    float Start(Vector2 way) const {
        return Dot(middle, way) - std::abs(way.x) * reach.x - std::abs(way.y) * reach.y;
    }
};

bool IsSolid(const Image& image, int x, int y) {
    return x >= 0 && y >= 0 && x < image.Width() && y < image.Height() && image.Row(y)[x * 4 + 3] == 255;
}

/// Whether there is a solid pixel where a copy of the atlas has that texel.
bool HasSolid(const Image& atlas, int x, int y, Vector2 texel) {
    for (int row = int(float(y) * texel.y); float(row) < float(y + 1) * texel.y; ++row)
        for (int column = int(float(x) * texel.x); float(column) < float(x + 1) * texel.x; ++column)
            if (IsSolid(atlas, column, row)) return true;
    return false;
}

/// Adds the holes that are in or next to something solid in the atlas or one of its copies.
void AddHoles(std::vector<Hole>& holes, const Image& atlas, const Image& copy, Rect picture) {
    Vector2 texel{float(atlas.Width()) / float(copy.Width()), float(atlas.Height()) / float(copy.Height())};
    constexpr float k_margin = 1.1f;  // the card rounds positions, and the packer rounds corners
    int left = int(picture.x / texel.x) - 1, right = int((picture.x + picture.width) / texel.x) + 1;
    int top = int(picture.y / texel.y) - 1, bottom = int((picture.y + picture.height) / texel.y) + 1;
    for (int y = top; y <= bottom; ++y)
        for (int x = left; x <= right; ++x)
            if (!IsSolid(copy, x, y) &&
                (IsSolid(copy, x - 1, y) || IsSolid(copy, x + 1, y) || IsSolid(copy, x, y - 1) ||
                 IsSolid(copy, x, y + 1) || HasSolid(atlas, x, y, texel)))
                holes.push_back(
                    {{(float(x) + 0.5f) * texel.x - picture.x, (float(y) + 0.5f) * texel.y - picture.y},
                     texel * k_margin});
}

/// Returns some of the picture's solid pixels, evenly spread.
std::vector<Vector2> SampleOf(const Image& atlas, Rect picture) {
    constexpr float k_most = 2000;
    std::vector<Vector2> sample;
    int step = std::max(1, int(std::sqrt(picture.width * picture.height / k_most)));
    for (int y = step / 2; y < int(picture.height); y += step)
        for (int x = step / 2; x < int(picture.width); x += step)
            if (IsSolid(atlas, int(picture.x) + x, int(picture.y) + y))
                sample.push_back({float(x) + 0.5f, float(y) + 0.5f});
    return sample;
}

/// Returns the part of a shape up to a distance along a direction.
Shape Cut(const Shape& shape, Vector2 way, float most) {
    Shape rest;
    for (size_t i = 0; i < shape.size(); ++i) {
        Vector2 from = shape[i], to = shape[(i + 1) % shape.size()];
        float a = most - Dot(from, way), b = most - Dot(to, way);
        if (a >= 0) rest.push_back(from);
        if ((a >= 0) != (b >= 0)) rest.push_back(from + (to - from) * (a / (a - b)));
    }
    return rest;
}

/// Cuts all holes off the frame, the nearest first, each in the direction that loses the least.
Shape CutHoles(Vector2 middle, Shape shape, std::vector<Hole> holes, std::vector<Vector2> sample,
               bool isRectangle) {
    std::ranges::sort(holes, {}, [&](const Hole& hole) { return (hole.middle - middle).SquaredLength(); });
    while (!holes.empty()) {
        const Hole nearest = holes[0];
        Vector2 outwards = nearest.middle - middle, best;
        float leastLoss = INFINITY;
        auto attempt = [&](float each) {
            Vector2 way = Turned(isRectangle ? Vector2{1, 0} : outwards / outwards.Length(), each);
            float most = nearest.Start(way);
            if (!(most > Dot(middle, way))) return;
            float loss = 0;
            for (Vector2 point : sample) loss += Dot(point, way) > most;
            if (loss >= leastLoss) return;
            leastLoss = loss;
            best = way;
        };
        if (isRectangle) {
            for (int side = 0; side < 4; ++side) attempt(float(side) * k_right);
        } else {
            constexpr int k_steps = 16;  // to each side
            for (int i = -k_steps; i <= k_steps; ++i) attempt(float(i) * k_right / (k_steps + 1));
        }
        if (leastLoss == INFINITY) return {};
        float most = nearest.Start(best);
        shape = Cut(shape, best, most);
        std::erase_if(sample, [&](Vector2 point) { return Dot(point, best) > most; });
        std::erase_if(holes, [&](const Hole& hole) { return hole.Start(best) >= most; });
    }
    return shape;
}

float AreaOf(const Shape& shape) {
    float area = 0;
    for (size_t i = 1; i + 1 < shape.size(); ++i)
        area += Cross(shape[i] - shape[0], shape[i + 1] - shape[0]) / 2;
    return std::abs(area);
}

/// Drops the corners that matter least: all that hardly matter, and those beyond the limit.
void Simplify(Shape& shape) {
    constexpr float k_leastShare = 0.005f;  // of the area
    while (shape.size() > 3) {
        auto loss = [&](size_t i) {
            Vector2 last = shape[(i + shape.size() - 1) % shape.size()], next = shape[(i + 1) % shape.size()];
            return std::abs(Cross(shape[i] - last, next - last)) / 2;
        };
        size_t least = 0;
        for (size_t i = 1; i < shape.size(); ++i)
            if (loss(i) < loss(least)) least = i;
        if (shape.size() <= k_mostCorners && loss(least) > k_leastShare * AreaOf(shape)) break;
        shape.erase(shape.begin() + ptrdiff_t(least));
    }
}

Vector2 MiddleOf(const Shape& shape) {
    Vector2 sum;
    for (Vector2 corner : shape) sum += corner;
    return sum / float(shape.size());
}

/// Returns one of the points that are farthest from all holes.
Vector2 Deepest(const std::vector<Vector2>& points, const std::vector<Hole>& holes) {
    constexpr size_t k_tries = 200;
    Vector2 deepest;
    float most = 0;
    for (size_t i = 0; i < points.size(); i += points.size() / k_tries + 1) {
        float depth = INFINITY;
        for (const Hole& hole : holes) depth = std::min(depth, (hole.middle - points[i]).SquaredLength());
        if (depth <= most) continue;
        most = depth;
        deepest = points[i];
    }
    return deepest;
}
}  // namespace

std::vector<Vector2> SolidPart(const Image& atlas, size_t copies, Rect picture, bool isRectangle) {
    std::vector<Vector2> sample = SampleOf(atlas, picture);
    if (sample.empty()) return {};
    std::vector<Hole> holes;
    AddHoles(holes, atlas, atlas, picture);
    for (size_t i = 0; i < copies; ++i) AddHoles(holes, atlas, atlas.Copies()[i], picture);
    Shape frame{{0, 0}, {picture.width, 0}, {picture.width, picture.height}, {0, picture.height}}, best;
    float bestArea = 0;
    Vector2 middle = Deepest(sample, holes);
    for (int round = 0; round < k_mostRounds; ++round) {
        Shape shape = CutHoles(middle, frame, holes, sample, isRectangle);
        Simplify(shape);
        float area = AreaOf(shape);
        if (area <= bestArea) break;
        bestArea = area;
        best = shape;
        middle = MiddleOf(best);
    }
    return best;
}
