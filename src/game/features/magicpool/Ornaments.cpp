// Magic that turns a thing into an ornament: it keeps its looks, but does nothing any more.
#include "engine/core/Log.h"
#include "features/magicpool/MagicPoolMgr.h"
#include "objects/infobar/InfoBarTool.h"
#include "objects/merge/BusyObjects.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"
#include "server/client/Fen_Server.h"
#include "text/ScriptLocalization.h"

namespace Texts = ScriptLocalization::Script;

namespace {
/// The server's ticket proves that the use was paid for. A ticket still being spent belongs to an earlier
/// use, so request the next one with it. A ticket that couldn't be spent is kept until the game ends.
Task<> MakeOrnament(Ref<DrawnObject> object) {
    MagicPoolMgr& pool = MagicPoolMgr::Instance();
    constexpr int k_tries = 4;
    std::string ticket;
    for (int i = 0; i < k_tries && object; ++i) {
        BusyObjects busy({object});
        MagicPoolAction answer =
            co_await Fen_Server::GetInstance().UseFeature(std::atoi(MagicPoolMgr::k_useOnce), ticket);
        busy.Release();
        bool isFree = object && object->IsFree() && !object->IsBusy();
        if (!MagicPoolMgr::CheckMPResult(answer)) co_return;
        if (answer.Result) pool.SetMagicAction(*answer.Result);
        if (!isFree) co_return LogWarning("变收藏品失败");
        if (pool.IsTicketUsed(answer.Ticket)) {
            ticket = answer.Ticket;
            continue;
        }
        pool.ConsumeTicket(answer.Ticket).Forget();
        object->SetInactivation();
        co_return;
    }
}

Task<> Ask(Ref<DrawnObject> object) {
    if (object->IsBusy()) co_return DrawnObject::ShowBusy();
    auto question = ModalGeneric2ButtonDefinition::CreatePlain(Texts::ChangeItemShow());
    if (co_await PopupManager::ShowAsync(question) && object) co_await MakeOrnament(object);
}
}  // namespace

void MagicPoolMgr::AddOrnamentTool() {
    InfoBarTool::Add({"Ornament",
                      [](DrawnObject& object) {
                          return Instance().WorksHere(k_useOnce) && !object.IsOrnament() &&
                                 object.Definition->CanDisplayInactivation();
                      },
                      [](const Ref<DrawnObject>& object) { Ask(object).Forget(); }});
}
