#pragma once
#include "foundation/Singleton.h"

/// Takes a picture without the player's personal data, into the folder "Screenshots" beside their saves, and
/// then removes itself. Time stands still for this.
class ScreenshotSetCapture : public Singleton<ScreenshotSetCapture> {
public:
    void Start() override;
    void Update() override;
    void OnDestroy() override;

private:
    void Hide(const Ref<Node>& part);

    int m_framesLeft = 2;  // until hidden things are no longer drawn
    float m_scale = 1;
    List<Ref<Node>> m_hidden;
};
