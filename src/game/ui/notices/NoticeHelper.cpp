#include "ui/notices/NoticeHelper.h"

#include "core/app/Utils.h"
#include "core/game/Game.h"
#include "core/services/ZoServices.h"
#include "engine/core/Log.h"
#include "engine/files/Files.h"
#include "engine/files/Resources.h"
#include "engine/net/Http.h"
#include "engine/platform/Device.h"
#include "engine/platform/WebPage.h"
#include "engine/text/DateTime.h"
#include "engine/text/Format.h"
#include "engine/text/Localization.h"
#include "engine/text/Numbers.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiScrollView.h"
#include "level/Level.h"
#include "platform/sdk/IHalyardCombine.h"
#include "popups/Component_NGUI_UITransition.h"
#include "popups/PopupManager.h"
#include "popups/ToastMgr.h"
#include "save/store/IPersistencyService.h"
#include "server/client/GameServer.h"

bool NoticeHelper::OpensByItself(NoticeScene scene, int flags) {
    constexpr int k_atLogin = 1, k_onceInCamp = 2, k_alwaysInCamp = 4;
    if (scene == NoticeScene::Login) return flags & k_atLogin;
    return (flags & k_alwaysInCamp) || ((flags & k_onceInCamp) && !S().homeShown);
}

Task<std::optional<int>> NoticeHelper::AskForNotices() {
    auto parts = co_await Utils::CheckNoticeStatus();
    if (!parts || parts->size() < 2 || parts->front() != "1") co_return std::nullopt;
    co_return TryParse<int>(parts->at(1));
}

Task<> NoticeHelper::RequestNotice() {
    std::optional<int> flags = co_await AskForNotices();
    S().isDue = flags && OpensByItself(NoticeScene::Home, *flags);
}

namespace {
Shared<NoticePageDefinition> PageOfNews() {
    ZoServices::GetDB().SetString(NoticeHelper::lastNotieShowedTime, Format("{0:M/d/yy}", DateTime::Now()),
                                  true);
    return Make<NoticePageDefinition>(
        Localization::Get("Misc/Notice_Title"),
        Utils::AppendURLWithCommonParams(GameServer::AddressOf("/mvc/notice/show")));
}
}  // namespace

Shared<ModalDialogDefinition> NoticeHelper::TakeDue() {
    if (!Game::InHomeCampArea() || !std::exchange(S().isDue, false)) return {};
    S().homeShown = true;
    return PageOfNews();
}
void NoticeHelper::ShowNotice() {
    PopupManager::Show(PageOfNews());
}

namespace {
/// In the player's language, if available.
std::string PackagedPage(const std::string& fileName) {
    constexpr std::string_view k_page = ".html";
    std::string usual = "html/" + fileName, own = usual + "." + Localization::LanguageCode();
    return Resources::PathOf(Resources::Exists(own, k_page) ? own : usual, k_page);
}
}  // namespace

void NoticeHelper::ShowYSZC(const std::string& title, const std::string& fileName) {
    auto page = Make<NoticePageDefinition>(title, GameServer::AddressOf("/" + fileName + ".html"));
    if (HalyardBridge::Instance().GetChannelName() == "opposuper") {
        page->IsInPackage = true;
        page->Address = PackagedPage(fileName);
        LogError("从本地加载html:" + page->Address);
    }
    PopupManager::Show(page);
}

void NoticeHelper::ShowOutside(const std::string& title, const std::string& page) {
    std::string address = GameServer::AddressOf(page);
    if (!Device::OpenAddress(address)) PopupManager::Show(Make<NoticePageDefinition>(title, address));
}

NoticePageDefinition::NoticePageDefinition(std::string title, std::string address)
    : ModalDialogDefinition("NoticePage"), Title(std::move(title)), Address(std::move(address)) {}

void NoticeInit::Describe(Fields<NoticeInit>& fields) {
    fields.Require<&NoticeInit::Title>().Require("Words", &NoticeInit::m_words);
    fields.Require("Scroll", &NoticeInit::m_scroll).Require("Outside", &NoticeInit::m_outside);
    fields.Handler<&NoticeInit::OnBlankClick>().Handler<&NoticeInit::OpenOutside>();
}
void NoticeInit::InitFromDefinition(Shared<ModalDialogDefinition> definition) {
    m_page = definition.As<NoticePageDefinition>();
    if (!m_page) return;
    SetText(Title, m_page->Title);
    SetText(m_words, Localization::Get("Script/Loading"));
    Show(m_outside, false);
    if (m_page->IsInPackage)
        SetText(m_words, WebPage(Files::TryRead(m_page->Address).value_or("")).text);
    else
        ReadPage().Forget();
}

Task<> NoticeInit::ReadPage() {
    constexpr double k_patience = 20;
    Shared<NoticePageDefinition> page = m_page;
    HttpAnswer answer = co_await SendHttp({.url = page->Address,
                                           .headers = {{"Accept-Language", Localization::LanguageCode()}},
                                           .timeout = k_patience});
    if (IsLeaving() || page != m_page) co_return;
    SetText(m_words, answer.error ? WithoutQuery(page->Address) : WebPage(answer.body).text);
    Show(m_outside, answer.error.has_value());
    if (answer.error) ToastMgr::Toast("Error:" + *answer.error);
    m_scroll->ResetPosition();
}

void NoticeInit::OnDestroy() {
    for (const auto& callback : std::exchange(NoticeHelper::S().onCloseEvent, {})) callback();
}
void NoticeInit::OnBlankClick() {
    LogInfo("点击关闭按钮");
    GetComponent<Component_NGUI_UITransition>()->Hide();
}
void NoticeInit::OpenOutside() {
    if (m_page) Device::OpenAddress(m_page->Address);
    OnBlankClick();
}
