#pragma once
#include <memory>

#include "engine/core/MainThread.h"
#include "engine/net/Http.h"

/// A running request, shared by the main thread and the network thread.
struct Transfer {
    HttpRequest request;  // without its callbacks, which belong to the main thread
    bool isToThisMachine = false;
    HttpAnswer answer;
    float upload = 0, download = 0;  // written and read atomically
    /// Called once, on the network thread, with the complete answer.
    void (*finish)(const std::shared_ptr<Transfer>& transfer) = nullptr;
    background::Ticket ticket = 0;
    TaskSource<HttpAnswer> source;
};

/// Passes the transfer to the network thread.
void StartTransfer(std::shared_ptr<Transfer> transfer);
