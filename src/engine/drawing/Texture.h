#pragma once
#include <memory>

#include "engine/core/Shared.h"

class Image;

/// Pixels on the graphics card. Without a screen, a texture only has its size.
class Texture : public Object {
public:
    /// Works on any thread. Large ones should be made on a worker: the card takes long to find room for them.
    explicit Texture(Image image);
    static Shared<Texture> MakeWhite();  // one pixel
    /// One byte per pixel: the amount of white. Initially empty.
    static Shared<Texture> MakeCoverage(int width, int height);
    ~Texture() override;

    int Width() const { return m_width; }
    int Height() const { return m_height; }
    unsigned Name() const;  // for the graphics library; 0 without a screen
    /// Writes a part of a coverage texture.
    void Write(int x, int y, int width, int height, const void* pixels);

private:
    Texture(int width, int height);
    void Send(const Image& image) const;
    void MakeName(unsigned card) const;

    int m_width, m_height;
    mutable unsigned m_name = 0;
    mutable unsigned m_card = 0;              // the card that it is on
    mutable std::unique_ptr<Image> m_unsent;  // if workers can't reach the card, the first use sends it
};
