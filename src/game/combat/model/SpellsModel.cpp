#include "game/combat/model/SpellsModel.h"

#include "corelib/Logger.h"
#include "game/dictionary/DictionariesManager.h"
#include "proto/Codec.h"
#include "proto/dictionary/duel.pb.h"
#include "proto/main.pb.h"

#include <algorithm>

namespace game::combat {

using corelib::Logger;
using corelib::LogSource;
using proto::main::SpellType;

namespace {

// These two have no names in the protocol.
constexpr int ST_CONSUMABLE = 6;
constexpr int ST_PET = 9;

} // namespace

SpellsModel::SpellsModel(
    const google::protobuf::RepeatedPtrField<proto::combat::playerInfo::Spell>& spells, bool isLeftPlayer) {
    for (const auto& spell : spells) {
        const auto record = dic().getSpell(spell.spell_key().spell_id());
        if (!record || spell.level() < 1 || spell.level() > record->levels_size()) {
            Logger::logWarning(
                LogSource::ofClass<SpellsModel>(), "unknown spell is left out: " + proto::Codec::toText(spell));
            continue;
        }
        const int type = int(record->type_id());
        const auto add = [&](SpellModel::Type modelType) {
            auto model = platform::create<SpellModel>(spell, modelType, isLeftPlayer, record);
            _spellsByKey[model->viewKey()] = model;
            return model;
        };
        if (spell.spell_key().artikul_id() == 0) {
            if (type != SpellType::ST_PASSIVE && type != SpellType::ST_RUNE)
                _pureSpells.push_back(add(SpellModel::TYPE_SPELL));
        } else if (type == SpellType::ST_RUNE) {
            _runes.push_back(add(SpellModel::TYPE_RUNE));
        } else if (type == ST_CONSUMABLE) {
            _consumables.push_back(add(SpellModel::TYPE_CONSUMABLE));
        } else if (type == ST_PET) {
            _pet = add(isLeftPlayer ? SpellModel::TYPE_LEFT_PLAYER_PET : SpellModel::TYPE_RIGHT_PLAYER_PET);
        }
    }
    std::ranges::stable_sort(_pureSpells, {}, [](const auto& model) { return model->spellDic()->sort_order(); });
}

bool SpellsModel::canBeCast(const proto::combat::SpellKey& key) const {
    const auto found = _spellsByKey.find({key.spell_id(), key.artikul_id()});
    if (found == _spellsByKey.end())
        return true;
    const auto& spell = *found->second;
    return spell.state() == SpellModel::STATE_ACTIVE &&
           (spell.type() != SpellModel::TYPE_CONSUMABLE || spell.castCount() > 0);
}

void SpellsModel::applyChanges(
    const google::protobuf::RepeatedPtrField<proto::combat::playerChanges::SpellChanges>& changes) {
    for (const auto& change : changes) {
        const auto model = _spellsByKey.find({change.spell_key().spell_id(), change.spell_key().artikul_id()});
        if (model != _spellsByKey.end())
            model->second->applyChanges(change);
    }
}

void SpellsModel::takeOver(const SpellsModel& truth) {
    for (const auto& [key, spell] : truth._spellsByKey)
        if (const auto model = _spellsByKey.find(key); model != _spellsByKey.end())
            model->second->takeOver(spell->spell());
}

void SpellsModel::updateStatesByPlayersSkills(
    const std::vector<int>& ownSkills, const std::vector<int>& opponentSkills) {
    for (const auto* spells : {&_pureSpells, &_runes, &_consumables})
        for (const auto& model : *spells)
            model->updateByPlayersSkills(ownSkills, opponentSkills);
    if (_pet)
        _pet->updateByPlayersSkills(ownSkills, opponentSkills);
}

} // namespace game::combat
