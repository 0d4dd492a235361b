#pragma once

#include <memory>
#include <string>
#include <vector>

namespace proto::main::dictionaryData {
class PveHint;
}

namespace game::combat {

/// The numbers of a hint's record. Whoever wrote one that makes no sense is told which, and what it should be.
class TutorialHintParameters {
public:
    using Record = std::shared_ptr<const proto::main::dictionaryData::PveHint>;

    /// The kind begins the sentence "… hint must have …".
    TutorialHintParameters(Record record, std::string kind, std::vector<std::string> names)
        : _record(std::move(record)), _kind(std::move(kind)), _names(std::move(names)) {}

    // All of them throw.
    void requireAll() const { require(_names.size()); }
    void require(size_t count) const;
    /// 1 is the player on the left, 2 his opponent.
    bool isLeftPlayer(size_t index) const;
    int number(size_t index, int least, int most) const;
    int number(size_t index) const;
    [[noreturn]] void fail(const std::string& reason) const;

private:
    std::string signature() const;

    Record _record;
    std::string _kind;
    std::vector<std::string> _names;
};

} // namespace game::combat
