#pragma once
#include "engine/core/Shared.h"

class Image;

/// Pixels on the graphics card. Without a screen a texture only knows its size.
class Texture : public Object {
public:
    explicit Texture(Image image);
    /// One byte a pixel: how much of white there is. Empty at first.
    static Shared<Texture> MakeCoverage(int width, int height);
    ~Texture() override;

    int Width() const { return m_width; }
    int Height() const { return m_height; }
    unsigned Name() const { return m_name; }  // for the graphics library; 0 without a screen
    /// Writes a part of a coverage texture.
    void Write(int x, int y, int width, int height, const void* pixels);

private:
    Texture(int width, int height);

    int m_width, m_height;
    unsigned m_name = 0;
    unsigned m_card = 0;  // the one it lives on
};
