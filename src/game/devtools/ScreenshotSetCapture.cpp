#include "devtools/ScreenshotSetCapture.h"

#include "core/game/Game.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/drawing/Screen.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "engine/text/DateTime.h"
#include "engine/text/Numbers.h"
#include "ui/HudSwitches.h"
#include "ui/InLevel_UIEventHandler.h"
#include "ui/notices/Discuss_Button.h"
#include "worldmap/discoveries/HUD_Button_Discovery.h"

void ScreenshotSetCapture::Start() {
    m_scale = Time::Scale();
    Time::SetScale(0);
    if (Game::InLevelOrHome() && InLevel_UIEventHandler::Exists()) {
        const InLevel_UIEventHandler& hud = *InLevel_UIEventHandler::Instance();
        Hide(hud.ScorePointsFlyTarget);
        if (hud.DiscoveryHudButton) Hide(hud.DiscoveryHudButton->GetNode());
        if (hud.ScrollLockButton) Hide(hud.ScrollLockButton->GetNode());
    }
    if (Discuss_Button::Exists()) Hide(Discuss_Button::Instance()->ButtonContainerObj);
}
void ScreenshotSetCapture::Hide(const Ref<Node>& part) {
    if (!part || !part->IsActiveSelf()) return;
    m_hidden.Add(part);
    part->SetActive(false);
}

void ScreenshotSetCapture::Update() {
    if (m_framesLeft-- > 0) return;
    Destroy(GetNode());
    std::string folder = Files::Join(Places::Data(), "Screenshots");
    Files::MakeFolder(folder);
    std::string file = Files::Join(folder, ToText(DateTime::UtcNow().Ticks()) + ".png");
    if (Screen::Save(file)) LogInfo("Screenshot: " + file);
}

/// Also runs if the scene ends early.
void ScreenshotSetCapture::OnDestroy() {
    Time::SetScale(m_scale);
    for (const Ref<Node>& part : m_hidden)
        if (part) part->SetActive(true);
}
