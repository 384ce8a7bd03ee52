#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

/// A picture in memory: rows from the top, four bytes a pixel (red, green, blue, alpha). It may be made and
/// changed on any thread. It is large, so it moves from one owner to the next and is never copied.
class Image {
public:
    Image() = default;
    Image(Image&&) = default;
    Image& operator=(Image&&) = default;
    /// Transparent.
    Image(int width, int height);
    /// Of a PNG or JPEG file's bytes; none when they can't be read, or tell of a longer side: a few bytes can
    /// unfold to gigabytes.
    static std::optional<Image> Decode(std::string_view file, int longestSide = 16384);
    std::string EncodePng() const;
    std::string EncodeJpeg(int quality = 90) const;

    int Width() const { return m_width; }
    int Height() const { return m_height; }
    bool IsEmpty() const { return m_bytes.empty(); }
    uint8_t* Row(int y) { return m_bytes.data() + size_t(y) * m_width * 4; }
    const uint8_t* Row(int y) const { return m_bytes.data() + size_t(y) * m_width * 4; }

    /// What the graphics card wants, made once: colours multiplied by their alpha, and the copies that are
    /// drawn from afar. Loaders do it on their worker, so that nobody waits for it on the main thread.
    void Prepare();
    /// Each half as large as the one before.
    const std::vector<Image>& Copies() const { return m_copies; }

private:
    Image Halved() const;

    int m_width = 0, m_height = 0;
    bool m_isPrepared = false;
    std::vector<uint8_t> m_bytes;
    std::vector<Image> m_copies;
};
