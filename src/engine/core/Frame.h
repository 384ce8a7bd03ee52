#pragma once

/// The steps of a frame, in their order. The engine's modules add their work to them.
enum class FrameStep {
    Clock,
    Events,  // window and touches, read once per frame
    Scenes,  // activation of a scene whose load is done and allowed
    Start,
    Dispatch,         // what other threads queued for the main thread
    Tasks,            // results of jobs and requests, then waits that have ended
    InterfaceEvents,  // clicks, drags and the like
    Update,
    Tweens,
    BeforeLateUpdate,  // tasks that asked for it, then the Start of components made during the frame
    LateUpdate,
    Layout,  // anchors, then the widgets' order
    Destroy,
    Draw,
    Count
};

/// Runs the function at this step of every frame, after those added earlier. Call it at
/// registration; it can't be removed.
void AddToFrame(FrameStep step, void (*run)());
/// Runs all steps of one frame, each part under its own guard. A frame that isn't shown skips the interface's
/// events, layout and drawing.
void RunFrame(bool isSeen = true);
/// Runs the Start of components made since this frame's own, for callers who need the whole scene now.
void StartNewComponents();
/// Ends all tasks, destroys all nodes with their hooks, drops what is queued, then destroys all statics: a
/// fresh start, for tests. In headless runs no other thread is still working when it returns.
void ResetEngine();
