#pragma once

namespace toolkit {

/// Something in which the player can write.
class IFocusable {
public:
    /// Takes itself out of the register.
    virtual ~IFocusable();
    virtual void handleFocusIn() = 0;
    /// Also called when it was not being edited: then nothing changes.
    virtual void handleFocusOut() = 0;
};

/// Ends writing in all fields when windows come and go, without knowing the fields.
class FocusOrganizer {
public:
    static void registerFocusableItem(IFocusable* item);
    static void unregisterFocusableItem(IFocusable* item);
    static void clearFocus();
};

} // namespace toolkit
