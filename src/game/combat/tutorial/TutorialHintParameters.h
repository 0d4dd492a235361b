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
    /// The case, if it is a special one, is part of the sentence: " for …".
    void requireAll(const std::string& specialCase = "") const { require(_names.size(), specialCase); }
    void require(size_t count, const std::string& specialCase = "") const;
    /// 1 is the player on the left, 2 his opponent.
    bool isLeftPlayer(size_t index) const;
    int number(size_t index, int least, int most) const;
    int number(size_t index) const;
    /// What the parameters say can't be done.
    [[noreturn]] void fail(const std::string& reason) const;

private:
    [[noreturn]] void fail(const std::string& subject, const std::string& reason) const;
    std::string signature() const;

    Record _record;
    std::string _kind;
    std::vector<std::string> _names;
};

} // namespace game::combat
