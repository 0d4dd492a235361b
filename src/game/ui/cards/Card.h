#pragma once

#include "game/ui/RecordImage.h"
#include "game/ui/text/GameTextField.h"
#include "toolkit/component/groups/SimpleGroup.h"

namespace game::ui {

/// The base of the flat cards: a picture as large as the card, and marks upon it that stand at the same place on every
/// card. What the dictionary does not know stays empty.
///
/// Cards take no touches of their own; `CardsFactory` makes them.
class Card : public toolkit::SimpleGroup {
public:
    static constexpr double WIDTH = 310;
    static constexpr double HEIGHT = 420;

protected:
    Card() = default;
    void createChildren() override;
    void initInstance() override;

    /// None: that of cards which have no face of their own.
    void showFace(const std::string& dicLink);
    /// That one, and in its middle what the card is about.
    void showPlainFace(const std::string& pictureLink);
    const std::shared_ptr<RecordImage>& face() const { return _face; }

    void showQuality(int qualityId);
    void showType(const std::string& iconLink);
    void showAmount(const std::string& amount);

private:
    std::shared_ptr<RecordImage> _face;
    std::shared_ptr<RecordImage> _rim; ///< In the colour of the quality, to be seen from across the table.
    std::shared_ptr<RecordImage> _picture;
    std::shared_ptr<RecordImage> _typeIcon;
    std::shared_ptr<RecordImage> _qualityIcon;
    std::shared_ptr<GameTextField> _amount;
};

} // namespace game::ui
