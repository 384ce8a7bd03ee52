#pragma once
#include "foundation/Singleton.h"

/// Opens the page where players talk to each other. Players don't see it yet: it hides when the screen opens,
/// and nothing shows it again.
class Discuss_Button : public Singleton<Discuss_Button> {
public:
    Ref<Node> ButtonContainerObj;

    void Start() override;
    void Pressed();
    static void Describe(Fields<Discuss_Button>& fields);
};
