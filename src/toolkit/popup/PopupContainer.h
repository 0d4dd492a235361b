#pragma once

#include "toolkit/component/groups/Group.h"
#include "toolkit/utils/Patience.h"

#include <optional>

namespace toolkit {

/// The base of every window. It shows itself when all that it needs has arrived; after ten seconds it shows what there
/// is, if the internet can be reached at all. Closed, it is gone: it is not opened again.
class PopupContainer : public Group {
public:
    // Set by the window itself or by whoever opens it, before it opens.
    bool isModal = false; ///< Taps outside, Escape and Back don't close it.
    bool autoCentering = true;
    bool animateShow = true;
    bool showBg = false; ///< Darkens all that lies below.
    uint32_t bgColor = 0;
    double bgAlpha = 0.8;
    bool canBeClosed = true;

    /// What counts as inside, in our own coordinates. None: no tap is outside.
    const std::optional<display::Rectangle>& contentRect() const { return _contentRect; }
    virtual std::string title() const { return {}; }

    bool isReadyToShow() const override { return _isForcedReady || Group::isReadyToShow(); }

    virtual void open();
    virtual void close();

protected:
    PopupContainer() = default;

    void createChildren() override;
    void destroy() override;

    void handleSizeUpdated() override;
    virtual void handleNotReadyForOpen();
    virtual void handleReadyForOpen();
    /// The dark background, if there is one, for who wants it otherwise.
    virtual void handleShown(display::DisplayObject* /*background*/) {}
    virtual void handleClose();

    std::optional<display::Rectangle> _contentRect = display::Rectangle();

private:
    void stopWaiting();
    void forceReady();

    bool _isForcedReady = false;
    std::shared_ptr<Patience> _patience;
};

} // namespace toolkit
