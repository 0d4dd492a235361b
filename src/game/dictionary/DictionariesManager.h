#pragma once

#include "game/core/GameManager.h"
#include "game/core/ResourcesData.h"
#include "game/core/Waiting.h"
#include "platform/Loop.h"
#include "platform/Timer.h"
#include "proto/Dictionary.h"

#include <initializer_list>
#include <map>
#include <string>
#include <vector>

namespace proto::main {
class DictionaryFile;
}
namespace proto::main::dictionaryData {
class spell_Level;
}
namespace services {
class SmartURLLoader;
}
namespace game::connection {
class ClientCommand;
}

namespace game::dictionary {

/// All content of the game in the player's language: texts by key, parameters by name, records by id.
///
/// The server says which files there are; one a language is loaded at the start of each session, when the server
/// changes them and when the player changes the language; one that does not come is asked for until it does, while what
/// there is from an earlier session serves. After "processed" all records are new ones: whoever shows texts or records
/// looks them up again. Records that somebody still holds stay as they were.
class DictionariesManager : public GameManager {
public:
    static constexpr std::string_view PROCESSED = "processed";

    static DictionariesManager& getInstance();

    /// A file has been loaded, in this session or an earlier one.
    bool completed() const { return _isCompleted; }
    /// That of all texts, "en"; empty before the first file.
    const std::string& getCurrentLangCode() const { return _langCode; }
    /// Does nothing for the current language and for one that the server does not have.
    void chooseLocale(const std::string& langCode);
    /// The server has new files, perhaps under the old names. While one is being loaded, only a new name counts.
    void reload(const std::vector<proto::main::DictionaryFile>& files);
    /// Whether it has: what it told may be lost.
    void refresh() override;

    /// All tables at once, for rules that need several. They never change.
    const std::shared_ptr<const proto::Dictionary>& dictionary() const { return _dictionary; }
    /// For tests and tools, which have no server to load from.
    void setDictionary(std::shared_ptr<const proto::Dictionary> dictionary, std::string langCode);

    /// The key itself when there is no text for it.
    std::string getText(std::string_view key) const;
    /// Where a picture or an animation lies; empty when there is none.
    std::string getArt(std::string_view name) const;
    std::string getAnimation(std::string_view name) const;

    // Without a number under that name they warn and give the default.
    int getParameterInt(std::string_view name, int defaultValue = 0) const;
    double getParameterNumber(std::string_view name, double defaultValue = 0) const;
    /// Empty when there is none.
    std::string getParameterString(std::string_view name) const;

    // Records by id or name: null when there is none. Lists: in the order of the ids, if nothing else is said.
    const auto& atlases() const { return _dictionary->atlases.all(); }
    auto getSound(std::string_view title) const { return _dictionary->sounds.find(title); }
    auto getMusicTrack(int id) const { return _dictionary->musicTracks.find(id); }
    auto getMusicPlaylist(std::string_view title) const { return _dictionary->musicPlaylists.find(title); }
    auto getMusicPlaylistType(int type) const { return _dictionary->musicPlaylistTypes.find(type); }

    auto getCell(int cellId) const { return _dictionary->cells.find(cellId); }
    const auto& cells() const { return _dictionary->cells.all(); }
    auto getUserSkill(int skillId) const { return _dictionary->userSkills.find(skillId); }
    auto getSpellSkill(int skillId) const { return _dictionary->spellSkills.find(skillId); }
    auto getEffectSkill(int skillId) const { return _dictionary->effectSkills.find(skillId); }
    auto getSpell(int spellId) const { return _dictionary->spells.find(spellId); }
    std::shared_ptr<const proto::main::dictionaryData::spell_Level> getSpellLevel(int spellId, int level) const;
    /// Type by type, as asked for.
    proto::RecordList<proto::main::dictionaryData::Spell> getSpellsList(
        int cultId, std::initializer_list<int> typeIds) const;
    auto getSpellType(int typeId) const { return _dictionary->spellTypes.find(typeId); }
    auto getModifyingEffect(int effectId) const { return _dictionary->modifyingEffects.find(effectId); }
    auto getFieldEffect(int effectId) const { return _dictionary->fieldEffects.find(effectId); }
    auto getProjectileSystem(std::string_view type) const { return _dictionary->projectileSystems.find(type); }
    const auto& powerFormulas() const { return _dictionary->powerFormulas; }
    auto getEmotion(int emotionId) const { return _dictionary->emotions.find(emotionId); }
    const auto& emotions() const { return _dictionary->emotions.all(); }
    auto getMonster(int monsterId) const { return _dictionary->monsters.find(monsterId); }
    auto getBotUser(int userId) const { return _dictionary->botUsers.find(userId); }

