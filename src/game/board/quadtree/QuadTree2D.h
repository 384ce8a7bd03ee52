#pragma once
#include <array>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Callback.h"
#include "engine/core/MathTypes.h"

class Image;

/// A place in a quadtree. If it has an identifier, it is found by that, whatever its coordinates.
struct Point {
    float x = 0, y = 0;
    std::optional<int> uid;

    /// Made from a cell's indices, 0 to 255 each.
    static int UidOf(int xIndex, int yIndex) { return (xIndex & 0xff) << 24 | (yIndex & 0xff) << 16; }
    int UidX() const { return uid.value_or(0) >> 24 & 0xff; }
    int UidY() const { return uid.value_or(0) >> 16 & 0xff; }
    std::string ToString() const;
    friend bool operator==(const Point& a, const Point& b);
};

/// A box, given by its middle and half its size. Its right and upper edges belong to its neighbours.
struct Rectangle {
    float centerX = 0, centerY = 0, width = 0, height = 0;
    bool Contains(const Point& point) const;
    /// Boxes that only touch don't.
    bool Intersects(const Rectangle& other) const;
    std::string ToString() const;
    friend bool operator==(const Rectangle& a, const Rectangle& b);
};

struct Circle {
    float CenterX = 0, CenterY = 0, Radius = 0;
    bool Contains(const Point& point) const;
    bool Contains(const Rectangle& box) const;  // all of it
    bool Intersects(const Rectangle& box) const;
};

/// Points sorted by place, so that nearby ones are found without checking them all.
class QuadTree2D {
public:
    QuadTree2D(Rectangle boundary, int capacity) : m_boundary(boundary), m_capacity(capacity) {}

    /// False for a point outside the tree.
    bool Insert(const Point& point);
    bool Remove(const Point& point);
    bool ContainsPoint(const Point& point) const;
    int Count() const;
    const Rectangle& Boundary() const { return m_boundary; }
    /// Takes back the points of its four children. False unless these are leaves with few enough points.
    bool TryUnDivide();
    std::string ToString() const;
    /// For developers: draws each box with its points, one pixel per world unit.
    Image Show() const;

private:
    friend class QuadTree2DVisit;
    static constexpr int k_deepest = 16;  // here one leaf takes any number of points

    void Subdivide();
    void Place(const Point& point);
    void Draw(Image& image, Vector2 lowerLeft) const;

    Rectangle m_boundary;
    int m_capacity;
    int m_depth = 0;
    std::vector<Point> m_points;  // if it is a leaf
    std::array<std::unique_ptr<QuadTree2D>, 4> m_children;
    uint32_t m_search = 0;  // the last search that visited this leaf
};

/// A search that starts near its centre and widens until enough is found. The result isn't sorted.
class QuadTree2DVisit {
public:
    explicit QuadTree2DVisit(QuadTree2D& root) : m_root(root) {}
    /// Points that fail the test are never found.
    void SetPointFilter(Callback<bool(const Point&)> filter) { m_filter = std::move(filter); }
    void SetSearchParmas(float startLength, float step) {
        m_startLength = startLength;
        m_step = step;
    }
    /// Appends to the list until it holds `wanted` points. Returns the number of rings searched.
    int TryFindPoint(Point center, int wanted, std::vector<Point>& found);

private:
    void FindPoint(QuadTree2D& node, const Circle& circle, std::vector<Point>& found, bool& allSearched);
    bool Accepts(const Point& point) const { return !m_filter || m_filter(point); }

    QuadTree2D& m_root;
    Callback<bool(const Point&)> m_filter;
    std::vector<Point> m_outside;  // found, but farther away than the rings so far
    float m_startLength = 10, m_step = 10;
    uint32_t m_search = 0;
};
