#pragma once
#include <cstddef>

struct Batches;

/// Draws batches on the canvas: first their covers, then everything else with a single shader program.
class BatchShader {
public:
    BatchShader();
    ~BatchShader();
    BatchShader(const BatchShader&) = delete;
    BatchShader& operator=(const BatchShader&) = delete;

    void Draw(const Batches& batches);

private:
    void IndexCorners(size_t count);
    void DrawCovers(const Batches& batches);

    unsigned m_card;  // the one it was made for
    unsigned m_program = 0, m_inputs = 0, m_corners = 0, m_indices = 0;
    unsigned m_coverProgram = 0, m_coverInputs = 0, m_coverCorners = 0;
    int m_canvasSize = -1, m_coverCanvasSize = -1;  // the programs' locations for it
    size_t m_indexed = 0;                           // number of corners with indices
};
