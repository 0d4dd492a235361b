#pragma once

#include "corelib/Properties.h"
#include "game/core/GameManager.h"
#include "game/core/ResourcesData.h"
#include "game/core/ServerRequester.h"

#include <vector>

namespace proto::common {
class UserInfo;
}
namespace proto::main {
class getStartUserInfo_Response;
class SkillCacheInfo;
} // namespace proto::main

namespace game::managers {

/// Who plays: the player's card, balance and skills, as the server tells them. Others ask here what the player
/// can pay, and send the player to the bank.
class UserManager : public GameManager {
public:
    /// The balance is another one.
    static constexpr std::string_view RESOURCES_CHANGED = "resourcesChanged";
    /// The server has given something: `ResourcesData` with what is more than before.
    static constexpr std::string_view RESOURCES_ADDED_BY_EVENT = "resourcesAddedByEvent";
    static constexpr std::string_view USER_INFO_CHANGED = "userInfoChanged";
    /// The player has chosen another avatar or another look of his: it is on the card.
    static constexpr std::string_view LOOK_CHANGED = "lookChanged";
    static constexpr std::string_view SKILLS_CHANGED = "skillChanged";
    /// The start-up answer has come once more.
    static constexpr std::string_view START_INFO_CHANGED = "startInfoChanged";

    /// The start-up answer: everything about a player at once.
    using StartUserInfo = proto::main::getStartUserInfo_Response;

    static UserManager& getInstance();

    /// Null before the start-up answer.
    const proto::common::UserInfo* userInfo() const { return _userInfo.get(); }
    /// What this session began with, or goes on with. Managers that start later take their part of it from here.
    const std::shared_ptr<const StartUserInfo>& startUserInfo() const { return _startUserInfo; }
    /// The session's player is not that of the session before: whatever a manager has kept is another's.
    bool isAnotherPlayer() const { return _isAnotherPlayer; }

    int userId() const;
    std::string nick() const;
    int avatarId() const;
    int cultId() const;
    int gender() const;
    int userLevel() const;
    const core::ResourcesData& resources() const { return _resources; }
    const std::vector<int>& userSkills() const { return _userSkills; }
    int getUserSkillValue(int skillId) const;
    bool canChangeNickForFree() const { return !_isNickChanged; }
    bool isPremium() const;
    bool isTutorialCompleted() const;
    static bool isUserHuman(int userId) { return userId >= FIRST_HUMAN_ID; }

    bool hasResources(const core::ResourcesData& price) const { return _resources.greaterThen(price); }
    /// Tells the player what is lacking.
    bool checkResourcesAndShowWindow(const core::ResourcesData& price);
    /// Ahead of the server, whose balance follows.
    void fakeAddResources(const core::ResourcesData& resources, bool positive);
    void requestGetBalance();
    void refresh() override;
    bool canOpenBank(int resourceId) const;
    void openBank(int resourceId);

    /// The player's own with no id.
    void requestGetUserInfo(platform::Callback<void(StartUserInfo& info)> callback, int userId = 0);

    struct Changes {
        std::string nick;
        int cultId = -1;
        int gender = -1;
    };
    /// False when there is nothing to change: then nobody is called.
    bool requestChangeUserInfo(const Changes& changes, Handler succeeded = {}, Handler failed = {});

    /// All that analytics knows of a player.
    corelib::Properties getFullUserPropertiesForLogging() const;

protected:
    UserManager() = default;
    void initInstance() override;
    void handleInit() override;

private:
    static constexpr int FIRST_HUMAN_ID = 100000;

    void handleStartUserInfo(StartUserInfo& info);
    void handleLaterUserInfo(StartUserInfo& info);
    void handleServerEvent(int eventId, Message* event);
    void applyServerEvent(int eventId, Message* event);

    void setBalance(core::ResourcesData balance);
    void changeBalance(const core::ResourcesData& balance);
    void setSkillCache(const proto::main::SkillCacheInfo& skillCacheInfo);
    void changeSkills(const proto::main::SkillCacheInfo& skillCacheInfo);
    void changeAppearance(int avatarId);
    /// The avatar that belongs to the card's cult and gender.
    void updateAvatar();

    corelib::Properties balanceProperties() const;
    corelib::Properties getPropertiesForLogging() const;

    std::unique_ptr<proto::common::UserInfo> _userInfo;
    std::shared_ptr<const StartUserInfo> _startUserInfo;
    bool _isAnotherPlayer = false;
    core::ResourcesData _resources;
    std::vector<int> _userSkills;
    int _skillCacheStrength = 0;
    bool _isNickChanged = false;

    struct EarlyEvent {
        int id;
        std::shared_ptr<Message> message;
    };
    bool _isStartInfoIn = false;
    std::vector<EarlyEvent> _earlyEvents; ///< Came before the start-up answer.
};

} // namespace game::managers
