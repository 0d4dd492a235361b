#pragma once

#include "platform/Object.h"

#include <deque>
#include <map>
#include <memory>
#include <string>
#include <vector>

namespace game::audio {

/// Plays short sounds by their names in the dictionary.
///
/// One file is read at a time; what shall be heard now goes ahead of what is only kept ready. What has been read stays.
class SoundsManager : public platform::Object {
public:
    static SoundsManager& getInstance();

    /// Once a session, when the dictionary is there.
    void init();
    /// At once, or as soon as it has been read. Nothing while the player wants no sounds.
    void playSoundEffect(const std::string& soundKey);
    void stopSoundEffect(const std::string& soundKey);
    void preload(const std::string& soundKey);
    void preloadSoundEffects(const std::vector<std::string>& soundKeys);

protected:
    SoundsManager() = default;

private:
    struct Sound;
    std::shared_ptr<Sound> create(const std::string& soundKey);
    void loadNext();
    void handleLoaded(const std::shared_ptr<Sound>& sound);
    void handleAllowed(bool isAllowed);
    bool isKeyValid(const std::string& soundKey, const char* caller) const;

    std::map<std::string, std::shared_ptr<Sound>> _soundsByKey;
    std::deque<std::shared_ptr<Sound>> _waiting;
    std::shared_ptr<Sound> _loading;
};

} // namespace game::audio
