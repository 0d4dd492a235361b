#include "launcher/provider/PlatformAnswer.h"

#include "platform/formats/NumberText.h"

namespace launcher {

std::string PlatformAnswer::toString() const {
    std::string text = "[start Platform Answer\nrawData:" + rawData + "\ndata:";
    for (const auto& [key, value] : data)
        text += key + ":" + value.toString() + ",";
    return text + "\n end PlatformAnswer]";
}

PlatformUser PlatformUser::clone() const {
    PlatformUser copy = *this;
    copy.birthday.reset();
    return copy;
}

std::string PlatformUser::toString() const {
    return "start PlatformUser[\n id: " + id + "\n gender: " + std::to_string(gender) + "\n nick: " + nick +
           "\n firstName: " + firstName + "\n lastName: " + lastName + "\n age: " + platform::shortestText(age) +
           "\n profileURL: " + profileURL + "\n photoSmallURL: " + photoSmallURL +
           "\n hasMobile: " + std::to_string(hasMobile) + "\n photoMediumURL: " + photoMediumURL +
           "\n photoBigURL: " + photoBigURL + "\n country: " + country + "\n]end PlatformUser";
}

} // namespace launcher
