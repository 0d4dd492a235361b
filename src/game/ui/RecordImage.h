#pragma once

#include "toolkit/component/SmartImage.h"

#include <string>

namespace game::ui {

/// A picture that a record of the dictionary names by a link. A record that names none leaves no gap.
class RecordImage : public toolkit::SmartImage {
public:
    void setLink(const std::string& dicLink);
    void setTexture(toolkit::TexturePtr texture) override;
    /// A larger picture is shown smaller; 0: as large as it is.
    void setMaxSize(double pixels);

protected:
    explicit RecordImage(std::string dicLink = {}, double maxSize = 0)
        : _initialLink(std::move(dicLink)), _maxSize(maxSize) {}
    void initInstance() override;

private:
    void fit();

    std::string _initialLink;
    double _maxSize;
};

} // namespace game::ui
