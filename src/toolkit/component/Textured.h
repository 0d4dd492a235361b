#pragma once

#include "toolkit/display/Smart.h"
#include "toolkit/textures/TexturesManager.h"

#include <cmath>

namespace toolkit {

/// What all views that show one texture have in common: their size is that of the texture, or the one they are given,
/// times their scale; they are ready when its picture is.
///
/// The base shows the texture: it has `texture()` and a virtual `setTexture()`.
template <class Base>
class Textured : public Smart<Base> {
public:
    double width() const override { return this->sizeComponent().width() * std::abs(this->scaleX()); }
    void setWidth(double width) override { this->setFixedWidth(width), applySize(); }
    double height() const override { return this->sizeComponent().height() * std::abs(this->scaleY()); }
    void setHeight(double height) override { this->setFixedHeight(height), applySize(); }
    void setSize(double width, double height) { setWidth(width), setHeight(height); }
    /// With the empty border that was trimmed from the texture.
    display::Rectangle bounds(const display::DisplayObject* target) const override {
        const auto& size = this->sizeComponent();
        return this->matrixTo(target ? target : this).bounds({0, 0, size.width(), size.height()});
    }

    /// Null and the one already shown change nothing.
    void setTexture(TexturePtr texture) override {
        if (!texture || texture == this->texture())
            return;
        Base::setTexture(std::move(texture));
        if (!this->sizeInited())
            return;
        measure();
        checkTextureReady();
    }
    bool isReadyToShow() const override { return _isReady; }

protected:
    explicit Textured(TexturePtr texture)
        : Smart<Base>(texture ? std::move(texture) : TexturesManager::getInstance().getEmpty()) {}

    void initInstance() override {
        this->setOriginalSize(this->texture()->width(), this->texture()->height());
        _isReady = TexturesManager::getInstance().isReady(this->texture());
        Smart<Base>::initInstance();
        applySize();
        checkTextureReady();
    }
    void handleSizeUpdated() override { applySize(); }
    /// Brings what is drawn to the present size.
    virtual void applySize() = 0;

private:
    void measure() {
        this->setOriginalSize(this->texture()->width(), this->texture()->height());
        this->updateWrapSize();
        applySize();
        this->notifySizeChanged();
    }
    void checkTextureReady() {
        auto& textures = TexturesManager::getInstance();
        const bool isReady = textures.isReady(this->texture());
        if (!isReady)
            textures.addReadyCallback(
                this->texture(), this->whileAlive([this, awaited = std::weak_ptr(this->texture())] {
                    if (awaited.lock() == this->texture())
                        setReady(true); // Else it shows another one by now.
                }));
        setReady(isReady);
    }
    void setReady(bool isReady) {
        if (std::exchange(_isReady, isReady) == isReady)
            return;
        if (isReady && this->originalWidth() != this->texture()->width()) // It took its size from the picture.
            measure();
        this->notifyReadiness(isReady);
    }

    bool _isReady = false;
};

} // namespace toolkit
