#pragma once
#include "engine/core/Component.h"
#include "engine/core/Fields.h"
#include "engine/core/Static.h"
#include "engine/core/Task.h"

/// Tests that tasks continue when the one they wait for ends, and can wait for its successor at once.
class TestTask : public Component {
public:
    Ref<Node> go;
    float time = 0;
    /// The current source to wait for; replaced once it has ended.
    static TaskSource<Ref<TestTask>>& source() { return Static<Source>().source; }

    void Start() override;
    static Task<> Test1();
    static void Describe(Fields<TestTask>& fields) { fields.Add<&TestTask::go>().Add<&TestTask::time>(); }

private:
    struct Source {
        TaskSource<Ref<TestTask>> source;
    };
    Task<> TestCall();
};
