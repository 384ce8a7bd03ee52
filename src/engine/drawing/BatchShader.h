#pragma once
#include <cstddef>

struct Batches;

/// Draws batches on the canvas: the only program that the graphics card runs for the game.
class BatchShader {
public:
    /// A card looks up one texture among many at no cost. A processor that stands in for a card looks up all
    /// of them, so it gets one at a time.
    explicit BatchShader(int texturesAtOnce);
    ~BatchShader();
    BatchShader(const BatchShader&) = delete;
    BatchShader& operator=(const BatchShader&) = delete;

    void Draw(const Batches& batches);

private:
    void IndexCorners(size_t count);

    unsigned m_card;  // the one it was made for
    unsigned m_program = 0, m_inputs = 0, m_corners = 0, m_indices = 0;
    int m_canvasSize = -1;  // where the program takes it
    size_t m_indexed = 0;   // corners that there are indices for
};
