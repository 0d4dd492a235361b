#pragma once

#include "launcher/provider/IPlatformDataProvider.h"

namespace launcher {

/// A phone has no social network around the game, only a store. The game takes a missing provider for a developer's
/// machine, so this one is always handed over.
class MobilePlatformDataProvider : public IPlatformDataProvider {
public:
    void init() override;
    void getProfiles(const Ids& ids, const SuccessHandler&, const ErrorHandler&) override;
    void rateInStore() override;

protected:
    MobilePlatformDataProvider() = default;
    void initInstance() override;
};

} // namespace launcher
