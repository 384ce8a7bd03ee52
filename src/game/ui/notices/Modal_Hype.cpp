#include "ui/notices/Modal_Hype.h"

#include <algorithm>

#include "core/services/ZoServices.h"
#include "engine/core/Static.h"
#include "popups/ModalGenericDefinition.h"
#include "reports/ZoAnalyticsHelper.h"
#include "save/store/IPersistencyService.h"
#include "text/LanguageManager.h"
#include "text/ScriptLocalization.h"

namespace {
struct Chosen {
    bool isDue = false;
};

struct Words {
    std::string_view language, title, rest;
};
constexpr Words k_words[] = {
    {"en", "You’ve been chosen!",
     "Within a few weeks you will get a special feature that only a few players have. Stay tuned!"},
    {"fr", "Vous faites partie des heureux élus\u00a0!",
     "Dans quelques semaines, vous aurez une fonction spéciale réservée à peu de joueurs. Restez à "
     "l’écoute\u00a0!"},
    {"de", "Du wurdest auserwählt!",
     "In ein paar Wochen bekommst du eine besondere Funktion, die nur wenige haben. Bleib dran!"},
    {"es", "¡Te han elegido!",
     "En unas semanas tendrás una función especial que solo tienen unos pocos jugadores. ¡Estate atento!"},
    {"ja", "君は選ばれし者となった！",
     "数週間以内に、一部のプレイヤーだけの特別な機能が届きます。お楽しみに！"},
    {"ko", "특별한 자격이 주어졌습니다!",
     "몇 주 안에 일부 플레이어만 쓸 수 있는 특별한 기능이 열립니다. 기대해 주세요!"},
    {"pt-BR", "Você foi escolhido!",
     "Em algumas semanas você terá um recurso especial que poucos jogadores têm. Fique ligado!"},
    {"ru", "Поздравляем!",
     "Через несколько недель вы получите особую возможность, доступную лишь немногим игрокам."},
    {"it", "Ti abbiamo scelto!",
     "Entro poche settimane avrai una funzione speciale riservata a pochi giocatori. Resta sintonizzato!"},
    {"zh-CN", "您已被选中！", "几周之内，您将获得只有少数玩家才有的特别功能。敬请期待！"},
    {"nl", "Je bent uitgekozen!",
     "Binnen een paar weken krijg je een speciale functie die maar weinig spelers hebben. Blijf kijken!"},
    {"tr", "Seçildin!",
     "Birkaç hafta içinde yalnızca az sayıda oyuncuya açık özel bir özelliğe kavuşacaksın. Bizi izlemeye "
     "devam et!"},
    {"sv", "Du har blivit utvald!",
     "Om några veckor får du en särskild funktion som bara några få spelare har. Håll utkik!"},
    {"zh-TW", "你被選中了！", "幾週之內，你會得到只有少數人才有的特別功能。敬請期待！"},
    {"th", "คุณได้รับเลือกแล้ว!", "อีกไม่กี่สัปดาห์จะได้ฟังก์ชันพิเศษที่มีแค่บางคน รอดูนะ!"},
};
const Words* In(std::string_view language) {
    if (language == "pt") language = "pt-BR";  // the game has only one kind of Portuguese
    const Words* words = std::ranges::find(k_words, language, &Words::language);
    return words == std::end(k_words) ? nullptr : words;
}
}  // namespace

std::string Modal_Hype::GetTitle(std::string_view languageCode) {
    const Words* words = In(languageCode);
    return words ? std::string(words->title) : "";
}
std::string Modal_Hype::GetDesc(std::string_view languageCode) {
    const Words* words = In(languageCode);
    return words ? std::string(words->title) + " " + std::string(words->rest) : "";
}

void Modal_Hype::Show(const std::vector<std::string>& segments) {
    Static<Chosen>().isDue = std::ranges::count(segments, HYPE_SEGMENT);
}

Shared<ModalDialogDefinition> Modal_Hype::TakeDue() {
    if (!std::exchange(Static<Chosen>().isDue, false)) return {};
    IPersistencyService& store = ZoServices::GetDB();
    int shown = store.GetInt(HYPE_POPUP_SHOWN);
    if (shown >= store.GetInt(HYPE_POPUP_MAX_SHOW_COUNT)) return {};
    std::string language = LanguageManager::CurrentLangaugeCode();
    auto dialog = ModalGeneric1ButtonDefinition::Create(GetTitle(language), GetDesc(language));
    dialog->ConfirmButtonLabel = ScriptLocalization::Script::Button_OkayExclaim();
    dialog->CloseCallback = [] { ZoAnalyticsHelper::SendHypeEvent("hype", "close"); };
    store.SetInt(HYPE_POPUP_SHOWN, shown + 1, true);
    ZoAnalyticsHelper::SendHypeEvent("hype", "visible");
    return dialog;
}
