#pragma once
#include "data/TableNames.h"
#include "engine/core/Component.h"
#include "engine/core/Ptr.h"
#include "engine/core/Task.h"

class Sprite;

/// The menus' picture of a thing that the board draws in pieces. These pictures are the largest of all, so
/// they load a little after the board is shown, and nobody waits for them.
class MenuPicture : public Component {
public:
    Ptr<Sprite> Get() const;
    void Start() override;
    static void Describe(Fields<MenuPicture>& fields);

private:
    Task<> LoadSoon();

    SpriteName m_sprite;
};
