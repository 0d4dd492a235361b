#pragma once

#include <google/protobuf/message.h>

#include <memory>
#include <random>

namespace tests {

/// What a server tells of a duel once it has gone mad, the same for each seed: known kinds of events in any order, with
/// places beside the field, players and spells that nobody knows, and numbers beyond all measure among sound ones.
class WildEvents {
public:
    WildEvents(unsigned seed, int me, int him) : _dice(seed), _userIds{me, him, me, him, 5, 0} {}

    struct Event {
        int id;
        std::shared_ptr<const google::protobuf::Message> message;
    };
    /// Anything that is told between the beginning and the end.
    Event next();

    int below(int end) { return int(_dice() % unsigned(end)); }

private:
    void fill(google::protobuf::Message& message);
    void addValue(google::protobuf::Message& message, const google::protobuf::FieldDescriptor& field);
    int numberFor(const std::string& name);

    std::mt19937 _dice;
    std::vector<int> _userIds;
};

} // namespace tests
