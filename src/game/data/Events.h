#pragma once

#include "corelib/ServerTime.h"
#include "game/data/Constants.h"
#include "proto/EventTags.h"
#include "proto/events.pb.h"

#include <nlohmann/json_fwd.hpp>

#include <functional>
#include <memory>
#include <string>

namespace proto::main::dictionaryData {
class EventTemplate;
class EventType;
} // namespace proto::main::dictionaryData

namespace game::data {

/// Something that happened to the player, to be shown once.
class EventData {
public:
    using Message = proto::events::getUserEvents::response::UserEvent;

    explicit EventData(const Message& userEvent);

    const Message& userEvent() const { return _event; }
    int eventNum() const { return _event.event_num(); }
    int secondsLeft() const { return _expiration.countdown(); }
    /// Null for a kind that the dictionary lacks: it can't be shown.
    const std::shared_ptr<const proto::main::dictionaryData::EventType>& typeDic() const { return _type; }
    const std::shared_ptr<const proto::main::dictionaryData::EventTemplate>& templateDic() const { return _template; }
    /// The dictionary is another one.
    void updateDics();

    /// It does not wait until the player is on the main screen.
    bool isEventUrgent() const;
    bool isRead() const { return _event.flags() & READ; }
    void setAsRead() { _event.set_flags(_event.flags() | READ); }
    bool isRewardsTaken() const { return _event.flags() & REWARDS_TAKEN; }
    void setAsRewardTaken() { _event.set_flags(_event.flags() | REWARDS_TAKEN); }
    /// By `RewardsUtils::FLAG_...`.
    unsigned rewardTypes() const { return _rewardTypes; }

private:
    static constexpr int READ = 1;
    static constexpr int REWARDS_TAKEN = 4;

    Message _event;
    std::shared_ptr<const proto::main::dictionaryData::EventType> _type;
    std::shared_ptr<const proto::main::dictionaryData::EventTemplate> _template;
    unsigned _rewardTypes;
    corelib::CountdownData _expiration;
};

/// Fills the texts of an event's template with its numbers and words.
class EventsUtils {
public:
    using Values = proto::EventTags::Values;
    static Values parseMeta(const EventData& event);

    /// What stands between "$(" and ")$". What is no text (a picture, a price of the store) is given to the function:
    /// it answers the text that belongs there, or none.
    using CreateElement = std::function<std::string(const std::string& tag)>;
    static std::string parseText(const std::string& raw, const EventData& event,
                                 const CreateElement& createElement = {});
};

/// What a news item says in one language. It may be anything: it comes from outside.
class UserNewsContentData {
public:
    explicit UserNewsContentData(const std::string& content, const std::string& langCode);

    std::string title;
    std::string text;
    std::string time; ///< With a placeholder for the time left.
    std::string smallPicture;
    std::string bigPicture;

    bool hasButton() const { return !buttonLabel.empty() && !(buttonScreenName.empty() && buttonUrl.empty()); }
    std::string buttonLabel;
    std::string buttonScreenName;
    std::string buttonScreenTab;
    std::string buttonUrl;

private:
    void readButton(const nlohmann::json& button);
};

class UserNewsData {
public:
    using Message = proto::events::UserNews;

    explicit UserNewsData(const Message& userNews) : _news(userNews), _expiration(int(userNews.expires())) {}

    const Message& userNews() const { return _news; }
    int secondsLeft() const { return _expiration.countdown(); }
    /// Too little time is none.
    bool isActual() const { return secondsLeft() > 5; }
    bool isRead() const { return _news.flags() & READ; }
    void setAsRead() { _news.set_flags(_news.flags() | READ); }
    bool areRewardsTaken() const { return _news.flags() & REWARDS_TAKEN; }
    void setAsRewardsTaken() { _news.set_flags(_news.flags() | REWARDS_TAKEN); }
    bool needsAttention() const { return !isRead() || (!areRewardsTaken() && _news.rewards_size() > 0); }
    /// In the player's language.
    const UserNewsContentData& contentData();

private:
    static constexpr unsigned READ = 1;
    static constexpr unsigned REWARDS_TAKEN = 2;

    Message _news;
    corelib::CountdownData _expiration;
    std::unique_ptr<UserNewsContentData> _content;
    std::string _contentLanguage;
};

struct ActiveSubscriptionData {
    int itemId;
    corelib::CountdownData expirationTimer;
};

} // namespace game::data
