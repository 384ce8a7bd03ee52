#pragma once
#include "engine/drawing/Renderer.h"

/// Draws all renderers at and below its node as one, with nothing else in between.
class SortingGroup : public Component {
public:
    SortingGroup();
    void OnEnable() override;
    void OnDisable() override;

    int SortingLayer() const { return m_layer.id; }
    void SetSortingLayer(int id) { m_layer.id = id; }
    int Order() const { return m_order; }
    void SetOrder(int order) { m_order = order; }

    static void Describe(Fields<SortingGroup>& fields);

private:
    friend class Stage;
    DrawLayer m_layer;
    int m_order = 0;
    uint32_t m_age;
};
