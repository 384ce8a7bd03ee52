#pragma once
#include <memory>

#include "engine/core/MainThread.h"
#include "engine/net/Http.h"

/// A request on its way, shared by the main thread and the one that carries it.
struct Transfer {
    HttpRequest request;  // without its callbacks, which belong to the main thread
    bool isToThisMachine = false;
    HttpAnswer answer;
    float upload = 0, download = 0;  // written and read atomically
    /// Called once, on the other thread, with the answer complete.
    void (*finish)(const std::shared_ptr<Transfer>& transfer) = nullptr;
    background::Ticket ticket = 0;
    TaskSource<HttpAnswer> source;
};

/// Hands the transfer to the thread that carries all of them.
void StartTransfer(std::shared_ptr<Transfer> transfer);
