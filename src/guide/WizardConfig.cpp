/*
 * Answers lookups in the loaded guide tables: rows by id, locks and red dots by key, and the
 * numbers behind the names of conditions and operations. The lookups change nothing and turn a
 * missing key into null, empty or 0, and only the translation of names reports a miss in the log.
 */
#include "guide/WizardConfig.h"

#include "common/text/Convert.h"
#include "logic/support/Debug.h"

using ClientLogic::Debug;
using Utility::Convert;

namespace {

// The pointer leads into the map itself, so it is valid only while the entry stays there.
template<class Map>
const typename Map::mapped_type* Lookup(const Map& map, const typename Map::key_type& key) {
    const auto found = map.find(key);
    return found == map.end() ? nullptr : &found->second;
}

// The view shares the stored text and must not outlive the entry; Copy gives the caller a text of
// its own and keeps a missing key distinct from an empty text.
std::string_view TextOf(const std::string* text) { return text ? std::string_view(*text) : ""; }
std::optional<std::string> Copy(const std::string* text) { return text ? std::optional(*text) : std::nullopt; }

struct Names {
    const std::unordered_map<std::string, int>& numbers;
    const char* kind;
};

// On a miss the other kind's names are searched too, so that the log can tell an operation written
// in a condition's place, or the reverse, from a name that neither knows.
int NumberOf(const std::string& name, int id, Names wanted, Names other) {
    if (const int* number = Lookup(wanted.numbers, name)) return *number;
    Debug::LogErrorFormat("============= 配置错误ID:{0}", id);
    if (other.numbers.contains(name))
        Debug::LogErrorFormat("============== 配置错误，当前[{0}]是{1}ID，不是{2}ID！", name, other.kind, wanted.kind);
    else
        Debug::LogErrorFormat("============= 配置错误，{0}名称[{1}]不合法！", wanted.kind, name);
    return 0;
}

} // namespace

std::shared_ptr<const WizardConfigData> WizardConfig::GetWizard(int id) const {
    const auto* row = mWizard.Find(id);
    return row ? *row : nullptr;
}

std::string_view WizardConfig::GetValue(const std::string& key) const { return TextOf(Lookup(mParams, key)); }
// An unknown key can't be told from a stored "0" here; GetValue shows the difference.
int WizardConfig::GetIntValue(const std::string& key) const { return Convert::ToInt(GetValue(key)); }
std::string_view WizardConfig::GetTypeValue(const std::string& key) const { return TextOf(Lookup(mType, key)); }
int WizardConfig::GetTypeIntValue(const std::string& key) const { return Convert::ToInt(GetTypeValue(key)); }

const std::vector<std::string>* WizardConfig::GetPanelKeyList(const std::string& panel_name) const {
    return Lookup(mPanelTypeList, panel_name);
}

std::optional<std::string> WizardConfig::GetIDByRedDot(const std::string& reddot_name) const {
    return Copy(Lookup(mRedDotList, reddot_name));
}
std::optional<std::string> WizardConfig::GetIDByRedDot(int reddot_name) const {
    return Copy(Lookup(mRedDotList2, reddot_name));
}

int WizardConfig::ChangeConDescNameToInt(const std::string& name, int id) const {
    return NumberOf(name, id, {mConditionDescMaping, "条件"}, {mOperationDescMaping, "操作"});
}
int WizardConfig::ChangeOpeDescNameToInt(const std::string& name, int id) const {
    return NumberOf(name, id, {mOperationDescMaping, "操作"}, {mConditionDescMaping, "条件"});
}
