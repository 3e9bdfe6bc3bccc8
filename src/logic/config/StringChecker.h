#pragma once

#include "base/OrderedMap.h"

#include <array>
#include <string>
#include <string_view>

namespace ClientLogic {

namespace ConfigBase {
class ConfigTable;
}

/// Which list of forbidden words applies.
enum CHECK_TYPE {
    INVALID_CHECK_TYPE = 0,
    CHK_CHAR_NAME = 1, // names of characters and guilds
    CHK_CHAT_CONT = 2, // chat and other texts that are shown
    CHECK_NUM = 3
};

/// The word filter: rejects names that contain a forbidden word and masks such words in texts.
class StringChecker {
public:
    static StringChecker& Instance();
    /// For scripts that call it: there is nothing to prepare.
    void Init() {}

    /// Fills a list from the column "Rule"; `RuleTable` may be null.
    void LoadRules(int CheckType, ConfigBase::ConfigTable* RuleTable, bool IsAppend);
    /// Adds a word, or what one of the bracket markers stands for, as "[TAB]". False for an empty one.
    bool AddRule(int CheckType, std::string_view Rule);
    /// Adds a word as it is. One with capitals never matches, because texts are compared in lower case.
    bool DoAddRule(int CheckType, std::string_view inputstr);
    /// Drops one list; any number that names no list drops all.
    void CleanUp(int check_type);

    /// True for a text that is not empty and free of the list's words; else the first one found may be had.
    bool Check(int CheckType, std::string_view input, std::string* InvalidWorld = nullptr) const;
    /// Puts asterisks in place of every listed word, upper or lower case.
    void CheckAndReplace(int CheckType, std::string& text) const;

private:
    /// Words in lower case, in the order of their addition, each with its UTF-16 units.
    using CheckRule = base::OrderedMap<std::string, std::u16string>;
    std::array<CheckRule, CHECK_NUM> m_RuleList;
};

} // namespace ClientLogic
