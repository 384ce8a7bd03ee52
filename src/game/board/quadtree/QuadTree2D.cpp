#include "board/quadtree/QuadTree2D.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "engine/core/Static.h"
#include "engine/drawing/Image.h"

namespace {
struct Searches {
    uint32_t last = 0;
};
}  // namespace

bool operator==(const Point& a, const Point& b) {
    if (a.uid || b.uid) return a.uid == b.uid;
    return std::abs(a.x - b.x) < 0.001f && std::abs(a.y - b.y) < 0.001f;
}

bool operator==(const Rectangle& a, const Rectangle& b) {
    auto isSame = [](float one, float other) { return std::abs(one - other) < 0.0001f; };
    return isSame(a.centerX, b.centerX) && isSame(a.centerY, b.centerY) && isSame(a.width, b.width) &&
           isSame(a.height, b.height);
}

bool Rectangle::Contains(const Point& point) const {
    return centerX - width <= point.x && point.x < centerX + width && centerY - height <= point.y &&
           point.y < centerY + height;
}

bool Rectangle::Intersects(const Rectangle& other) const {
    return std::abs(centerX - other.centerX) < width + other.width &&
           std::abs(centerY - other.centerY) < height + other.height;
}

std::string Point::ToString() const {
    return fmt::format("({}, {})", x, y);
}
std::string Rectangle::ToString() const {
    return fmt::format("中心点:({}, {}) w: {} h: {}", centerX, centerY, width, height);
}

bool Circle::Contains(const Point& point) const {
    return std::hypot(point.x - CenterX, point.y - CenterY) <= Radius;
}

/// The corner farthest from the middle decides.
bool Circle::Contains(const Rectangle& box) const {
    return std::hypot(std::abs(box.centerX - CenterX) + box.width,
                      std::abs(box.centerY - CenterY) + box.height) <= Radius;
}

bool Circle::Intersects(const Rectangle& box) const {
    float x = std::clamp(CenterX, box.centerX - box.width, box.centerX + box.width);
    float y = std::clamp(CenterY, box.centerY - box.height, box.centerY + box.height);
    return Contains(Point{x, y, {}});
}

void QuadTree2D::Subdivide() {
    float w = m_boundary.width / 2, h = m_boundary.height / 2;
    const Vector2 sides[] = {{w, h}, {-w, h}, {w, -h}, {-w, -h}};  // north-east first
    for (size_t i = 0; i < 4; ++i) {
        Rectangle box{m_boundary.centerX + sides[i].x, m_boundary.centerY + sides[i].y, w, h};
        m_children[i] = std::make_unique<QuadTree2D>(box, m_capacity);
        m_children[i]->m_depth = m_depth + 1;
    }
    for (const Point& point : std::exchange(m_points, {})) Place(point);
}

bool QuadTree2D::Insert(const Point& point) {
    if (!m_boundary.Contains(point)) return false;
    Place(point);
    return true;
}

/// Compares with the middle, not with the children's boundaries: rounding can leave a gap between them.
void QuadTree2D::Place(const Point& point) {
    if (!m_children[0]) {
        if (int(m_points.size()) < m_capacity || m_depth == k_deepest) return m_points.push_back(point);
        Subdivide();
    }
    bool isWest = point.x < m_boundary.centerX, isSouth = point.y < m_boundary.centerY;
    m_children[size_t(isWest + 2 * isSouth)]->Place(point);
}

bool QuadTree2D::Remove(const Point& point) {
    if (!m_children[0]) {
        auto found = std::ranges::find(m_points, point);
        if (found == m_points.end()) return false;
        m_points.erase(found);
        return true;
    }
    return std::ranges::any_of(m_children, [&](auto& child) { return child->Remove(point); });
}

bool QuadTree2D::ContainsPoint(const Point& point) const {
    if (!m_children[0]) return std::ranges::count(m_points, point) > 0;
    return std::ranges::any_of(m_children, [&](auto& child) { return child->ContainsPoint(point); });
}

int QuadTree2D::Count() const {
    int count = int(m_points.size());
    if (m_children[0])
        for (auto& child : m_children) count += child->Count();
    return count;
}