    auto getCult(int cultId) const { return _dictionary->cults.find(cultId); }
    const auto& cults() const { return _dictionary->cults.all(); }
    /// Whose card it is.
    auto getCultByArtikulId(int artikulId) const { return _dictionary->cultsByArtikul.find(artikulId); }
    auto getAvatar(int avatarId) const { return _dictionary->avatars.find(avatarId); }
    /// Gender 0 is the cult's usual avatar.
    std::shared_ptr<const proto::main::dictionaryData::Avatar> getAvatarByCultAndGender(int cultId, int gender) const;
    /// The cults that can be played, in the order in which they are shown.
    std::vector<int> cultIdsWithAvatars() const;
    /// All looks of a cult, by gender.
    const auto& getAllSkins(int cultId) const { return _dictionary->skinsByCult.find(cultId); }

    auto getResource(int resourceId) const { return _dictionary->resources.find(resourceId); }
    const auto& resources() const { return _dictionary->resources.all(); }
    auto getItemArtikul(int artikulId) const { return _dictionary->itemArtikuls.find(artikulId); }
    auto getItemType(int typeId) const { return _dictionary->itemTypes.find(typeId); }
    auto getArtikulGroup(int artikulGroupId) const { return _dictionary->artikulGroups.find(artikulGroupId); }
    auto getItemModifier(int modId) const { return _dictionary->itemModifiers.find(modId); }
    auto getItemModifierGroup(int groupId) const { return _dictionary->itemModifierGroups.find(groupId); }
    auto getItemQuality(int qualityId) const { return _dictionary->itemQualities.find(qualityId); }
    int itemQualityMinValue() const { return _dictionary->itemQualityMinValue; }
    int itemQualityMaxValue() const { return _dictionary->itemQualityMaxValue; }
    // The last of the file first.
    const auto& getRuneLevels(int ruleId) const { return _dictionary->runeLevelsByRule.find(ruleId); }
    const auto& getRuneSlots(int cultId) const { return _dictionary->runeSlotsByCult.find(cultId); }

    auto getPvePointType(int pointTypeId) const { return _dictionary->pvePoints.find(pointTypeId); }
    auto getPveSegment(int segmentId) const { return _dictionary->pveSegments.find(segmentId); }
    auto getPveCombat(int combatId) const { return _dictionary->pveCombats.find(combatId); }
    const auto& getPveCombatsBySegment(int segmentId) const { return _dictionary->pveCombatsBySegment.find(segmentId); }
    // In the order in which they are shown.
    const auto& getPveDialogue(int combatId) const { return _dictionary->pveDialoguesByCombat.find(combatId); }
    const auto& getPveHints(int combatId, int turnNumber) const {
        return _dictionary->pveHintsByCombatAndTurn.find({combatId, turnNumber});
    }

    auto getUserLevel(int levelId) const { return _dictionary->userLevels.find(levelId); }
    auto getMedal(int medalId) const { return _dictionary->medals.find(medalId); }
    const auto& medals() const { return _dictionary->medals.all(); }
    auto getTrigger(int triggerId) const { return _dictionary->triggers.find(triggerId); }
    const auto& triggers() const { return _dictionary->triggers.all(); }
    auto getContentLock(int contentId) const { return _dictionary->contentLocks.find(contentId); }
    auto getDailyQuest(int questId) const { return _dictionary->dailyQuests.find(questId); }
    auto getRatingRank(int rankId) const { return _dictionary->ratingRanks.find(rankId); }
    /// The highest threshold first.
    const auto& ratingRanksList() const { return _dictionary->ratingRanksList; }
    auto getRatingAchievement(int achievementId) const { return _dictionary->ratingAchievements.find(achievementId); }
    /// The lowest rating first.
    const auto& ratingAchievementsList() const { return _dictionary->ratingAchievementsList; }
    const auto& ratingRewards() const { return _dictionary->ratingRewards; }
    const auto& ratingTopRewards() const { return _dictionary->ratingTopRewards; }
    auto getMiniRatingById(int tierId) const { return _dictionary->miniRatings.find(tierId); }
    auto getTournament(int tournamentId) const { return _dictionary->tournaments.find(tournamentId); }

