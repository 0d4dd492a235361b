#include "services/files/FileRequestData.h"

#include "corelib/StringUtil.h"
#include "platform/Guard.h"

#include <algorithm>

namespace services {

namespace {

template <class Callback>
void addOnce(std::vector<Callback>& callbacks, const Callback& callback) {
    if (callback && std::find(callbacks.begin(), callbacks.end(), callback) == callbacks.end())
        callbacks.push_back(callback);
}

// Each is taken out before it is called: who joins meanwhile is served too.
template <class Callback, class... Args>
void callAll(std::vector<Callback>& callbacks, const Args&... args) {
    while (!callbacks.empty()) {
        const auto callback = std::move(callbacks.front());
        callbacks.erase(callbacks.begin());
        platform::Guard::run([&] { callback(args...); });
    }
}

} // namespace

FileRequestData::FileRequestData(std::string baseUrl, std::string relativeUrl)
    : _baseUrl(std::move(baseUrl)), _relativeUrl(std::move(relativeUrl)) {}

std::string FileRequestData::version() const {
    const size_t query = _relativeUrl.find('?');
    if (query == std::string::npos)
        return "";
    const auto halves = corelib::StringUtil::split(std::string_view(_relativeUrl).substr(query + 1), '=');
    return halves.size() > 1 ? halves[1] : "";
}

void FileRequestData::addCompleteCallback(const FileCompleteCallback& callback) {
    addOnce(_completeCallbacks, callback);
}
void FileRequestData::addFailCallback(const FileFailCallback& callback) {
    addOnce(_failCallbacks, callback);
}

void FileRequestData::join(const FileRequestData& other) {
    for (const auto& callback : other._completeCallbacks)
        addCompleteCallback(callback);
    for (const auto& callback : other._failCallbacks)
        addFailCallback(callback);
    isToBeStored |= other.isToBeStored;
    urgency = std::min(urgency, other.urgency);
}

void FileRequestData::callCompleteCallbacks(const FileBytes& bytes) {
    callAll(_completeCallbacks, _relativeUrl, bytes);
}
void FileRequestData::callFailCallbacks() {
    callAll(_failCallbacks, _relativeUrl);
}

} // namespace services
