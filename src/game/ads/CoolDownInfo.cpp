#include "ads/CoolDownInfo.h"

#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/core/Waits.h"
#include "engine/platform/Device.h"
#include "engine/text/Format.h"
#include "engine/text/Localization.h"
#include "engine/text/Numbers.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiButton.h"
#include "engine/ui/UiLabel.h"
#include "foundation/logging/LoggerManager.h"
#include "platform/NativeMgr.h"
#include "sound/AudioManager.h"

namespace {
constexpr double k_patience = 5;  // seconds after which a film must be running

struct Shown {
    size_t films = 0;
};
}  // namespace

void CoolDownInfo::Describe(Fields<CoolDownInfo>& fields) {
    using T = CoolDownInfo;
    fields.Require<&T::Player>()
        .Require<&T::CoolDown>()
        .Require<&T::BtnClose>()
        .Require<&T::CoolDownIndicator>()
        .Require<&T::didNotWorkBtn>();
    fields.Add<&T::CloseSeconds>()
        .Add("films", &T::m_films)
        .Add("filmSeconds", &T::m_filmSeconds)
        .Handler<&T::CloseAds>()
        .Handler<&T::Skip>()
        .Handler<&T::SkipConfirm>()
        .Handler<&T::Retry>();
}

void CoolDownInfo::Awake() {
    SetUsable(BtnClose, false);
    if (!m_films.empty()) Player->SetFilm(m_films[Static<Shown>().films++ % m_films.size()], m_filmSeconds);
}

void CoolDownInfo::Start() {
    Monitor().Forget();
    Player->Happened().Add({this, &CoolDownInfo::Follow});
    Player->Play();
}

void CoolDownInfo::Retry() {
    Player->Play();
}

void CoolDownInfo::Follow(VideoEvent event, VideoError error) {
    LogInfo("[自定义视频]" + EnumText(event) + " " + EnumText(error));
    if (error != VideoError::NoError)
        LoggerManager::Logger().Debug(
            Format("[自定义视频]收到错误信息Code=[{0}] eventType=[{1}]-", EnumText(error), EnumText(event)),
            LoggerManager::NetWorkEventID);
    AudioManager::StopLoop(m_music);
    if (event != VideoEvent::MetadataReady) return;
    m_music = AudioManager::LoopAt("SFX_PuppetPlay", GetNode());
    // A shorter film can be closed just before it ends.
    if (Player->Duration() <= CloseSeconds) CloseSeconds = float(Player->Duration()) - 1;
}

void CoolDownInfo::Update() {
    double now = Player->CurrentTime();
    bool canClose = Player->Duration() > 0 && now >= CloseSeconds;
    SetUsable(BtnClose, canClose);
    SetText(CoolDown, canClose ? "X" : std::to_string(int(Player->Duration() - now)) + "s");
    CoolDownIndicator->SetFillAmount(canClose ? 0 : float(CloseSeconds - now) / CloseSeconds);
}

// ---- A film that won't play ----

Task<> CoolDownInfo::Monitor() {
    co_await Delay(k_patience);
    if (!GetNode()) co_return;
    const char* reason = !Player->IsPlaying()         ? "视频没有正常播放"
                         : Player->CurrentTime() <= 1 ? "视频时间小于2秒"
                         : Build::IsDevelopment()     ? "Debug模式"
                                                      : nullptr;
    if (!reason) co_return;
    Json state;
    state.Set("CurrentTime", ToText(Player->CurrentTime()));
    state.Set("IsPlaying", Player->IsPlaying() ? "True" : "False");
    state.Set("IsBuffering", Player->IsBuffering() ? "True" : "False");
    state.Set("GetLastError", EnumText(Player->LastError()));
    Show(didNotWorkBtn, true);
    LoggerManager::Logger().Debug(
        Format("[自定义视频]检测到视频没有正常播放,允许跳过,reason:{0},info:{1}", reason, state.Text()));
    if (Build::IsDevelopment()) co_return;
    co_await Until({this, [this] { return Player->IsPlaying() && Player->CurrentTime() > 1; }});
    Show(didNotWorkBtn, false);  // it was only slow to start
}

Task<> CoolDownInfo::AskToSkip() {
    if (std::exchange(m_isAsking, true)) co_return;
    bool skips = co_await NativeMgr::Ins().ShowDialog(
        Localization::Get("Dialogs/Settings_OpenTipsButton"), Localization::Get("Script/VideoDidNotWorkInfo"),
        Localization::Get("Script/VideoSkip"), Localization::Get("Script/VideoRetry"));
    m_isAsking = false;
    if (!GetNode()) co_return;
    skips ? Skip() : Retry();
}

void CoolDownInfo::Close(bool success) {
    Player->Close();
    closeAction(success);
}
