#include "game/core/ResourcesData.h"

#include "platform/Numbers.h"

#include <algorithm>
#include <cmath>

namespace game::core {

namespace {

int longest(const std::vector<int>& a, const std::vector<int>& b) {
    return int(std::max(a.size(), b.size()));
}

} // namespace

void ResourcesData::setAmount(int resourceId, int amount) {
    if (resourceId < 1)
        return;
    if (_amounts.size() < size_t(resourceId))
        _amounts.resize(size_t(resourceId));
    _amounts[size_t(resourceId) - 1] = amount;
}

bool ResourcesData::isZero() const {
    return std::ranges::all_of(_amounts, [](int amount) { return amount == 0; });
}

bool ResourcesData::isEqual(const ResourcesData& other) const {
    return greaterThen(other) && other.greaterThen(*this);
}

bool ResourcesData::greaterThen(const ResourcesData& other) const {
    for (int id = 1; id <= longest(_amounts, other._amounts); ++id) {
        if (amount(id) < other.amount(id))
            return false;
    }
    return true;
}

int ResourcesData::getResourceId() const {
    const auto found = std::ranges::find_if(_amounts, [](int amount) { return amount > 0; });
    return found == _amounts.end() ? 1 : int(found - _amounts.begin()) + 1;
}

template <class Operation>
ResourcesData& ResourcesData::combine(const ResourcesData& other, Operation operation) {
    _amounts.resize(size_t(longest(_amounts, other._amounts)));
    for (size_t i = 0; i < _amounts.size(); ++i)
        _amounts[i] = operation(unsigned(_amounts[i]), unsigned(other.amount(int(i) + 1))); // Unsigned wraps quietly.
    return *this;
}

ResourcesData& ResourcesData::addition(const ResourcesData& other) {
    return combine(other, [](unsigned a, unsigned b) { return int(a + b); });
}

ResourcesData& ResourcesData::subtraction(const ResourcesData& other) {
    return combine(other, [](unsigned a, unsigned b) { return int(a - b); });
}

ResourcesData& ResourcesData::multiplicationAndCeil(double multiplier) {
    for (int& amount : _amounts)
        amount = platform::toInt(std::ceil(amount * multiplier));
    return *this;
}

ResourcesData& ResourcesData::removeNegative() {
    for (int& amount : _amounts)
        amount = std::max(amount, 0);
    return *this;
}

std::string ResourcesData::toString() const {
    std::string text = "ResourcesData [ ";
    for (size_t i = 0; i < _amounts.size(); ++i)
        text += (i > 0 ? " | " : "") + std::to_string(_amounts[i]);
    return text + " ]";
}

void ResourcesData::addToLogProperties(corelib::Properties& properties, std::string_view prefix) const {
    const auto add = [&](std::string_view key, int amount) {
        properties.set(prefix.empty() ? std::string(key) : std::string(prefix) + "_" + std::string(key), amount);
    };
    add("coins", coins());
    add("rubies", diamonds());
    add("shatters", shatters());
    add("marks", marks());
    add("onyxes", onyxes());
    add("pet_food", petFood());
}

} // namespace game::core
