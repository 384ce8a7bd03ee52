#pragma once
#include "data/TableNames.h"
#include "engine/core/Component.h"
#include "engine/core/Ptr.h"
#include "engine/core/Task.h"

class Sprite;

/// What menus show of a thing that the board draws in pieces. These pictures are the largest of all, so
/// nobody waits for them before the board is shown: they load a little later.
class MenuPicture : public Component {
public:
    Ptr<Sprite> Get() const;
    void Start() override;
    static void Describe(Fields<MenuPicture>& fields);

private:
    Task<> LoadSoon();

    SpriteName m_sprite;
};
