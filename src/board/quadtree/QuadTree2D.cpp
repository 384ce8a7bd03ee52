#include "board/quadtree/QuadTree2D.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Static.h"

namespace {
struct Searches {
    uint32_t last = 0;
};
}  // namespace

bool operator==(const Point& a, const Point& b) {
    if (a.uid || b.uid) return a.uid == b.uid;
    return std::abs(a.x - b.x) < 0.001f && std::abs(a.y - b.y) < 0.001f;
}

bool Rectangle::Contains(const Point& point) const {
    return centerX - width <= point.x && point.x < centerX + width && centerY - height <= point.y &&
           point.y < centerY + height;
}

bool Circle::Contains(const Point& point) const {
    return std::hypot(point.x - CenterX, point.y - CenterY) <= Radius;
}

bool Circle::Intersects(const Rectangle& box) const {
    float x = std::clamp(CenterX, box.centerX - box.width, box.centerX + box.width);
    float y = std::clamp(CenterY, box.centerY - box.height, box.centerY + box.height);
    return Contains({x, y, {}});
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

/// Asks for the side of the middle, not for the children's boundaries: rounding can leave a gap between them.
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

int QuadTree2DVisit::TryFindPoint(Point center, int wanted, std::vector<Point>& found) {
    Circle circle{center.x, center.y, m_startLength};
    m_search = ++Static<Searches>().last;
    m_outside.clear();
    if (m_root.Count() == 0) return 0;
    for (int rings = 1;; ++rings) {
        bool allSearched = true;
        FindPoint(m_root, circle, found, allSearched);
        if (int(found.size()) >= wanted) return rings;
        circle.Radius += m_step;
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
