#include "game/dictionary/Texts.h"

#include "game/dictionary/DictionariesManager.h"

namespace game::dictionary {

std::string getText(std::string_view key) {
    return dic().getText(key);
}

std::string getText(std::string_view key, const std::string& otherwise) {
    const std::string text = getText(key);
    return text == key ? otherwise : text;
}

int getParameterInt(std::string_view name, int defaultValue) {
    return dic().getParameterInt(name, defaultValue);
}
double getParameterNumber(std::string_view name, double defaultValue) {
    return dic().getParameterNumber(name, defaultValue);
}
std::string getParameterString(std::string_view name) {
    return dic().getParameterString(name);
}

} // namespace game::dictionary
