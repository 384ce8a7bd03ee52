// The storage card can restore the player's save, or has a different one than this device.
#include "account/AuthMgr.h"
#include "engine/core/Log.h"
#include "engine/core/Waits.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "engine/platform/App.h"
#include "engine/text/Localization.h"
#include "engine/text/Numbers.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"
#include "popups/ToastMgr.h"
#include "save/slots/SlotScreen.h"
#include "save/store/DatabaseCheck.h"
#include "save/store/SaveOwner.h"
#include "save/store/StorageCard.h"
#include "save/store/SyncDataFromDB.h"
#include "text/ScriptLocalization.h"
#include "ui/settings/Modal_Settings.h"

namespace Texts = ScriptLocalization::Script;

namespace {
using Answer = std::optional<bool>;  // none if the player just closes the question

struct Saves {
    StorageCard::Copy card;
    std::optional<SaveOwner> cardOwner;
    std::string hereId;
    MetaInfoSaveData here;  // its value
};
Task<Saves> Look(std::string dbName) {
    std::string account = AuthMgr::Instance().GetGameId();
    std::string path = Files::Join(Files::Join(Places::Data(), account), dbName + ".db");
    return RunOnWorker([=] {
        Saves saves{.card = StorageCard::Fetch(account, path + ".card")};
        saves.cardOwner = SaveOwner::Of(path + ".card");
        SQLiteHelper::DeleteFile(path + ".card");
        // A damaged save repaired from an older backup must not replace a good copy without asking.
        if (DatabaseCheck::CheckDB(path).empty()) saves.hereId = SaveId::Of(path);
        SyncDataFromDB here(path);
        here.GetData();
        saves.here = here.Summary();
        return saves;
    });
}

Task<Answer> Ask(std::string body, std::string yes, std::string no) {
    auto question =
        ModalGeneric2ButtonDefinition::CreatePlain(std::move(body), "ModalDialogGeneric2ButtonMute");
    question->ConfirmButtonLabel = std::move(yes);
    question->DeclineButtonLabel = std::move(no);
    question->CloseWithExternalTap = false;
    return PopupManager::ShowAsyncThird(question, PopupAdditionMode::REPLACE);
}
Task<> Tell(std::string body) {
    auto notice = ModalGeneric1ButtonDefinition::CreatePlain(std::move(body));
    notice->CloseWithExternalTap = false;
    co_await PopupManager::ShowAsyncThird(notice, PopupAdditionMode::REPLACE);
}
/// A question by the device itself, after which there is no way back.
Task<bool> IsSure(std::string content, std::string ok, std::string cancel) {
    TaskSource<bool> answered;
    AuthMgr& accounts = AuthMgr::Instance();
    accounts.ShowNativeDialog({&accounts, [=](bool isSure) { answered.Set(isSure); }},
                              ScriptLocalization::Dialogs::Warned_Title(), content, ok, cancel);
    return answered.GetTask();
}

Task<CardResult> Take(std::string dbName) {
    TaskSource<int> answered;
    AuthMgr& accounts = AuthMgr::Instance();
    accounts.MigrateFromSdCard(dbName, {&accounts, [=](int result) { answered.Set(result); }});
    co_return CardResult(co_await answered.GetTask());
}

enum class Ending { Play, Stay, TryAgain };
Task<Ending> TellEnding(CardResult result, bool hasSave, bool isOfOtherServer = false) {
    if (result == CardResult::Taken) {
        std::string text = Texts::SaveRestoreSuccess();
        if (isOfOtherServer) text += "\n\n" + Localization::Get("Saves/Card_Without");
        co_await Tell(text);
    }
    if (result == CardResult::Damaged) {
        Answer quits =
            co_await Ask(Texts::SaveRestoreFailed(), Texts::SaveExitGame(), Texts::SaveDeleteSDdb());
        if (quits == true) App::Quit();
        if (quits != false) co_return Ending::Stay;
        co_await RunOnWorker([account = AuthMgr::Instance().GetGameId()] { StorageCard::PutAside(account); });
    }
    if (result == CardResult::Unreadable && hasSave) co_await Tell(Texts::SaveNoPermission());
    if (result == CardResult::Unreadable && !hasSave) {
        Answer again = co_await Ask(Texts::SaveNoPermission(), Texts::Login_Download_Again(),
                                    Texts::Login_OtherServer_Anew());
        if (again != false) co_return again ? Ending::TryAgain : Ending::Stay;
    }
    co_return Ending::Play;
}
}  // namespace

