#pragma once

#include <string>

namespace game::assets {

/// Which form of a file is fetched: GPUs take some pictures as they are, and the plain ones take their place where
/// those are missing or no good. What was good once is asked for again.
class FileForm {
public:
    explicit FileForm(std::string url) : _plainUrl(std::move(url)) {}

    void choose();
    /// The chosen one.
    const std::string& url() const { return _url; }
    bool isPlain() const { return _url == _plainUrl; }

    /// It did not come, or can't be used. True when there is another one to be fetched at once.
    bool chooseNext(bool hasCome);

private:
    void choose(const std::string& url);

    std::string _plainUrl;
    std::string _url;
    bool _wasStored = false; ///< It may have been damaged there.
};

} // namespace game::assets
