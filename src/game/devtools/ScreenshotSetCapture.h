#pragma once
#include "foundation/Singleton.h"

/// Takes a picture without what tells of this player, into the folder "Screenshots" among his data, and goes.
/// Time stands still meanwhile.
class ScreenshotSetCapture : public Singleton<ScreenshotSetCapture> {
public:
    void Start() override;
    void Update() override;
    void OnDestroy() override;

private:
    void Hide(const Ref<Node>& part);

    int m_framesLeft = 2;  // until nothing hidden is drawn any more
    float m_scale = 1;
    List<Ref<Node>> m_hidden;
};
