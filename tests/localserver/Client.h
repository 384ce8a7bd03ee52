#pragma once
#include <gtest/gtest.h>

#include <map>
#include <string>

/// Talks to the server with plain HTTP and the generated messages, without any code of the game.
class Client {
public:
    explicit Client(std::string address) : address(std::move(address)) {}

    struct Answer {
        int status = 0;  // 0 if the connection ended without an answer
        std::string body;
        std::string headers;
        std::string Header(const std::string& name) const;
    };
    Answer Get(const std::string& path) const { return Send(path, nullptr, {}); }
    Answer Post(const std::string& path, const std::string& body, const std::string& header = "") const {
        return Send(path, &body, header);
    }
    /// Returns the status, and keeps the session's token.
    int SignIn(const std::string& openId, const std::string& secret = "");

    /// Sends a message and reads the answer, which has the same type by default. A refusal fails the test.
    template <class Result = void, class Request>
    auto Call(const Request& request, const char* route = "/api/") const {
        std::conditional_t<std::is_void_v<Result>, Request, Result> result;
        Answer answer = Post(route + request.GetTypeName(), request.SerializeAsString());
        EXPECT_EQ(answer.status, 200) << request.GetTypeName() << " " << answer.body;
        if (answer.status == 200) EXPECT_TRUE(result.ParseFromString(answer.body));
        return result;
    }
    /// The code of the refusal; "" if the message is accepted.
    template <class Request>
    std::string Refusal(const Request& request, const char* route = "/api/") const {
        Answer answer = Post(route + request.GetTypeName(), request.SerializeAsString());
        return answer.status >= 400 && answer.status < 500 ? answer.body : "";
    }
    std::map<std::string, int64_t> Assets() const;

    std::string address, token;

private:
    Answer Send(const std::string& path, const std::string* body, const std::string& header) const;
};
