#include "engine/system/http.h"

#include <csignal>

#include <curl/curl.h>

#include "engine/flow/loop.h"
#include "engine/flow/task.h"

namespace {

bool SameName(std::string_view a, std::string_view b) {
    return std::equal(a.begin(), a.end(), b.begin(), b.end(),
                      [](unsigned char x, unsigned char y) { return std::tolower(x) == std::tolower(y); });
}

HttpStandIn& StandIn() {
    static HttpStandIn standIn;
    return standIn;
}

// 1,048,576 bytes, counted over the body alone.
constexpr size_t longestAnswer = 1 << 20;

class Transfer;

// All running transfers; the library moves them on once a frame.
struct Transfers {
    Transfers() {
        // Whoever hangs up while we speak would end the program without a word.
        std::signal(SIGPIPE, SIG_IGN);
        curl_global_init(CURL_GLOBAL_DEFAULT);
        multi = curl_multi_init();
    }
    ~Transfers() {
        curl_multi_cleanup(multi);
        curl_global_cleanup();
    }
    void Poll();

    CURLM* multi;
    // Transfers between their start and their `End`. The subscription `polling` exists only while
    // this is above 0.
    int running = 0;
    Subscription polling;
};
Transfers& All() {
    static Transfers transfers;
    return transfers;
}

// One exchange, from its start to its end or until nobody waits for it.
class Transfer : public Connection {
public:
    Transfer(const HttpRequest& request, HttpAnswer& answer, std::function<void()> done)
        : body(request.body), answer(answer), done(std::move(done)) {
        for (const auto& [name, value] : request.headers)
            headers = curl_slist_append(headers, (name + ": " + value).c_str());
        auto set = [this](CURLoption option, auto value) { curl_easy_setopt(easy, option, value); };
        set(CURLOPT_PRIVATE, this);
        set(CURLOPT_URL, request.url.c_str());
        set(CURLOPT_PROTOCOLS_STR, "http,https");
        bool isPrivate = SameName(std::string_view(request.url).substr(0, 6), "https:");
        set(CURLOPT_REDIR_PROTOCOLS_STR, isPrivate ? "https" : "http,https");
        set(CURLOPT_FOLLOWLOCATION, 1L);
        set(CURLOPT_MAXREDIRS, 10L);
        set(CURLOPT_NOSIGNAL, 1L);
        set(CURLOPT_TIMEOUT_MS, long(request.seconds * 1000));
        set(CURLOPT_HTTPHEADER, headers);
        set(CURLOPT_ERRORBUFFER, reason);
        if (request.method == HttpMethod::Head) set(CURLOPT_NOBODY, 1L);
        if (request.method == HttpMethod::Post) {
            set(CURLOPT_POSTFIELDS, body.data());
            set(CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(body.size()));
        }
        set(CURLOPT_WRITEDATA, this);
        set(
            CURLOPT_WRITEFUNCTION, +[](char* data, size_t, size_t size, Transfer* self) {
                // Checked before appending, so the body never grows past the limit. Taking 0 of
                // the offered bytes makes curl fail with a write error, and the flag lets `Finish`
                // name the real cause.
                self->isTooLong = self->answer.body.size() + size > longestAnswer;
                if (self->isTooLong) return size_t(0);  // ends the transfer
                self->answer.body.append(data, size);
                return size;
            });
        set(CURLOPT_HEADERDATA, this);
        set(
            CURLOPT_HEADERFUNCTION, +[](char* data, size_t, size_t size, Transfer* self) {
                self->ReadHeader({data, size});
                return size;
            });
        curl_multi_add_handle(All().multi, easy);
        // The first transfer starts the polling; the last one to leave stops it in `End`.
        if (All().running++ == 0) All().polling = Loop::On(Phase::Update).Subscribe([](float) { All().Poll(); });
    }
    ~Transfer() override { End(); }

