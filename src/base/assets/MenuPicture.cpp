#include "assets/MenuPicture.h"

#include "data/RowReader.h"
#include "engine/core/Waits.h"
#include "engine/drawing/Sprite.h"

void MenuPicture::Describe(Fields<MenuPicture>& fields) {
    fields.Require("sprite", &MenuPicture::m_sprite);
}

Ptr<Sprite> MenuPicture::Get() const {
    return FindSprite(m_sprite);
}
void MenuPicture::Start() {
    LoadSoon().Forget();
}
Task<> MenuPicture::LoadSoon() {
    co_await Delay(5);
    Get();
}
