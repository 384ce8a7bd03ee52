#pragma once
#include "engine/core/Scene.h"
#include "engine/drawing/AtlasBinder.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Image.h"
#include "engine/drawing/SpriteRenderer.h"
#include "engine/drawing/Texture.h"

/// One colour from edge to edge.
inline Image Plain(int width, int height, Color color) {
    Image image(width, height);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            int part = 0;
            for (float value : {color.r, color.g, color.b, color.a})
                image.Row(y)[x * 4 + part++] = uint8_t(value * 255);
        }
    return image;
}

/// An atlas with one sprite, "NAME/all", of 1 by 1 unit.
inline Ptr<Sprite> BindPlain(std::string_view atlas, Color color) {
    AtlasBinder::Bind(atlas, Make<Texture>(Plain(8, 8, color)), 8, {{"all", {0, 0, 8, 8}, {8, 8}}});
    return FindSprite(std::string(atlas) + "/all");
}

inline Ref<SpriteRenderer> Show(Ptr<Sprite> sprite, Vector3 position, Ref<Node> parent = {}) {
    Ref<Node> node = Node::Create("sprite", parent);
    node->SetLocalPosition(position);
    Ref<SpriteRenderer> renderer = node->AddComponent<SpriteRenderer>();
    renderer->SetSprite(sprite);
    return renderer;
}

inline Ref<Camera> AddCamera(float size) {
    Ref<Camera> camera = Node::Create("camera")->AddComponent<Camera>();
    camera->GetNode()->SetPosition({0, 0, -10});
    camera->SetSize(size);
    return camera;
}
