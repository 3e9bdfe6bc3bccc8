#include "logic/support/GameError.h"

#include "base/Statics.h"

namespace ClientLogic {

namespace {

#define CODE_AND_TEXT(name, code, text) {code, text},
struct ErrorTexts : std::map<int, std::string> {
    ErrorTexts() : map{GAME_ERRORS(CODE_AND_TEXT)} {}
};

} // namespace

std::map<int, std::string>& GameErrorInfo::ErrorList() {
    static base::StaticSlot<ErrorTexts, base::ResetStage::Logic> slot;
    return slot.Get();
}

const std::map<int, std::string>& GameErrorHelper::ClientErrorList() {
    static const std::map<int, std::string> list{CLIENT_GAME_ERRORS(CODE_AND_TEXT)};
    return list;
}

} // namespace ClientLogic
