#pragma once

#include "corelib/ServerTime.h"
#include "game/data/UserNewsContentData.h"
#include "proto/events.pb.h"

#include <memory>
#include <string>

namespace game::data {

class UserNewsData {
public:
    using Message = proto::events::UserNews;

    explicit UserNewsData(const Message& userNews) : _news(userNews), _expiration(int(userNews.expires())) {}

    const Message& userNews() const { return _news; }
    int secondsLeft() const { return _expiration.countdown(); }
    /// Too little time is none.
    bool isActual() const { return secondsLeft() > 5; }
    bool isRead() const { return _news.flags() & READ; }
    void setAsRead(bool isRead = true) { setFlag(READ, isRead); }
    bool areRewardsTaken() const { return _news.flags() & REWARDS_TAKEN; }
    void setAsRewardsTaken(bool areTaken = true) { setFlag(REWARDS_TAKEN, areTaken); }
    bool needsAttention() const { return !isRead() || (!areRewardsTaken() && _news.rewards_size() > 0); }
    /// In the player's language.
    const UserNewsContentData& contentData();

private:
    static constexpr unsigned READ = 1;
    static constexpr unsigned REWARDS_TAKEN = 2;

    void setFlag(unsigned flag, bool isSet) { _news.set_flags((_news.flags() & ~flag) | (isSet ? flag : 0)); }

    Message _news;
    corelib::CountdownData _expiration;
    std::unique_ptr<UserNewsContentData> _content;
    std::string _contentLanguage;
};

} // namespace game::data
