/*
 * Runs HTTP requests with curl on one thread of its own. `StartTransfer` creates the `Network` on
 * first use and queues the transfer under a lock; `Run` takes the queue, wraps each transfer in a
 * `Carrier` and drives them all through one multi handle. Curl calls back into the carrier with
 * headers, body and progress, and when a request is done, `Finish` completes the answer and hands
 * the transfer back. Only the queue is locked, since the carriers are touched by that thread
 * alone.
 */
#include "engine/net/Transfers.h"

#include <curl/curl.h>

#include <algorithm>
#include <cmath>
#include <map>
#include <mutex>
#include <thread>

#include "engine/text/Codecs.h"

namespace {
constexpr long k_connectionsPerHost = 6;  // more would just share the same line
constexpr long k_longestRedirect = 10;

/// One request in the library's form.
class Carrier {
public:
    explicit Carrier(std::shared_ptr<Transfer> transfer)
        : m_transfer(std::move(transfer)), m_curl(curl_easy_init()) {
        const HttpRequest& request = m_transfer->request;
        Set(CURLOPT_URL, request.url.c_str());
        Set(CURLOPT_PROTOCOLS_STR, "http,https");
        Set(CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
        Set(CURLOPT_FOLLOWLOCATION, 1L);
        Set(CURLOPT_MAXREDIRS, k_longestRedirect);
        Set(CURLOPT_NOSIGNAL, 1L);
        // Rounded up, because 0 means no limit: 0.0004 seconds becomes 1 ms instead of 0.
        Set(CURLOPT_TIMEOUT_MS, long(std::ceil(request.timeout * 1000)));
        // An empty string turns off even a proxy from the environment, which would look for the
        // address on its own machine.
        if (m_transfer->isToThisMachine) Set(CURLOPT_PROXY, "");
        Set(CURLOPT_ERRORBUFFER, m_error);
        Set(CURLOPT_WRITEDATA, this);
        // A body of exactly `largestAnswer` bytes still passes; one byte more fails the request,
        // and `Finish` then drops what had come.
        Set(
            CURLOPT_WRITEFUNCTION, +[](char* bytes, size_t, size_t size, Carrier* self) {
                std::string& body = self->m_transfer->answer.body;
                if (body.size() + size > self->m_transfer->request.largestAnswer)
                    return size_t(0);  // this aborts the transfer
                body.append(bytes, size);
                return size;
            });
        Set(CURLOPT_HEADERDATA, this);
        Set(
            CURLOPT_HEADERFUNCTION, +[](char* line, size_t, size_t size, Carrier* self) {
                self->AddHeader({line, size});
                return size;
            });
        Set(CURLOPT_NOPROGRESS, 0L);
        Set(CURLOPT_XFERINFODATA, this);
        Set(CURLOPT_XFERINFOFUNCTION, &Carrier::ShowProgress);
        SetBody(request);
        for (const auto& [name, value] : request.headers)
            // An empty value needs a semicolon, otherwise the library omits the header.
            m_headers = curl_slist_append(m_headers, (name + (value.empty() ? ";" : ": " + value)).c_str());
        // Set only once the list is complete, as `SetBody` adds to it too and the first append
        // creates its head.
        Set(CURLOPT_HTTPHEADER, m_headers);
    }
    Carrier(const Carrier&) = delete;
    Carrier& operator=(const Carrier&) = delete;
    ~Carrier() {
        curl_easy_cleanup(m_curl);
        curl_mime_free(m_parts);
        curl_slist_free_all(m_headers);
    }

    CURL* Handle() const { return m_curl; }

    // `Run` calls this after taking the handle out of the multi handle. An answer with status 400
    // or more keeps its body and headers and gets the status line as its error; a transfer that
    // broke off keeps status 0 and loses both.
    void Finish(CURLcode result) {
        HttpAnswer& answer = m_transfer->answer;
        long status = 0;
        curl_off_t uploaded = 0;
        curl_easy_getinfo(m_curl, CURLINFO_RESPONSE_CODE, &status);
        curl_easy_getinfo(m_curl, CURLINFO_SIZE_UPLOAD_T, &uploaded);
        answer.uploaded = uploaded;
        if (result != CURLE_OK || status == 0) {
            // Half an answer counts as none.
            answer.body.clear();
            answer.headers.clear();
            answer.error = m_error[0] ? m_error : curl_easy_strerror(result);
        } else {
            answer.status = int(status);
            if (status >= 400) answer.error = m_statusLine;
        }
        m_transfer->finish(m_transfer);
    }

private:
    template <class T>
    void Set(CURLoption option, T value) {
        curl_easy_setopt(m_curl, option, value);
    }

    // Parts win over a form, and a form over a plain body. The library doesn't copy the text of
    // the latter two, so it stays in `m_form` or the request, which live as long as the handle.
    void SetBody(const HttpRequest& request) {
        if (!request.parts.empty()) {
            m_parts = curl_mime_init(m_curl);
            for (const HttpPart& part : request.parts) {
                curl_mimepart* added = curl_mime_addpart(m_parts);
                curl_mime_name(added, part.field.c_str());
                curl_mime_filename(added, part.fileName.c_str());
                if (!part.type.empty()) curl_mime_type(added, part.type.c_str());
                curl_mime_data(added, part.bytes.data(), part.bytes.size());
            }
            Set(CURLOPT_MIMEPOST, m_parts);
        } else if (request.form || request.body) {
            if (request.form) {
                for (const auto& [name, value] : *request.form)
                    m_form += (m_form.empty() ? "" : "&") + EscapeUrl(name) + "=" + EscapeUrl(value);
            } else {
                m_headers = curl_slist_append(m_headers, "Content-Type:");  // or the library adds its own
            }
            const std::string& body = request.form ? m_form : *request.body;
            Set(CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(body.size()));
            Set(CURLOPT_POSTFIELDS, body.c_str());
            // Known at once here; for parts, `ShowProgress` fills it in from the library.
            m_transfer->answer.uploadSize = int64_t(body.size());
        } else {
            return;
        }
        m_headers = curl_slist_append(m_headers, "Expect:");  // otherwise a large body waits for permission
    }

    // `ETag: abc` with its line end becomes `ETag` and `abc`. The empty line after the headers has
    // no colon and is skipped.
    void AddHeader(std::string_view line) {
        line = line.substr(0, line.find_last_not_of("\r\n") + 1);
        if (line.starts_with("HTTP/")) {  // starts each answer, even of a redirect
            m_statusLine = line;
            m_transfer->answer.headers.clear();
            m_transfer->answer.body.clear();
        }
        size_t colon = line.find(':');
        if (colon == line.npos) return;
        // With nothing after the colon the search gives `npos`, and `min` turns that into an empty
        // value.
        size_t value = std::min(line.find_first_not_of(" \t", colon + 1), line.size());
        m_transfer->answer.headers.emplace_back(line.substr(0, colon), line.substr(value));
    }

    // Curl passes 0 for a size it doesn't know, and the share then stays 0.
    static int ShowProgress(Carrier* self, curl_off_t size, curl_off_t got, curl_off_t uploadSize,
                            curl_off_t sent) {
        auto share = [](curl_off_t part, curl_off_t all) {
            return all > 0 ? float(double(part) / double(all)) : 0;
        };
        float upload = share(sent, uploadSize), download = share(got, size);
        __atomic_store(&self->m_transfer->upload, &upload, __ATOMIC_RELAXED);
        __atomic_store(&self->m_transfer->download, &download, __ATOMIC_RELAXED);
        // Keeps the largest size seen, so a later 0 doesn't erase what `SetBody` set.
        self->m_transfer->answer.uploadSize =
            std::max(self->m_transfer->answer.uploadSize, int64_t(uploadSize));
        return 0;
    }

    std::shared_ptr<Transfer> m_transfer;
    CURL* m_curl;
    curl_mime* m_parts = nullptr;
    curl_slist* m_headers = nullptr;
    std::string m_form, m_statusLine;
    char m_error[CURL_ERROR_SIZE] = {};
};

/// The thread that handles all requests. It runs until the process ends.
class Network {
public:
    Network() {
        curl_global_init(CURL_GLOBAL_ALL);
        m_multi = curl_multi_init();
        curl_multi_setopt(m_multi, CURLMOPT_MAX_HOST_CONNECTIONS, k_connectionsPerHost);
        // The object must outlive the detached thread, so `StartTransfer` never deletes it.
        std::thread([this] { Run(); }).detach();
    }
    void Add(std::shared_ptr<Transfer> transfer) {
        {
            std::lock_guard guard(m_lock);
            m_added.push_back(std::move(transfer));
        }
        // Ends the wait in `Run` at once; without it a new request could lie for up to a second.
        curl_multi_wakeup(m_multi);
    }

private:
    void Run() {
        while (true) {
            std::vector<std::shared_ptr<Transfer>> added;
            {
                std::lock_guard guard(m_lock);
                // Swapped out, so that the lock is held only briefly and `Add` doesn't wait while
                // carriers are set up.
                added.swap(m_added);
            }
            for (auto& transfer : added) {
                auto carrier = std::make_unique<Carrier>(std::move(transfer));
                curl_multi_add_handle(m_multi, carrier->Handle());
                m_carriers.emplace(carrier->Handle(), std::move(carrier));
            }
            int running, left;
            curl_multi_perform(m_multi, &running);
            while (CURLMsg* message = curl_multi_info_read(m_multi, &left)) {
                if (message->msg != CURLMSG_DONE) continue;
                CURLcode result = message->data.result;  // the message is destroyed with its handle
                // Extracting keeps the carrier alive until the end of this round, as the handle
                // must leave `m_multi` before it is cleaned up.
                auto done = m_carriers.extract(message->easy_handle);
                curl_multi_remove_handle(m_multi, done.key());
                done.mapped()->Finish(result);
            }
            curl_multi_poll(m_multi, nullptr, 0, 1000, nullptr);
        }
    }

    CURLM* m_multi;
    std::mutex m_lock;
    std::vector<std::shared_ptr<Transfer>> m_added;
    std::map<CURL*, std::unique_ptr<Carrier>> m_carriers;
};
}  // namespace

void StartTransfer(std::shared_ptr<Transfer> transfer) {
    static auto* network = new Network;
    network->Add(std::move(transfer));
}
