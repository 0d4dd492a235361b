#include "display/TextInputField.h"

#include "display/SoftKeyboardShift.h"
#include "tests/display/DisplayFixture.h"

using namespace display;
using platform::Key;

namespace {

class TextInputFieldTest : public DisplayFixture {
protected:
    TextInputFieldTest() {
        field->setFormat({.size = 16});
        field->addEventListener(TextInputField::CHANGE, [this] { ++changes; });
        field->focus();
    }

    void write(const std::string& text, std::string_view type = platform::TextInputEvent::TEXT) {
        platform::TextInputEvent event(text, type);
        window->dispatchEvent(event);
    }
    void compose(const std::string& text) { write(text, platform::TextInputEvent::COMPOSING); }
    // The text with the selection in brackets, or a bar for the caret.
    std::string shown() const {
        std::string text = field->text(); // Latin only.
        const int begin = field->selectionBegin();
        const int end = field->selectionEnd();
        text.insert(size_t(end), begin == end ? "|" : "]");
        return begin == end ? text : text.insert(size_t(begin), "[");
    }

    std::shared_ptr<TextInputField> field = display->overlay().add<TextInputField>(150, 20);
    int changes = 0;
};

} // namespace

TEST_F(TextInputFieldTest, editsAsEveryFieldDoes) {
    write("hello world");
    const struct {
        const char* what;
        int code;
        bool withControl, withShift;
        const char* expected;
    } keys[] = {
        {"back", Key::BACKSPACE, false, false, "hello worl|"},
        {"left", Key::LEFT, false, false, "hello wor|l"},
        {"delete", Key::DELETE, false, false, "hello wor|"},
        {"word left", Key::LEFT, true, false, "hello |wor"},
        {"select left", Key::LEFT, false, true, "hello[ ]wor"},
        {"to the selection's right", Key::RIGHT, false, false, "hello |wor"},
        {"select to the end", Key::END, false, true, "hello [wor]"},
        {"copy", 'C', true, false, "hello [wor]"},
        {"home", Key::HOME, false, false, "|hello wor"},
        {"paste", 'V', true, false, "wor|hello wor"},
        {"delete word", Key::DELETE, true, false, "wor| wor"},
        {"all", 'A', true, false, "[wor wor]"},
        {"cut", 'X', true, false, "|"},
        {"back at the beginning", Key::BACKSPACE, false, false, "|"},
        {"one line has no line feeds", Key::ENTER, false, false, "|"},
    };
    for (const auto& [what, code, withControl, withShift, expected] : keys) {
        key(code, withControl, withShift);
        EXPECT_EQ(shown(), expected) << what;
    }
    EXPECT_EQ(changes, 6) << "typed, twice shortened, pasted, shortened, cut";
    field->setText("by program");
    EXPECT_EQ(changes, 6);
}

TEST_F(TextInputFieldTest, takesOnlyWhatItMay) {
    const struct {
        const char* rule;
        int maxChars;
        std::string typed, expected;
    } cases[] = {
        {"", 0, "a b\n", "a b"},
        {"", 3, "\u0436\u0436\u0436\u0436", "\u0436\u0436\u0436"},
        {"a-zA-Z0-9_", 0, "ab-C d_9.", "abCd_9"},
        {"^0-9", 0, "a1b2", "ab"},
        {"a-z^m-p", 0, "amnz", "az"},
        {"\\-\\^1", 0, "-^1\\2", "-^1"},
    };
    for (const auto& [rule, maxChars, typed, expected] : cases) {
        field->setText("");
        field->setRestrict(rule);
        field->setMaxChars(maxChars);
        write(typed);
        EXPECT_EQ(field->text(), expected) << rule;
    }
}

TEST_F(TextInputFieldTest, showsWhatIsComposedUntilItIsSettled) {
    write("ab");
    key(Key::LEFT, false, true);
    compose("");
    EXPECT_EQ(shown(), "a[b]") << "nothing has begun";
    compose("ni");
    compose("nih");
    EXPECT_EQ(shown(), "anih|");
    EXPECT_EQ(changes, 1) << "nothing is settled yet";
    compose("");
    write("N");
    EXPECT_EQ(shown(), "aN|");
    EXPECT_EQ(changes, 2);

    compose("x");
    write("X");
    EXPECT_EQ(shown(), "aNX|") << "without a last empty one";
    compose("xyz");
    field->setText("by program");
    compose("");
    EXPECT_EQ(field->text(), "by program");

    field->setMaxChars(12);
    field->moveCaretToEnd();
    compose("long");
    tap(190, 90);
    EXPECT_EQ(field->text(), "by programlo") << "left alone it counts as typed";
    EXPECT_EQ(changes, 4);
}