    /// Nothing for a service that is free or unknown.
    core::ResourcesData getServicePrice(int serviceId) const;
    auto getSocial(int socialId) const { return _dictionary->socials.find(socialId); }
    auto getSocialCurrencyTitleById(int socialId) const { return _dictionary->socialCurrencyTitles.find(socialId); }
    auto getBillingOption(int optionId) const { return _dictionary->billingOptions.find(optionId); }
    const auto& billingOptions() const { return _dictionary->billingOptions.all(); }
    auto getPaymentOption(int optionId) const { return _dictionary->paymentOptions.find(optionId); }
    auto getPaymentOptionGroup(int groupId) const { return _dictionary->paymentOptionGroups.find(groupId); }
    auto getIntervalReward(int itemId) const { return _dictionary->intervalRewards.find(itemId); }
    auto getIntervalRewardOption(int optionId) const { return _dictionary->intervalRewardOptions.find(optionId); }
    const auto& continuousRewards() const { return _dictionary->continuousRewards.all(); }
    auto getSlotMachineItem(int itemId) const { return _dictionary->slotMachineItems.find(itemId); }
    const auto& slotMachineItems() const { return _dictionary->slotMachineItems.all(); }
    const auto& slotMachineCombinationsHint() const { return _dictionary->slotMachineCombinationsHint.all(); }
    auto getEventType(int eventId) const { return _dictionary->eventTypes.find(eventId); }
    auto getEventTemplate(int templateId) const { return _dictionary->eventTemplates.find(templateId); }
    auto getEventButtonTitle(int actionId) const { return _dictionary->eventButtonActions.find(actionId); }

    // What a nick may consist of: a set of characters as in "a-z0-9_", and how many.
    const std::string& enterNickRestrict() const { return _dictionary->enterNickRestrict; }
    unsigned enterNickMinChars() const { return _dictionary->enterNickMinChars; }
    unsigned enterNickMaxChars() const { return _dictionary->enterNickMaxChars; }

protected:
    DictionariesManager() = default;
    void handleInit() override;
    void handleDeinit() override;

private:
    struct File {
        std::string langCode;
        std::string fileName;
    };

    std::shared_ptr<connection::ClientCommand> makeFilesQuestion(platform::Callback<void()> answered);
    void rememberFiles(const std::vector<proto::main::DictionaryFile>& files);
    void loadChosen();
    void loadNewer();
    void beginWithoutNewOne();
    const File* chooseFile() const;
    const File* findFile(const std::string& langCode) const;
    bool executeLangCommand(const std::vector<std::string>& arguments);

    void load(const File& file);
    void giveUpLoading();
    void process(const std::string& fileName, std::string bytes);
    void fail();

    void warnOfMissingParameter(std::string_view name, double defaultValue) const;

    std::shared_ptr<const proto::Dictionary> _dictionary = std::make_shared<proto::Dictionary>();
    std::map<std::string, File> _files; ///< On offer, by language.
    std::string _langCode;              ///< Of the tables that we have.
    std::string _fileName;              ///< In which they came.
    std::string _nextLangCode;          ///< Of those that are on their way.
    std::string _chosenLangCode;        ///< By the player, for the life of the process.
    bool _isLoading = false;            ///< Not between two tries.
    bool _isCompleted = false;
    bool _isFreshNeeded = false; ///< Caches may know the next file to load as it was.

    std::shared_ptr<services::SmartURLLoader> _loader;
    platform::Loop::Registration _processing;
    size_t _failedTries = 0;
    platform::Timer _nextTry;
    platform::Timer _patience; ///< Of a session that begins, for its new file.
    bool _isLate = false;      ///< The server may have given things already that only the next file knows.
    core::Waiting _waiting;    ///< For another language.
};

/// Asked so often that it has a short name.
inline DictionariesManager& dic() {
    return DictionariesManager::getInstance();
}

} // namespace game::dictionary

namespace game {
using dictionary::dic;
}
