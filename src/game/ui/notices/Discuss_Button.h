#pragma once
#include "foundation/Singleton.h"

/// Leads to the page where players talk with each other. No player sees it yet: it hides when the screen
/// comes, and nothing shows it again.
class Discuss_Button : public Singleton<Discuss_Button> {
public:
    Ref<Node> ButtonContainerObj;

    void Start() override;
    void Pressed();
    static void Describe(Fields<Discuss_Button>& fields);
};