TEST_F(TextInputFieldTest, keepsTheCaretInSightAndFollowsTheFinger) {
    write("wwwwwwwwwwwwwwwwwwwwwwwwwwwwwwww end");
    tap(149, 10);
    EXPECT_EQ(field->selectionEnd(), field->length()) << "the text has moved under the finger";
    press(149, 10); // The second tap on one place: its word.
    EXPECT_EQ(field->selectionBegin(), 33);
    release(149, 10);
    key(Key::HOME);
    press(1, 10);
    drag(60, 10);
    release(60, 10);
    EXPECT_EQ(field->selectionBegin(), 0);
    EXPECT_GT(field->selectionEnd(), 2);
    EXPECT_LT(field->selectionEnd(), 7);

    field->setMultiline(true);
    field->setWordWrap(true);
    field->setText("aaaa\nbb\ncccc");
    field->setSelection(3, 3);
    key(Key::DOWN);
    EXPECT_EQ(shown(), "aaaa\nbb|\ncccc");
    key(Key::DOWN);
    key(Key::DOWN);
    EXPECT_EQ(shown(), "aaaa\nbb\ncccc|");
    EXPECT_EQ(field->firstLine(), 3);
}

TEST_F(TextInputFieldTest, onlyTheFieldWithTheKeyboardHearsIt) {
    const auto other = display->overlay().add<TextInputField>(50, 20);
    other->setY(50);
    std::string heard;
    for (const auto& [name, each] : {std::pair("a", field), std::pair("b", other)}) {
        each->addEventListener(TextInputField::FOCUS_IN, [&heard, name] { heard += name + std::string("+ "); });
        each->addEventListener(TextInputField::FOCUS_OUT, [&heard, name] { heard += name + std::string("- "); });
    }
    other->addEventListener(platform::KeyEvent::DOWN, [&](platform::Event& event) {
        if (static_cast<platform::KeyEvent&>(event).code == Key::ENTER)
            display->setFocus(nullptr);
    });
    tap(5, 60);
    write("b");
    key(Key::ENTER);
    write("nobody");
    EXPECT_EQ(heard, "a- b+ b- ");
    EXPECT_EQ(other->text(), "b");
    EXPECT_EQ(field->text(), "");
    tap(5, 5);
    tap(190, 90);
    field->focus();
    field->dispose();
    EXPECT_EQ(heard, "a- b+ b- a+ a- a+ a- ");
    EXPECT_EQ(display->focus(), nullptr);
}

TEST_F(TextInputFieldTest, thePictureMovesAboveTheSoftKeyboard) {
    const auto shift = platform::create<SoftKeyboardShift>(display);
    display->start();
    display->setStageSize(400, 200); // Two logical pixels for each of the window's.
    const struct {
        double y;
        int offset;
    } cases[] = {{0, 0}, {90, -25}, {180, -50}, {200, -50}, {50, -5}};
    for (const auto& [y, offset] : cases) {
        field->setY(y);
        window->dispatchEventWith(platform::Window::KEYBOARD_SHOWN);
        EXPECT_EQ(display->viewPort(), (Rectangle{0, double(offset), 200, 100})) << y;
    }
    EXPECT_FALSE(display->stage().touchable());
    window->dispatchEventWith(platform::Window::KEYBOARD_HIDDEN);
    EXPECT_EQ(display->viewPort().y, 0);
    frames(10);
    EXPECT_FALSE(display->stage().touchable());
    frames(3);
    EXPECT_TRUE(display->stage().touchable());
}

TEST_F(TextInputFieldTest, aTapBringsBackTheKeyboardThatThePlayerPutAway) {
    platform::Window::pretendVirtualKeyboard(true);
    int shown = 0;
    window->addEventListener(platform::Window::KEYBOARD_SHOWN, [&] { ++shown; });
    window->stopTextInput(); // The system does so for the back key, and says nothing.
    tap(5, 5);
    EXPECT_EQ(shown, 1);
    platform::Window::pretendVirtualKeyboard(false);
}