bool QuadTree2D::TryUnDivide() {
    auto isDivided = [](const auto& child) { return bool(child->m_children[0]); };
    if (!m_children[0] || std::ranges::any_of(m_children, isDivided) || Count() > m_capacity) return false;
    for (auto& child : m_children) {
        m_points.insert(m_points.end(), child->m_points.begin(), child->m_points.end());
        child.reset();
    }
    return true;
}

// ---- For developers ----

std::string QuadTree2D::ToString() const {
    return fmt::format("深度:{}, 区域:{}, 容量:{}, 点数:{}", m_depth, m_boundary.ToString(), m_capacity,
                       m_points.size());
}

Image QuadTree2D::Show() const {
    constexpr int k_margin = 2;
    Image image(ToInt(2 * m_boundary.width) + 2 * k_margin, ToInt(2 * m_boundary.height) + 2 * k_margin);
    for (int y = 0; y < image.Height(); ++y)  // white points need a dark background
        for (int x = 0; x < image.Width(); ++x) image.Row(y)[x * 4 + 3] = 255;
    Draw(image, Vector2{m_boundary.centerX - m_boundary.width, m_boundary.centerY - m_boundary.height} -
                    Vector2{k_margin, k_margin});
    return image;
}

void QuadTree2D::Draw(Image& image, Vector2 lowerLeft) const {
    constexpr std::array<uint8_t, 4> k_red{255, 0, 0, 255}, k_green{0, 255, 0, 255}, k_blue{0, 0, 255, 255},
        k_grey{128, 128, 128, 255}, k_white{255, 255, 255, 255};
    auto paint = [&](float worldX, float worldY, const std::array<uint8_t, 4>& color) {
        int x = ToInt(std::floor(worldX - lowerLeft.x)), y = ToInt(std::floor(worldY - lowerLeft.y));
        if (x >= 0 && y >= 0 && x < image.Width() && y < image.Height())
            std::ranges::copy(color, image.Row(image.Height() - 1 - y) + x * 4);
    };
    const Rectangle& box = m_boundary;
    float left = box.centerX - box.width, right = box.centerX + box.width;
    float bottom = box.centerY - box.height, top = box.centerY + box.height;
    for (float x = left; x < right; ++x) {
        paint(x, bottom - 1, k_red);
        paint(x, top, k_green);
    }
    for (float y = bottom; y < top; ++y) {
        paint(left - 1, y, k_blue);
        paint(right, y, k_grey);
    }
    if (m_children[0])
        for (auto& child : m_children) child->Draw(image, lowerLeft);
    for (const Point& point : m_points) paint(point.x, point.y, k_white);
}

// ---- Searches ----

int QuadTree2DVisit::TryFindPoint(Point center, int wanted, std::vector<Point>& found) {
    Circle circle{center.x, center.y, m_startLength};
    m_search = ++Static<Searches>().last;
    m_outside.clear();
    if (m_root.Count() == 0) return 0;
    for (int rings = 1;; ++rings) {
        bool allSearched = true;
        FindPoint(m_root, circle, found, allSearched);
        if (int(found.size()) >= wanted) return rings;
        circle.Radius += std::max(m_step, circle.Radius / 100);  // far away, rounding would swallow a step
        for (size_t i = m_outside.size(); i-- > 0;) {
            if (!circle.Contains(m_outside[i])) continue;
            if (Accepts(m_outside[i])) found.push_back(m_outside[i]);
            m_outside.erase(m_outside.begin() + ptrdiff_t(i));
        }
        if (allSearched && m_outside.empty()) return rings;
    }
}

void QuadTree2DVisit::FindPoint(QuadTree2D& node, const Circle& circle, std::vector<Point>& found,
                                bool& allSearched) {
    if (!circle.Intersects(node.m_boundary)) {
        allSearched = false;
        return;
    }
    if (node.m_children[0]) {
        for (auto& child : node.m_children) FindPoint(*child, circle, found, allSearched);
        return;
    }
    if (node.m_search == m_search) return;
    node.m_search = m_search;
    for (const Point& point : node.m_points) {
        if (!circle.Contains(point))
            m_outside.push_back(point);
        else if (Accepts(point))
            found.push_back(point);
    }
}
