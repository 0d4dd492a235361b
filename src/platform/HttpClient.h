#pragma once

#include "platform/Callback.h"

#include <cstdint>
#include <memory>
#include <string>
#include <utility>
#include <vector>

namespace platform {

struct HttpRequest {
    std::string url;
    /// Sent as a form: in the address of a GET, in the body of a POST; names and values are escaped.
    std::vector<std::pair<std::string, std::string>> fields = {};
    bool isPost = false;
    /// Without a byte for so long the request has failed; 0 means 30 s. To connect it has 4 s at least.
    int idleTimeoutMilliseconds = 0;
    /// An answer that unpacks to more has failed; 0 means 32 MB. A few bytes on the line can swell to gigabytes.
    int64_t mostBytes = 0;
    /// Nothing kept on the way may answer.
    bool mustBeFresh = false;
    /// Nothing from former requests, neither their connection nor where the host was: that network may be gone.
    bool needsNewConnection = false;
};

/// Who hears of a request. Exactly one of `completed` and `failed` comes, on a later turn than the call.
struct HttpHandlers {
    Callback<void(std::string& body)> completed = {};
    /// Any status outside 2xx ends here too. `isSecurity`: the other side could not prove who it is.
    struct Failure {
        std::string reason;
        int status = 0;
        bool isSecurity = false;
    };
    Callback<void(const Failure&)> failed = {};
    Callback<void(int status)> status = {};
    Callback<void(int64_t loaded, int64_t total)> progress = {}; ///< The total is 0 while unknown.
};

/// A request under way; giving it up closes it and nobody is called any more.
class HttpCall {
public:
    virtual ~HttpCall() = default;
};

/// Requests to web hosts, many at a time, all on the loop.
class HttpClient {
public:
    [[nodiscard]] static std::shared_ptr<HttpCall> send(const HttpRequest& request, HttpHandlers handlers);

    /// "a=1&b=x%20y": as a form travels.
    static std::string encodeFields(const std::vector<std::pair<std::string, std::string>>& fields);
};

} // namespace platform
