/*
 * Keeps a list of forbidden words for each check type and tests or masks texts against it. Words
 * arrive through LoadRules or AddRule and end in DoAddRule, which stores them with their UTF-16
 * form. Check and CheckAndReplace compare in lower case and go through the words in the order of
 * their addition.
 */
#include "logic/config/StringChecker.h"

#include "base/Error.h"
#include "base/Statics.h"
#include "base/Text.h"
#include "logic/config/ConfigTable.h"

namespace ClientLogic {

StringChecker& StringChecker::Instance() {
    static base::StaticSlot<StringChecker, base::ResetStage::Logic> slot;
    return slot.Get();
}

void StringChecker::LoadRules(int CheckType, ConfigTable* RuleTable, bool IsAppend) {
    // This comes before the test for a table, so a call without one can still empty the list.
    if (!IsAppend) CleanUp(CheckType);
    if (!RuleTable) return;
    for (const RowPtr& row : RuleTable->AllData()) AddRule(CheckType, row->GetString("Rule").value_or(""));
}

bool StringChecker::AddRule(int CheckType, std::string_view Rule) {
    // Table cells can't hold these characters themselves.
    static const std::pair<std::string_view, std::vector<std::string>> markers[] = {
        {"[竖杠]", {"|"}}, {"[回车]", {"\n", "\r\n"}}, {"[空格]", {" "}}, {"[TAB]", {"\t"}}, {"[井号]", {"#"}}};

    for (const auto& [marker, words] : markers) {
        if (Rule != marker) continue;
        for (const std::string& word : words) DoAddRule(CheckType, word);
        return true;
    }
    return DoAddRule(CheckType, base::ToLower(Rule));
}

bool StringChecker::DoAddRule(int CheckType, std::string_view inputstr) {
    // An empty word would be found in every text and keep the loop in CheckAndReplace from moving
    // forward.
    if (inputstr.empty()) return false;
    base::At(m_RuleList, CheckType).Set(std::string(inputstr), base::ToUtf16(inputstr));
    return true;
}

void StringChecker::CleanUp(int check_type) {
    if (check_type >= 0 && check_type < CHECK_NUM)
        m_RuleList[static_cast<std::size_t>(check_type)].clear();
    else
        m_RuleList = {};
}

bool StringChecker::Check(int CheckType, std::string_view input, std::string* InvalidWorld) const {
    if (input.empty()) return false;
    const CheckRule& list = base::At(m_RuleList, CheckType);
    const std::string lower = base::ToLower(input);
    for (const auto& [word, units] : list) {
        if (lower.find(word) == std::string::npos) continue;
        if (InvalidWorld) *InvalidWorld = word;
        return false;
    }
    return true;
}

void StringChecker::CheckAndReplace(int CheckType, std::string& text) const {
    const CheckRule& list = base::At(m_RuleList, CheckType);
    if (list.empty()) return;
    const std::string lower = base::ToLower(text);
    std::u16string shown, folded; // the text and its lower-case form, both with the words masked so far
    for (const auto& [word, units] : list) {
        if (lower.find(word) == std::string::npos) continue;
        // The conversion to UTF-16 waits for the first word that is found, so texts without one
        // stay untouched.
        if (shown.empty()) {
            shown = base::ToUtf16(text);
            folded = base::ToUtf16(lower);
        }
        const std::size_t length = units.size();
        // Places found in folded are used in shown, so both must match unit for unit. Masking
        // folded too keeps later words from matching masked parts: after "bad", "badx" is "***x"
        // and "adx" no longer fits. Going on behind the mask stops a word "*" from matching its
        // own asterisks for ever.
        for (auto at = folded.find(units); at != std::u16string::npos; at = folded.find(units, at + length)) {
            folded.replace(at, length, length, u'*');
            shown.replace(at, length, length, u'*');
        }
    }
    if (!shown.empty()) text = base::FromUtf16(shown);
}

} // namespace ClientLogic
