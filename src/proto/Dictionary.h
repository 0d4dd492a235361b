#pragma once

#include "proto/Tables.h"
#include "proto/dictionary/names.h"

#include <string>
#include <string_view>

namespace proto {

struct DictionaryReading;

/// All content of the game in one language, ready to be looked up. It never changes: a new file gives a new one, which
/// takes over what the file lacks from the one before.
///
/// A new table is a line here and one in Dictionary.cpp that fills it; `dic().dictionary()->cells.find(7)` reads it.
struct Dictionary {
    /// From the bytes of a file. Takes some tenths of a second with a large one and may run on a worker.
    static DictionaryReading read(std::string_view file, std::shared_ptr<const Dictionary> previous = nullptr);

    using Pair = std::pair<int, int>;

    // Texts, numbers and media.
    NamedTable<main::dictionaryData::Text> texts;
    NamedTable<main::dictionaryData::Parameter> parameters;
    NamedTable<main::dictionaryData::Art> arts;
    NamedTable<main::dictionaryData::Animation> animations;
    Table<main::dictionaryData::Atlas> atlases;
    NamedTable<main::dictionaryData::Sound> sounds;
    Table<main::dictionaryData::MusicTrack> musicTracks;
    NamedTable<main::dictionaryData::MusicPlaylist> musicPlaylists;
    Table<main::dictionaryData::MusicPlaylistType> musicPlaylistTypes;

    // The duel.
    Table<main::dictionaryData::Cell> cells;
    Table<main::dictionaryData::Skill> userSkills;
    Table<main::dictionaryData::Skill> spellSkills;
    Table<main::dictionaryData::Skill> effectSkills;
    Table<main::dictionaryData::Spell> spells;
    Groups<main::dictionaryData::Spell, Pair> spellsByTypeAndCult;
    Table<main::dictionaryData::SpellType> spellTypes;
    Table<main::dictionaryData::ModifyingEffect> modifyingEffects;
    Table<main::dictionaryData::FieldEffect> fieldEffects;
    NamedTable<main::dictionaryData::ProjectileSystem> projectileSystems;
    RecordList<main::dictionaryData::PowerFormula> powerFormulas;
    Table<main::dictionaryData::Emotion> emotions;
    Table<main::dictionaryData::Monster> monsters;
    Table<main::dictionaryData::BotUser> botUsers;

    // Avatars.
    Table<main::dictionaryData::Cult> cults;
    Table<main::dictionaryData::Cult> cultsByArtikul;
    Table<main::dictionaryData::Avatar> avatars;
    Table<main::dictionaryData::Avatar> avatarsByCult; ///< The usual look of each cult.
    Table<main::dictionaryData::Avatar, Pair> avatarsByCultAndGender;
    Groups<main::dictionaryData::Avatar> skinsByCult;

    // Items.
    Table<main::dictionaryData::Resource> resources;
    Table<main::dictionaryData::ItemArtikul> itemArtikuls;
    Table<main::dictionaryData::ItemType> itemTypes;
    Table<main::dictionaryData::ArtikulGroup> artikulGroups;
    Table<main::dictionaryData::ItemModifier> itemModifiers;
    Table<main::dictionaryData::ItemModifierGroup> itemModifierGroups;
    Table<main::dictionaryData::ItemQuality> itemQualities;
    int itemQualityMinValue = 0;
    int itemQualityMaxValue = 0;
    Groups<main::dictionaryData::RuneLevel> runeLevelsByRule;
    Groups<main::dictionaryData::RuneCultSlot> runeSlotsByCult;

    // The campaign.
    Table<main::dictionaryData::PvePoint> pvePoints;
    Table<main::dictionaryData::PveSegment> pveSegments;
    Table<main::dictionaryData::PveCombat> pveCombats;
    Groups<main::dictionaryData::PveCombat> pveCombatsBySegment;
    Groups<main::dictionaryData::PveDialogue> pveDialoguesByCombat;
    Groups<main::dictionaryData::PveHint, Pair> pveHintsByCombatAndTurn;

    // Progress and competition.
    Table<main::dictionaryData::UserLevel> userLevels;
    Table<main::dictionaryData::Medal> medals;
    Table<main::dictionaryData::Trigger> triggers;
    Table<main::dictionaryData::ContentLock> contentLocks;
    Table<main::dictionaryData::DailyQuests> dailyQuests;
    Table<main::dictionaryData::RatingRank> ratingRanks;
    RecordList<main::dictionaryData::RatingRank> ratingRanksList; ///< The highest threshold first.
    Table<main::dictionaryData::RatingAchievement> ratingAchievements;
    RecordList<main::dictionaryData::RatingAchievement> ratingAchievementsList; ///< The lowest rating first.
    RecordList<main::dictionaryData::RatingReward> ratingRewards;
    RecordList<main::dictionaryData::RatingTopReward> ratingTopRewards;
    Table<main::dictionaryData::MiniRating> miniRatings;
    Table<main::dictionaryData::Tournament> tournaments;

    // Offers, rewards and events.
    Table<main::dictionaryData::Service> services;
    Table<main::dictionaryData::Social> socials;
    Table<main::dictionaryData::SocialCurrencyTitle> socialCurrencyTitles;
    Table<main::dictionaryData::BillingOption> billingOptions; ///< Those of payment and of interval reward options.
    Table<main::dictionaryData::PaymentOption> paymentOptions;
    Table<main::dictionaryData::PaymentOptionsGroup> paymentOptionGroups;
    Table<main::dictionaryData::IntervalReward> intervalRewards;
    Table<main::dictionaryData::IntervalRewardOption> intervalRewardOptions;
    Table<main::dictionaryData::ContinuousReward> continuousRewards;
    Table<main::dictionaryData::SlotMachineItem> slotMachineItems;
    Table<main::dictionaryData::SlotMachineCombinationsHint> slotMachineCombinationsHint;
    Table<main::dictionaryData::EventType> eventTypes;
    Table<main::dictionaryData::EventTemplate> eventTemplates;
    Table<main::dictionaryData::EventButtonAction> eventButtonActions;

    // What a nick may consist of: a set of characters as in "a-z0-9_", and how many.
    std::string enterNickRestrict;
    unsigned enterNickMinChars = 0;
    unsigned enterNickMaxChars = 0;
};

struct DictionaryReading {
    std::shared_ptr<const Dictionary> dictionary; ///< Null when the file is refused.
    std::string error;                            ///< Why it is.
    size_t inflatedSize = 0;
};

} // namespace proto
