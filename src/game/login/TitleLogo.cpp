#include "login/TitleLogo.h"

#include "engine/text/Localization.h"
#include "engine/ui/UiSprite.h"

void TitleLogo::Describe(Fields<TitleLogo>& fields) {
    using T = TitleLogo;
    fields.Require("ja", &T::m_japanese).Require("zh", &T::m_chinese).Require("others", &T::m_others);
}

void TitleLogo::Awake() {
    std::string code = Localization::LanguageCode();
    GetComponent<UiSprite>()->SetSprite(code == "ja"              ? m_japanese
                                        : code.starts_with("zh-") ? m_chinese
                                                                  : m_others);
}
