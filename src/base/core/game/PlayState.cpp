#include "core/game/PlayState.h"

#include "core/game/PlayCalls.h"

PlayState& PlayState::S() {
    return PlayCalls::Get().State();
}

PlayCalls& PlayCalls::Get() {
    static PlayCalls calls{};
    return calls;
}
