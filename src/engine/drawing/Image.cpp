#include "engine/drawing/Image.h"

#include <SDL_image.h>
#include <spng.h>

#include <algorithm>
#include <cstring>
#include <memory>

#include "engine/core/Errors.h"

namespace {
struct FreeSurface {
    void operator()(SDL_Surface* surface) const { SDL_FreeSurface(surface); }
};
using Surface = std::unique_ptr<SDL_Surface, FreeSurface>;

/// The encoders write into this.
SDL_RWops* WriteInto(std::string& bytes) {
    SDL_RWops* stream = SDL_AllocRW();
    stream->hidden.unknown.data1 = &bytes;
    stream->size = [](SDL_RWops* self) {
        return Sint64(static_cast<std::string*>(self->hidden.unknown.data1)->size());
    };
    stream->seek = [](SDL_RWops*, Sint64, int) { return Sint64(-1); };
    stream->read = [](SDL_RWops*, void*, size_t, size_t) { return size_t(0); };
    stream->write = [](SDL_RWops* self, const void* data, size_t size, size_t count) {
        static_cast<std::string*>(self->hidden.unknown.data1)
            ->append(static_cast<const char*>(data), size * count);
        return count;
    };
    stream->close = [](SDL_RWops* self) {
        SDL_FreeRW(self);
        return 0;
    };
    return stream;
}

struct FreePng {
    void operator()(spng_ctx* png) const { spng_ctx_free(png); }
};

std::optional<Image> DecodePng(std::string_view file, int longestSide) {
    constexpr size_t k_mostNotes = 8 << 20;  // bytes of metadata
    std::unique_ptr<spng_ctx, FreePng> png(spng_ctx_new(0));
    spng_set_image_limits(png.get(), uint32_t(longestSide), uint32_t(longestSide));
    spng_set_chunk_limits(png.get(), k_mostNotes, k_mostNotes);
    spng_set_crc_action(png.get(), SPNG_CRC_ERROR, SPNG_CRC_DISCARD);
    spng_set_png_buffer(png.get(), file.data(), file.size());
    spng_ihdr header;
    if (spng_get_ihdr(png.get(), &header) != 0) return {};
    Image image(int(header.width), int(header.height));
    size_t size = size_t(header.width) * header.height * 4;
    if (spng_decode_image(png.get(), image.Row(0), size, SPNG_FMT_RGBA8, SPNG_DECODE_TRNS) != 0) return {};
    return image;
}

/// The longer side according to a JPEG file's header, without decoding; 0 if it doesn't say.
int LongerSideOfJpeg(std::string_view file) {
    auto number = [&](size_t at, int bytes) {
        uint32_t value = 0;
        for (int i = 0; i < bytes; ++i) value = value << 8 | uint8_t(file[at + i]);
        return value;
    };
    if (!file.starts_with("\xff\xd8")) return 0;
    for (size_t at = 2; at + 9 <= file.size() && uint8_t(file[at]) == 0xff;) {
        uint8_t marker = uint8_t(file[at + 1]);
        if (marker == 0xff) {  // padding
            ++at;
            continue;
        }
        bool isFrame = marker >= 0xc0 && marker <= 0xcf && marker != 0xc4 && marker != 0xc8 && marker != 0xcc;
        if (isFrame) return int(std::max(number(at + 5, 2), number(at + 7, 2)));
        at += 2 + number(at + 2, 2);
    }
    return 0;
}

std::optional<Image> DecodeJpeg(std::string_view file, int longestSide) {
    int side = LongerSideOfJpeg(file);
    if (side == 0 || side > longestSide) return {};
    Surface read(IMG_LoadTyped_RW(SDL_RWFromConstMem(file.data(), int(file.size())), 1, "JPG"));
    Surface surface(read ? SDL_ConvertSurfaceFormat(read.get(), SDL_PIXELFORMAT_RGBA32, 0) : nullptr);
    if (!surface) return {};
    Image image(surface->w, surface->h);
    for (int y = 0; y < image.Height(); ++y)
        std::memcpy(image.Row(y), static_cast<uint8_t*>(surface->pixels) + size_t(y) * surface->pitch,
                    size_t(image.Width()) * 4);
    return image;
}

template <class F>
std::string Encode(const Image& image, F save) {
    Surface surface(SDL_CreateRGBSurfaceWithFormatFrom(const_cast<uint8_t*>(image.Row(0)), image.Width(),
                                                       image.Height(), 32, image.Width() * 4,
                                                       SDL_PIXELFORMAT_RGBA32));
    std::string bytes;
    if (!surface || save(surface.get(), WriteInto(bytes)) != 0)
        throw Error(std::string("a picture can't be encoded: ") + SDL_GetError());
    return bytes;
}
}  // namespace

Image::Image(int width, int height)
    : m_width(width), m_height(height), m_bytes(size_t(width) * size_t(height) * 4) {}

std::optional<Image> Image::Decode(std::string_view file, int longestSide) {
    return file.starts_with("\x89PNG") ? DecodePng(file, longestSide) : DecodeJpeg(file, longestSide);
}

std::string Image::EncodePng() const {
    return Encode(*this,
                  [](SDL_Surface* surface, SDL_RWops* stream) { return IMG_SavePNG_RW(surface, stream, 1); });
}
std::string Image::EncodeJpeg(int quality) const {
    return Encode(*this, [=](SDL_Surface* surface, SDL_RWops* stream) {
        return IMG_SaveJPG_RW(surface, stream, 1, quality);
    });
}

void Image::Prepare() {
    if (m_isPrepared) return;
    m_isPrepared = true;
    for (size_t i = 0; i < m_bytes.size(); i += 4) {
        unsigned alpha = m_bytes[i + 3];
        for (size_t part = i; part < i + 3; ++part)
            m_bytes[part] = uint8_t((m_bytes[part] * alpha + 127) / 255);
    }
    // Pictures in an atlas are two pixels apart: a third copy would mix them.
    m_copies.push_back(Halved());
    m_copies.push_back(m_copies[0].Halved());
}

Image Image::Halved() const {
    Image half(std::max(m_width / 2, 1), std::max(m_height / 2, 1));
    for (int y = 0; y < half.m_height; ++y) {
        const uint8_t* upper = Row(int(int64_t(y) * m_height / half.m_height));
        const uint8_t* lower = upper + (m_height > 1 ? size_t(m_width) * 4 : 0);
        uint8_t* to = half.Row(y);
        for (int x = 0; x < half.m_width; ++x) {
            size_t left = size_t(int64_t(x) * m_width / half.m_width) * 4,
                   right = left + (m_width > 1 ? 4 : 0);
            for (size_t part = 0; part < 4; ++part)
                *to++ = uint8_t((upper[left + part] + upper[right + part] + lower[left + part] +
                                 lower[right + part] + 2) /
                                4);
        }
    }
    return half;
}
