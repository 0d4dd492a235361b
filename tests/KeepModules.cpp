#include <gtest/gtest.h>

#include <cstdio>
#include <string>

// Linked into every test program: libraries stay loaded to the end, so that the leak checker knows whose memory it
// finds and leaks.supp can name the graphics driver.
extern "C" int dlclose(void*) {
    return 0;
}

namespace {

/// The client's log fills the output between them: all that went wrong stands once more together, at its end.
class Reasons : public testing::EmptyTestEventListener {
public:
    static bool listen() {
        testing::UnitTest::GetInstance()->listeners().Append(new Reasons);
        return true;
    }

private:
    void OnTestStart(const testing::TestInfo& test) override {
        _test = std::string(test.test_suite_name()) + "." + test.name();
    }
    void OnTestPartResult(const testing::TestPartResult& result) override {
        if (!result.failed())
            return;
        _texts += "\n" + _test;
        if (result.file_name())
            _texts += std::string("\n") + result.file_name() + ":" + std::to_string(result.line_number());
        _texts += std::string("\n") + result.message() + "\n";
    }
    void OnTestProgramEnd(const testing::UnitTest&) override {
        if (!_texts.empty())
            std::printf("\n---- What went wrong ----\n%s\n", _texts.c_str());
    }

    std::string _test;
    std::string _texts;
};

[[maybe_unused]] const bool isListening = Reasons::listen();

} // namespace
