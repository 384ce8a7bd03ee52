#pragma once
#include <optional>
#include <string>

#include "server/client/EventCurrency.h"
#include "server/client/ServerBalances.h"

/// Why a call to the server failed.
struct ErrorMessage {
    std::string ErrorCode;  // "E1", or whatever the server said
    std::string ErrorType, Msg;
    bool InternalError = false;

    /// The error of a sign-in without an answer.
    static ErrorMessage TimeoutError() { return {"-1", "CLIENT", "Timeout"}; }
    bool IsTimeout() const { return Msg == "Timeout"; }
    /// For the log.
    std::string Text() const {
        return "ErrorCode:" + ErrorCode + ",ErrorType:" + ErrorType +
               ",Message:" + (Msg.empty() ? "null" : Msg);
    }
};

/// A refusal that includes the balances.
struct ErrorMessageWithCurrency : ErrorMessage {
    std::optional<ServerBalances> Currency;
    std::optional<EventCurrency> EventCurrencyData = {};
};
