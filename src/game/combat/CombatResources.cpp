#include "game/combat/CombatResources.h"

#include "game/animation/AnimationManager.h"
#include "game/assets/GameTexturesManager.h"
#include "game/audio/SoundsManager.h"
#include "game/combat/model/Combat.h"
#include "game/combat/model/CombatUserData.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/managers/UserManager.h"
#include "proto/dictionary/avatars.pb.h"
#include "proto/dictionary/duel.pb.h"
#include "proto/main.pb.h"

namespace game::combat {

using assets::GameTexturesManager;
using dictionary::DictionariesManager;
using managers::UserManager;
using proto::combat::SpellSkills;
using proto::main::SpellType;

namespace {

struct Indicator {
    const char* action;
    const char* textureKey;
};
constexpr Indicator INDICATORS[] = {
    {"stun", "combat.battle_indicator.stun"},
    {"silence", "combat.battle_indicator.silence"},
    {"match5", "combat.battle_indicator.5_in_a_row"},
    {"refill", "combat.battle_indicator.no_turns"},
};
constexpr const char* SAVED_TEXTURES[] = {
    "bubble.bg", "bubble.decor_center", "bubble.decor_side", "combat.coin.side_1", "combat.coin.side_2"};
constexpr const char* RESULT_BACKGROUND = "leagues.bg_image";
constexpr const char* MASKS_OF_FALL[] = {"death_animation.mask_top", "death_animation.mask_bottom"};
constexpr const char* ANIMATIONS[] = {"combat.state_indicator", "combat.turn_indicator", "combat.wait_indicator",
    "combat.right_stat_bg", "tutorial_pointer", "combat.shield", "matcher.clash", "avatar_info.light"};

display::TexturePtr textureByLink(const std::string& link, bool isSaved = false) {
    return GameTexturesManager::getInstance().getTextureByDicLink(link, {.isSaved = isSaved});
}

template <class Map, class Key>
display::TexturePtr findTexture(const Map& textures, const Key& key) {
    const auto found = textures.find(key);
    return found == textures.end() ? nullptr : found->second;
}

} // namespace

CombatResources& CombatResources::getInstance() {
    static const auto instance = platform::create<CombatResources>();
    return *instance;
}

void CombatResources::initInstance() {
    animation::AnimationManager::getInstance(); // At the end of the program it is still there when we let go.
}

void CombatResources::handleInit() {
    loadCommonResources();
    listen(dic(), DictionariesManager::PROCESSED, {this, &CombatResources::loadCommonResources});
    listen(
        UserManager::getInstance(), UserManager::USER_INFO_CHANGED, {this, &CombatResources::preloadResourcesForUser});
    listen(Combat::getState(), CombatState::CHANGE, {this, &CombatResources::handleCombatState});
    completeInit();
}

void CombatResources::handleDeinit() {
    _elixirs = {};
}

void CombatResources::activate() {
    preloadResourcesForUser();
}

/// Again with each dictionary: what is there already costs nothing.
void CombatResources::loadCommonResources() {
    const auto former = std::exchange(_commonAnimations, {}); // Until all have been asked for anew.
    for (const auto& cell : dic().cells()) {
        _cellTextures[cell->cell_id()] = textureByLink(cell->picture());
        if (!cell->sound_key().empty())
            audio::SoundsManager::getInstance().preload(cell->sound_key());
        if (const auto system = dic().getProjectileSystem("cell_" + std::to_string(cell->cell_id())))
            for (const auto& link : {system->emitter_animation(), system->projectile_animation()})
                _commonAnimations.push_back(PreloadedAnimation::of(link));
    }
    for (const int skillId : {SpellSkills::SS_COOLDOWN, SpellSkills::SS_SILENCE})
        if (const auto skill = dic().getSpellSkill(skillId))
            textureByLink(skill->small_icon(), true);
    for (const char* key : SAVED_TEXTURES)
        GameTexturesManager::getInstance().getTextureByDicKey(key, {.isSaved = true});
    for (const auto& [action, textureKey] : INDICATORS)
        _indicatorTextures[action] = GameTexturesManager::getInstance().getTextureByDicKey(textureKey);
    for (const char* name : ANIMATIONS)
        _commonAnimations.push_back(PreloadedAnimation::of(dic().getAnimation(name), true));
}

CombatResources::AvatarMedia CombatResources::AvatarMedia::of(int avatarId) {
    AvatarMedia media{.avatarId = avatarId};
    const auto avatar = dic().getAvatar(avatarId);
    if (!avatar)
        return media;
    if (avatar->animation().empty())
        media.pictures.push_back(textureByLink(avatar->full_picture()));
    else
        media.animations.push_back(PreloadedAnimation::of(avatar->animation()));
    for (const auto& spell : dic().getSpellsList(avatar->cult_id(), {SpellType::ST_ABILITY, SpellType::ST_PASSIVE})) {
        media.pictures.push_back(textureByLink(spell->small_icon()));
        media.spells.add(*spell);
    }
    return media;
}

void CombatResources::preloadResourcesForUser() {
    if (const int avatarId = UserManager::getInstance().avatarId(); avatarId != _user.avatarId)
        _user = AvatarMedia::of(avatarId);
}

void CombatResources::preloadResourcesForOpponent(int avatarId) {
    if (avatarId == _user.avatarId)
        _opponent = {};
    else if (avatarId != _opponent.avatarId)
        _opponent = AvatarMedia::of(avatarId);
}

void CombatResources::handleCombatState() {
    const auto& state = Combat::getState();
    switch (state.currentStateId()) {
    case CombatState::PREPARING:
        preloadResourcesForOpponent(state.waiting()->opponent->userInfo.avatar_id());
        return;
    case CombatState::GAME:
        prepareForCombat();
        return;
    case CombatState::RESULT:
    case CombatState::OUT:
        _elixirs = {};
        return;
    case CombatState::IDLE:
    case CombatState::REQUEST:
    case CombatState::MATCHING:
        return;
    }
}

void CombatResources::prepareForCombat() {
    auto& textures = GameTexturesManager::getInstance();
    textures.getTextureByDicKey(RESULT_BACKGROUND, {.isSaved = true, .hasMipMaps = false});
    for (const char* mask : MASKS_OF_FALL)
        textures.getTextureByDicKey(mask, {.isSaved = true});
    _fall = PreloadedAnimation::of(dic().getAnimation("combat.death"));
    const auto& players = Combat::getCurrent()->model()->instantPlayers();
    preloadResourcesForOpponent(players.rightPlayer().userInfo().avatar_id()); // A resumed duel presents nobody.
    SpellsMedia elixirs;
    for (const auto* player : {&players.leftPlayer(), &players.rightPlayer()})
        for (const auto& elixir : player->spells().consumables())
            elixirs.add(*elixir->spellDic());
    _elixirs = std::move(elixirs);
}

display::TexturePtr CombatResources::getCellTexture(int cellId) const {
    return findTexture(_cellTextures, cellId);
}

std::string CombatResources::getCellSoundName(int cellId) const {
    const auto cell = dic().getCell(cellId);
    return cell ? cell->sound_key() : std::string();
}

display::TexturePtr CombatResources::getIndicatorTexture(const std::string& action) const {
    return findTexture(_indicatorTextures, action);
}

bool CombatResources::areEffectAnimationsInSpell(const proto::combat::SpellKey& spellKey) const {
    const int spellId = spellKey.spell_id();
    if (spellKey.artikul_id())
        return _elixirs.hasEffectAnimations(spellId);
    return _user.spells.hasEffectAnimations(spellId) || _opponent.spells.hasEffectAnimations(spellId);
}

} // namespace game::combat