    // Runs both from `Poll` and from the destructor, so a second call must do nothing; the null
    // handle tells. The handle leaves the multi handle before it is destroyed, and the header list
    // is freed only after the handle that uses it.
    void End() override {
        if (!easy) return;
        curl_multi_remove_handle(All().multi, easy);
        curl_easy_cleanup(std::exchange(easy, nullptr));
        curl_slist_free_all(headers);
        if (--All().running == 0) All().polling.End();
    }

    // Called once curl is done, before `End`, because the status is read from the live handle. It
    // stays 0 when no response came. An answer with status 404 gets an error but keeps its body
    // and headers.
    void Finish(CURLcode result) {
        long status = 0;
        curl_easy_getinfo(easy, CURLINFO_RESPONSE_CODE, &status);
        answer.status = int(status);
        if (isTooLong) answer.error = "The answer is longer than 1 MB";
        else if (result != CURLE_OK) answer.error = *reason ? reason : curl_easy_strerror(result);
        else if (status < 200 || status > 299) answer.error = fmt::format("The server answered with status {}", status);
        done();
    }

private:
    // Curl hands over one line at a time, with its line break. "Content-Type: text/html" becomes
    // the name "Content-Type" and the value "text/html"; a status line such as "HTTP/1.1 200 OK"
    // has no colon and is not stored.
    void ReadHeader(std::string_view line) {
        while (!line.empty() && std::isspace(static_cast<unsigned char>(line.back()))) line.remove_suffix(1);
        if (line.starts_with("HTTP/")) answer.headers.clear();  // those of a redirection do not count
        size_t colon = line.find(':');
        if (colon == line.npos) return;
        // With nothing after the colon the search finds no position; the limit to the line's size
        // turns that into an empty value.
        size_t value = std::min(line.find_first_not_of(" \t", colon + 1), line.size());
        answer.headers.emplace_back(line.substr(0, colon), line.substr(value));
    }

    CURL* easy = curl_easy_init();
    curl_slist* headers = nullptr;
    // Curl does not copy the fields of a POST, so they have to live as long as the transfer.
    std::string body;
    // Curl writes its detailed message here. It may stay empty, and then `Finish` takes the
    // general text for the code.
    char reason[CURL_ERROR_SIZE] = "";
    bool isTooLong = false;
    HttpAnswer& answer;
    std::function<void()> done;
};

void Transfers::Poll() {
    int left = 0;
    curl_multi_perform(multi, &left);
    while (CURLMsg* message = curl_multi_info_read(multi, &left)) {
        if (message->msg != CURLMSG_DONE) continue;
        // Copied now, since the message is no longer valid once `End` has removed the handle.
        CURLcode result = message->data.result;
        Transfer* transfer = nullptr;
        curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &transfer);
        // `Finish` resumes the waiting task, which may let go of the transfer. This reference
        // keeps it alive until `End` has returned.
        Ref<Transfer> alive(transfer);
        transfer->Finish(result);
        transfer->End();
    }
}

}  // namespace

std::string HttpAnswer::Header(std::string_view name) const {
    for (const auto& [key, value] : headers)
        if (SameName(key, name)) return value;
    return "";
}

Task<HttpAnswer> Send(HttpRequest request) {
    if (StandIn()) {
        co_await Frames(1);
        co_return StandIn() ? StandIn()(request) : HttpAnswer{"Nobody answers"};
    }
    HttpAnswer answer;
    // `answer` lives in the suspended task's frame, so the transfer's reference to it holds for as
    // long as the task waits.
    co_await Suspend({}, [&](auto resume) { return Subscription(Make<Transfer>(request, answer, resume)); });
    co_return answer;
}

HttpRequest PostJson(std::string url, std::string json) {
    return {std::move(url), HttpMethod::Post, std::move(json), {{"Content-Type", "application/json"}}};
}

// The example in the header gives 784,887,151 seconds after the start of 1970. Curl returns -1 for
// text it can't read.
std::optional<DateTime> ReadHttpDate(const std::string& text) {
    time_t seconds = curl_getdate(text.c_str(), nullptr);
    if (seconds == -1) return {};
    return Date(1970, 1, 1) + std::chrono::seconds(seconds);
}

void SetHttpStandIn(HttpStandIn answer) { StandIn() = std::move(answer); }
