#include "tests/localserver/Client.h"

#include <curl/curl.h>

#include "server/messages/player.pb.h"

namespace {
size_t Append(char* bytes, size_t size, size_t count, void* text) {
    static_cast<std::string*>(text)->append(bytes, size * count);
    return size * count;
}
}  // namespace

Client::Answer Client::Send(const std::string& path, const std::string* body,
                            const std::string& header) const {
    Answer answer;
    std::string url = address + path;
    CURL* curl = curl_easy_init();
    curl_slist* sent = nullptr;
    if (!token.empty()) sent = curl_slist_append(sent, ("Authorization: Bearer " + token).c_str());
    if (!header.empty()) sent = curl_slist_append(sent, header.c_str());
    curl_easy_setopt(curl, CURLOPT_URL, url.c_str());
    curl_easy_setopt(curl, CURLOPT_HTTPHEADER, sent);
    curl_easy_setopt(curl, CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(curl, CURLOPT_TIMEOUT, 30L);
    curl_easy_setopt(curl, CURLOPT_WRITEFUNCTION, Append);
    curl_easy_setopt(curl, CURLOPT_WRITEDATA, &answer.body);
    curl_easy_setopt(curl, CURLOPT_HEADERFUNCTION, Append);
    curl_easy_setopt(curl, CURLOPT_HEADERDATA, &answer.headers);
    if (body) {
        curl_easy_setopt(curl, CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(body->size()));
        curl_easy_setopt(curl, CURLOPT_POSTFIELDS, body->data());
    }
    if (curl_easy_perform(curl) == CURLE_OK) {
        long status;
        curl_easy_getinfo(curl, CURLINFO_RESPONSE_CODE, &status);
        answer.status = int(status);
    }
    curl_slist_free_all(sent);
    curl_easy_cleanup(curl);
    return answer;
}

std::string Client::Answer::Header(const std::string& name) const {
    size_t at = headers.find("\n" + name + ": ");
    if (at == headers.npos) return {};
    at += name.size() + 3;
    return headers.substr(at, headers.find('\r', at) - at);
}

int Client::SignIn(const std::string& openId, const std::string& secret) {
    std::string credentials = R"({"plat":"local","token":")" + secret +
                              R"(","access_token":"a b","uid":"1","openid":")" + openId + "\"}";
    char* escaped = curl_easy_escape(nullptr, credentials.data(), int(credentials.size()));
    Answer answer = Post(std::string("/sdk/Halyard/login?token=") + escaped, "");
    curl_free(escaped);
    if (answer.status == 200) token = answer.body;
    return answer.status;
}

std::map<std::string, int64_t> Client::Assets() const {
    auto assets = Call(pb::CLUserInfo(), "/mvc/").player().assets();
    return {assets.begin(), assets.end()};
}