Task<bool> Modal_Settings::CheckSdDb(std::string dbName) {
    const std::string account = AuthMgr::Instance().GetGameId();
    Ending ending = Ending::TryAgain;
    while (ending == Ending::TryAgain) {
        Saves saves = co_await Look(dbName);
        CardResult result = saves.card.result;
        if (result == CardResult::Taken) {
            auto offer = Make<AutoSaveLoadConfirmDefinition>(SyncDataFromDB(saves.card.rows).Summary());
            offer->PrefabName = "CardSaveFound";
            offer->CloseWithExternalTap = false;
            Answer wantsIt = co_await PopupManager::ShowAsyncThird(offer);
            if (wantsIt != true) co_return wantsIt.has_value();
            if (account != AuthMgr::Instance().GetGameId()) co_return false;
            result = co_await Take(dbName);
        }
        const bool isOfOtherServer =
            saves.cardOwner && saves.cardOwner->server != AuthMgr::Instance().GetSaveOwner().server;
        ending = co_await TellEnding(result, false, isOfOtherServer);
    }
    co_return ending == Ending::Play;
}

Task<bool> Modal_Settings::DoMigrate(std::string dbName) {
    const std::string account = AuthMgr::Instance().GetGameId();
    Saves saves = co_await Look(dbName);
    if (saves.card.result == CardResult::Unreadable) ToastMgr::Toast(Texts::SaveNoPermission());
    bool isSame = saves.card.Id() == saves.hereId && saves.card.isFromHere;
    if (saves.card.result != CardResult::Taken || isSame) {
        AuthMgr::StopMigrate();
        co_return true;
    }
    AuthMgr::StartMigrate();
    auto question = Make<AutoSaveLoadConfirmDefinition>(saves.here);
    question->datas.Clear();
    for (const MetaInfoSaveData& save : {saves.here, SyncDataFromDB(saves.card.rows).Summary()})
        for (int number : {save.DragonPower, save.Tiled, save.Level}) question->datas.Add(ToText(number));
    question->PrefabName = "CardSaveChoice";
    question->CloseWithExternalTap = false;
    Answer keepsThis = co_await PopupManager::ShowAsyncThird(question);
    if (!keepsThis) co_return true;
    bool isSure = false;
    if (*keepsThis)
        isSure = co_await Ask(Texts::SaveUseSDdbWarnning(), Texts::SaveDeleteSDdb(), Texts::SaveNotNow()) ==
                     true &&
                 co_await IsSure(Texts::SaveDeleteSD2Content(), Texts::SaveDeleteSD2OK(),
                                 Texts::SaveDeleteSD2Cancel());
    else
        isSure = co_await Ask(Texts::SaveUseNowdbWarnning(), Texts::SaveDeleteNowdb(),
                              Texts::SaveNotNow2()) == true &&
                 co_await IsSure(Texts::SaveDeleteLocal2Content(), Texts::SaveDeleteLocal2OK(),
                                 Texts::SaveDeleteLocal2Cancel());
    if (!isSure || account != AuthMgr::Instance().GetGameId()) co_return true;
    if (!*keepsThis) co_return co_await TellEnding(co_await Take(dbName), true) == Ending::Play;
    co_await AuthMgr::Instance().MigrateFromLocal(dbName);
    co_return true;
}
