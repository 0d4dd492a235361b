#pragma once

#include "game/screens/BaseScreen.h"

namespace game::screens {

class UserNewsView;

/// What is new in the game: all of it on the left, one in full on the right.
class NewsScreen : public BaseScreen {
public:
    static constexpr const char* NAME = ScreenNames::NEWS;

protected:
    NewsScreen();
    void createChildren() override;
    void initInstance() override;

private:
    void addNews();
    void addNoNews();

    std::shared_ptr<UserNewsView> _newsView;
    int _newsId = 0; ///< That is being read, in whatever language.
};

} // namespace game::screens
