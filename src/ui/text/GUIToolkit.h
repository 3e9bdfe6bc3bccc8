#pragma once

#include "base/Variant.h"
#include "common/objects/Singleton.h"
#include "logic/config/ConfigFwd.h"
#include "logic/config/TableWatch.h"

#include <span>
#include <string>
#include <unordered_map>

namespace ClientLogic {
class SkillInfo;
}

/// Texts for the screens, above all the descriptions of skills. Those are written with choices by the quality of the
/// rune, "<10,20,30>", and with damage figures, "{table id,kind of effect}".
class GUIToolkit : public Common::Singleton<GUIToolkit> {
public:
    static std::string GetFormatString(const base::VariantList& values);
    /// Digit by digit, without the sign.
    static std::string FormateToChineseNum(std::int64_t num);
    /// Each text with the flag behind it.
    static std::string PrintStrings(std::span<const std::string> texts, std::string_view flag);

    // What the next star of a rune costs. Null when the table doesn't say.
    static ClientLogic::RowPtr GetStarUpData(int rank, int star);
    static ClientLogic::DBCPtr GetRuneStarUpItems(int rank, int star, int qua);
    static ClientLogic::DBCPtr GetRuneStarUpCoins(int rank, int star, int qua);

    /// That of the lowest quality stands in for a missing one. Null when there is neither.
    static ClientLogic::RowPtr GetEffectData(int tabid, int qua);
    /// Empty without a skill.
    static std::string ParseDesc(std::string desc, const ClientLogic::SkillInfo* skill);
    /// One figure, with its braces, for the attack of the main role; on maps of the server, for the one that the server
    /// has told. What can't be read stays as it is.
    static std::string ParseDescCode(const std::string& code, const ClientLogic::SkillInfo& skill);

private:
    using Rows = std::unordered_map<std::int64_t, ClientLogic::RowPtr>;
    /// With the rows of the present tables.
    static GUIToolkit& Updated();
    void LoadEffectData(const char* table);

    Rows rune_star_table, m_EffectTableID;
    ClientLogic::TableWatch tables_;
};
