#pragma once

#include "corelib/Properties.h"

#include <string>
#include <string_view>
#include <vector>

namespace game::core {

/// Amounts of the game's resources: a balance, a price, a reward. What was never set is 0. Resources go by the ids of
/// `proto::common::Resources`, which count from 1.
class ResourcesData {
public:
    ResourcesData() = default;
    /// Amounts in the order of the ids, as messages hold them.
    template <class Amounts>
    requires requires(const Amounts& amounts) { *amounts.begin() + 1; }
    explicit ResourcesData(const Amounts& amounts) : _amounts(amounts.begin(), amounts.end()) {}

    /// Views put a "+" before each amount.
    bool isReward = false;

    int amount(int resourceId) const {
        return resourceId > 0 && size_t(resourceId) <= _amounts.size() ? _amounts[size_t(resourceId) - 1] : 0;
    }
    void setAmount(int resourceId, int amount);
    const std::vector<int>& resourcesRaw() const { return _amounts; }

    int coins() const { return amount(1); }
    int diamonds() const { return amount(2); }
    int inks() const { return amount(3); }
    int experience() const { return amount(4); }
    int licences() const { return amount(5); }
    int oldLicences() const { return amount(6); }
    int shatters() const { return amount(7); }
    int marks() const { return amount(8); }
    int onyxes() const { return amount(9); }
    int petFood() const { return amount(10); }

    bool isZero() const;
    bool isEqual(const ResourcesData& other) const;
    /// At least as much of everything: the balance can pay the price.
    bool greaterThen(const ResourcesData& other) const;
    /// The first with a positive amount; coins when there is none.
    int getResourceId() const;

    // These change the amounts in place and return them, so that they chain.
    ResourcesData& addition(const ResourcesData& other);
    ResourcesData& subtraction(const ResourcesData& other);
    /// Upward to whole amounts.
    ResourcesData& multiplicationAndCeil(double multiplier);
    ResourcesData& removeNegative();

    std::string toString() const;
    /// For analytics: "coins", "rubies" ..., each after the prefix and "_" when there is one.
    void addToLogProperties(corelib::Properties& properties, std::string_view prefix = {}) const;

private:
    template <class Operation>
    ResourcesData& combine(const ResourcesData& other, Operation operation);

    std::vector<int> _amounts;
};

} // namespace game::core
