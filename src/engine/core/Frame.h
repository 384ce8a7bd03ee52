#pragma once

/// The steps of a frame, in their order. The engine's modules add what they do at a step.
enum class FrameStep {
    Clock,
    Events,  // window and touches, read once
    Scenes,  // activation of a scene whose load is done and allowed
    Start,
    Dispatch,         // what other threads queued for the main thread
    Tasks,            // results of jobs and requests, then waits that are over
    InterfaceEvents,  // clicks, drags and the like
    Update,
    Tweens,
    BeforeLateUpdate,  // tasks that asked for it, then the Start of what was made meanwhile
    LateUpdate,
    Layout,  // anchors and grids
    Destroy,
    Draw,
    Count
};

/// Runs at this step of every frame, after what was added before. Called at registration; stays for the
/// process.
void AddToFrame(FrameStep step, void (*run)());
/// One frame: all steps, each part under a guard of its own. A frame that nobody sees leaves out the
/// interface's events, layout and drawing.
void RunFrame(bool isSeen = true);
/// Runs the Start of what was made since this frame's, for who needs all of the scene now.
void StartNewComponents();
/// Ends all tasks, destroys all nodes with their hooks, drops what is queued, then destroys all
/// statics: a fresh start, for tests. Headless, nobody is at work any more when it returns.
void ResetEngine();
