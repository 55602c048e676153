#pragma once
#include <functional>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "engine/base/date.h"
#include "engine/flow/fwd.h"

ENUM(HttpMethod, Get, Head, Post);

struct HttpRequest {
    std::string url;
    HttpMethod method{};
    std::string body;
    std::vector<std::pair<std::string, std::string>> headers;
    double seconds = 30;  // for the whole exchange
};

// `error` is empty only when the server answered with a status of 200 to 299.
struct HttpAnswer {
    std::string error, body;
    int status = 0;
    std::vector<std::pair<std::string, std::string>> headers;
    std::string Header(std::string_view name) const;  // in any case; empty when missing
};

// Never throws for what the network does. Longer answers than 1 MB are errors, and https never leads to http. The frame
// goes on meanwhile.
Task<HttpAnswer> Send(HttpRequest request);
HttpRequest PostJson(std::string url, std::string json);

// "Tue, 15 Nov 1994 08:12:31 GMT", as in the header "Date".
std::optional<DateTime> ReadHttpDate(const std::string& text);

// Tests answer in place of the network, a frame after the request. An empty function lets requests out again.
using HttpStandIn = std::function<HttpAnswer(const HttpRequest&)>;
void SetHttpStandIn(HttpStandIn answer);
