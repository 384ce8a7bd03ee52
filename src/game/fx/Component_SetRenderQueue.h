#pragma once
#include "engine/core/Component.h"
#include "engine/drawing/Renderer.h"

/// Draws its node in its own queue: before or after everything else.
class Component_SetRenderQueue : public Component {
public:
    void Init(int renderQueue) { m_renderQueue = renderQueue; }
    void Start() override {
        if (auto renderer = GetComponent<Renderer>()) renderer->SetQueue(m_renderQueue);
    }
    static void Describe(Fields<Component_SetRenderQueue>& fields) {
        fields.Add<&Component_SetRenderQueue::m_renderQueue>();
    }

private:
    int m_renderQueue = Renderer::k_usualQueue;
};
