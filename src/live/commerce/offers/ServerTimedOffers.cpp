#include "commerce/offers/ServerTimedOffers.h"

#include "commerce/offers/GiftPacks.h"
#include "commerce/offers/ServerTimedOfferDefinition.h"
#include "core/game/Game.h"
#include "core/services/ZoServices.h"
#include "engine/core/Log.h"
#include "engine/core/Waits.h"
#include "engine/ui/FillRows.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiIntent.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiSprite.h"
#include "events/live/ZoEventManager.h"
#include "popups/PopupManager.h"
#include "save/store/IPersistencyService.h"
#include "server/client/GameServer.h"
#include "text/TimeSpans.h"

using Button = Component_NGUI_ServerTimedOffer;
using Buttons = Componet_ServerTimedBundleMgr;

namespace {
std::string PresentedKey(const ServerBundleDefinition& offer) {
    return ServerTimedBundleMgr::k_presented + offer.Id;
}
Shared<ModalDialogDefinition> Present(const ServerTimedBundleMgr::Bundle& offer) {
    ZoServices::GetDB().SetBool(PresentedKey(*offer), true, true);
    return Make<ServerTimedOfferDefinition>(offer);
}
}  // namespace

// ---- A button ----

void Button::SetOffer(const ServerTimedBundleMgr::Bundle& offer) {
    if (m_offer == offer) return;
    UiIntent::RenewMoved(*GetNode());
    m_offer = offer;
    GetNode()->SetName(offer->Id);
    ShowPicture();
    Update();
}

void Button::ShowPicture() {
    if (!m_offer->SpriteName.empty()) SetSprite(Sprite, m_offer->SpriteName);
    ::Show(Texture, false);  // the button may have shown another offer
    ::Show(Sprite, true);
    if (m_offer->PngUrl.empty()) return;
    auto take = [this, offer = m_offer](Shared<::Texture> picture) {
        if (m_offer != offer) return;
        if (!picture) return LogInfo("SetIconTexture 获取活动网络加载的texture为空");
        Texture->SetTexture(picture);
        ::Show(Texture, true);
        ::Show(Sprite, false);
    };
    Shared<CRMImageDownloader>& pictures = ZoEventManager::S().imageDownloader;
    if (!pictures) pictures = Make<CRMImageDownloader>(ZoServices::GetDB());
    pictures->GetImage(GameServer::AddressOf(m_offer->PngUrl), {this, take});
}

void Button::Update() {
    if (m_offer) SetText(CountdownLabel, TimeSpans::Format(m_offer->SecondsLeft()));
}
void Button::OnButtonClicked() {
    PopupManager::Show(Present(m_offer));
}

void Button::Describe(Fields<Button>& fields) {
    fields.Require<&Button::CountdownLabel>().Require<&Button::Sprite>();
    fields.Require<&Button::Texture>();
    fields.Handler<&Button::OnButtonClicked>();
}

// ---- All of them ----

namespace {
List<ServerTimedBundleMgr::Bundle> PresentOffers() {
    List<ServerTimedBundleMgr::Bundle> offers;
    for (const ServerTimedBundleMgr::Bundle& offer : ServerTimedBundleMgr::Bundles())
        if (offer->IsStart() && !offer->IsEnded()) offers.Add(offer);
    return offers;
}
}  // namespace

void Buttons::Init() {
    if (!m_isWatching) {
        m_isWatching = true;
        ServerTimedBundleMgr::OnChange().Add({this, &Buttons::OnServerBundleChanged});
        Watch().Forget();
    }
    ServerTimedBundleMgr::RequestData().Forget();
}

/// They appear and disappear by the clock.
Task<> Buttons::Watch() {
    for (;;) {
        co_await DelayUnscaled(1, Ref<Object>(this));
        OnServerBundleChanged();
    }
}

Shared<ModalDialogDefinition> Buttons::Due() {
    if (!Game::InAHomeArea()) return {};
    for (const ServerTimedBundleMgr::Bundle& offer : PresentOffers())
        if (!ZoServices::GetDB().GetBool(PresentedKey(*offer))) return Present(offer);
    return {};
}

void Buttons::OnServerBundleChanged() {
    List<ServerTimedBundleMgr::Bundle> now = PresentOffers();
    if (now == m_shown) return;
    m_shown = now;
    GetNode()->SetActive(!now.IsEmpty());
    FillRows<Button>(
        Grid, "ServerTimedBundleItem", now,
        [](Button& button, const ServerTimedBundleMgr::Bundle& bundle) { button.SetOffer(bundle); });
    float tab = Grid->CellSize().y;
    GetComponent<UiWidget>()->SetSize({GetComponent<UiWidget>()->Size().x, tab * float(now.Count())});
}

void Buttons::Describe(Fields<Buttons>& fields) {
    fields.Require<&Buttons::Grid>();
}
