#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

/// A picture in memory: rows from the top, four bytes per pixel (red, green, blue, alpha). It can be made and
/// changed on any thread. As it is large, it is moved from owner to owner, never copied.
class Image {
public:
    Image() = default;
    Image(Image&&) = default;
    Image& operator=(Image&&) = default;
    /// Transparent.
    Image(int width, int height);
    /// From the bytes of a PNG or JPEG file; none if they can't be read, or claim a longer side: a few bytes
    /// can expand to gigabytes.
    static std::optional<Image> Decode(std::string_view file, int longestSide = 16384);
    std::string EncodePng() const;
    std::string EncodeJpeg(int quality = 90) const;

    int Width() const { return m_width; }
    int Height() const { return m_height; }
    bool IsEmpty() const { return m_bytes.empty(); }
    uint8_t* Row(int y) { return m_bytes.data() + size_t(y) * m_width * 4; }
    const uint8_t* Row(int y) const { return m_bytes.data() + size_t(y) * m_width * 4; }

    /// Half as large; each pixel is the mean of four.
    Image Halved() const;

    /// Prepares it once for the graphics card: colours premultiplied with alpha, and the smaller copies for
    /// drawing from afar. Loaders do this on their worker, so that the main thread needn't wait.
    void Prepare();
    /// Each is half as large as the previous one.
    const std::vector<Image>& Copies() const { return m_copies; }

private:
    int m_width = 0, m_height = 0;
    bool m_isPrepared = false;
    std::vector<uint8_t> m_bytes;
    std::vector<Image> m_copies;
};
