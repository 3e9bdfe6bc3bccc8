/*
 * Collects which IDs each table has and where IDs are mentioned, and compares the two only in
 * Check, so tables may be read in any order and may name each other. One list of columns says
 * which member names rows of which table, for text tables as well as for local ones, whose members
 * are found through their class information. What needs no other table, such as a missing column,
 * a double ID or a row that doesn't fit its script, is told while the table is added.
 */
#include "sample/checks/References.h"

#include "base/ClassRegistry.h"
#include "base/Format.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "common/framework/CSScriptBase.h"
#include "common/objects/NewObject.h"
#include "logic/config/ConfigTable.h"
#include "resources/tables/ConfigResourceFinder.h"
#include "resources/tables/LocalLogicData.h"
#include "resources/tables/ParallelLists.h"
#include "world/story/StoryInfo.h"

namespace sample {

using base::ObjectRef;
using base::TypeKind;

namespace {

/// Columns that name rows of other tables. Those of the local world stand with the member that holds their rows, and
/// "_trigger" means the tables "1_trigger", "2_trigger"... of the maps. "*skill" are all members with that in their
/// names.
struct Column {
    // For a local table this is class and member, as "SkillConfig.data". A target has to be
    // spelled as its rows are entered in ids_, or each mention of it is told as missing.
    std::string_view table, name, target;
    bool isSet = false; // of a text table
};
// SkillConfig.baseData and SkillConfig.data name each other by id, so a row above 0 in one needs
// its partner in the other.
constexpr Column Columns[] = {
    {"Scene", "MapID", References::Resources},
    {"Scene", "BgSound", "MusicPlayConfig.data"},
    {"Path", "MapID", "Scene", true},
    {"Transmission", "PathID", "Path"},
    {"Transmission", "MapID", "Scene"},
    {"MapConnect", "ConnectMap", "Scene", true},
    {"AreaTrigger", "BackMusicID", "MusicPlayConfig.data"},
    {"_trigger", "TemplateID", "AreaTrigger"},
    {"_obstacle", "TemplateID", "WallObj"},
    {"_sound", "TemplateID", "SceneSoundObj"},
    {"_static", "TemplateID", References::Resources},
    {"CharacterModel", "PrefabID", References::Resources},
    {"CharacterModel", "Weapon1", "Actions", true},
    {"CharacterModel", "DieAction", "Actions", true},
    {"CharacterModel", "StartAction", "Actions", true},
    {"ClientRoleTemplate", "ModelID", "CharacterModel"},
    {"Player", "Model", "CharacterModel"},
    {"Monster", "ModelID", "CharacterModel"},
    {"Horse", "Model", "CharacterModel"},
    {"Wing", "Model", "CharacterModel"},
    {"Equip", "ModeLSet", References::Resources, true},
    {"Effect", "ActionID", "Actions"},
    {"BindEffect", "EffectID", "EffectConfig.dataList"},
    {"WallObj", "IdleAction", "Actions"},
    {"SceneSoundObj", "SoundID", "SoundPlayConfig.dataList"},
    {"Quest", "AcceptNpcID", "Monster"},
    {"Quest", "SubmitNpcID", "Monster"},
    {"Skill", "TemplateID", "SkillTemplate"},
    {"Skill", "SkillAction", "Actions", true},
    {"WeaponAttack", "Attack", "SkillConfig.baseData", true},
    {"WeaponAttack", "Skill", "SkillConfig.baseData", true},
    {"UIRes", "ResId", References::Resources},

    {"RoleBaseConfig.dataList", "mModel", References::Bodies},
    {"RoleBaseConfig.dataList", "DieRule", "DieRuleConfig.dataList"},
    {"RoleBaseConfig.dataList", "AIRule", "AIConfigX.data"},
    {"RoleBaseConfig.dataList", "InitAttrID", "AttributeConfig.m_Data"},
    {"RoleBaseConfig.dataList", "AttackID", "SkillConfig.baseData"},
    {"RoleBaseConfig.dataList", "SkillID", "SkillConfig.baseData"},
    {"RoleBaseConfig.dataList", "RushSkillID", "SkillConfig.baseData"},
    {"RoleBaseConfig.dataList", "RollID", "SkillConfig.baseData"},
    {"RoleBaseConfig.dataList", "ChuJueID", "ChuJueConfig.data"},
    {"RoleBaseConfig.dataList", "bornBuffID", "BuffDataConfig.data"},
    {"AIConfigX.data", "buffid", "BuffDataConfig.data"},
    {"AIConfigX.data", "*skill", "SkillConfig.baseData"},
    {"AIConfigX.data", "attackID", "SkillConfig.baseData"},
    {"AIConfigX.data", "shihunID", "SkillConfig.baseData"},
    {"SkillConfig.baseData", "id", "SkillConfig.data"},
    {"SkillConfig.baseData", "hitEffectID", "EffectConfig.dataList"},
    {"SkillConfig.baseData", "dieEffectID", "EffectConfig.dataList"},
    {"SkillConfig.baseData", "deBuffID", "BuffDataConfig.data"},
    {"SkillConfig.data", "id", "SkillConfig.baseData"},
    {"SkillConfig.data", "bulletID", "MagicObjectConfig.data"},
    {"SkillConfig.data", "magicAreaID", "MagicObjectConfig.data"},
    {"SkillConfig.data", "buffID", "BuffDataConfig.data"},
    {"SkillConfig.fuWenData2", "skillID", "SkillConfig.baseData"},
    {"SkillConfig.fuWenData2", "NewSkillID", "Skill"},
    {"MagicObjectConfig.data", "bulletID", "EffectConfig.dataList"},
    {"MagicObjectConfig.data", "areaEffectID", "EffectConfig.dataList"},
    {"CheckpointConfig.dataList", "mapID", "OtherConfig.StageMap"},
    {"StoryConfig.StoryIdList", "nextStoryID", "StoryConfig.StoryIdList"},
    {"ChatStoryConfig.dataList", "sChatTxt", "LangConfig.key"},
    {"ChatStoryConfig.dataList", "sNextIDs", "ChatStoryConfig.dataList"},
    {"ChatStoryConfig.dataList", "sRoleStaticIDs", "RoleBaseConfig.dataList"},
    {"WizardConfig.mWizard", "assistID", "WizardConfig.mWizard"},
    {"WizardConfig.mWizard", "nextID", "WizardConfig.mWizard"},
    {"WizardConfig.mWizard", "commonTrigIDs", "WizardConfig.mWizard"},
    {"WizardConfig.mWizard", "wizardID", "WizardConfig.mContent"},
    {"BuffDataConfig.data", "type", "BuffLocalConfig.dataList"},
    {"BuffLocalConfig.dataList", "buffEffect1", "EffectConfig.dataList"},
};

bool IsNamed(const Column& column, const std::string& member) {
    // Only the member is put in lower case, so what follows the star has to be written that way:
    // "*skill" finds "RushSkillID" as "rushskillid". Without a star the case has to match.
    return column.name.starts_with('*') ? base::ToLower(member).find(column.name.substr(1)) != std::string::npos
                                        : column.name == member;
}

/// The numbers in a cell.
std::vector<std::int32_t> IdsIn(const ClientLogic::RowData& row, const Column& column) {
    if (!column.isSet) return {row.GetInt(column.name, 0)};
    std::vector<std::int32_t> ids;
    // The cell is read both as entries, each with a number and perhaps an array, and as a plain
    // list. Both results are joined, so a number may come twice.
    for (const ClientLogic::DBCKeyValue& entry : row.GetDBCList(column.name)) {
        ids.push_back(entry.IntValue);
        ids.insert(ids.end(), entry.IntArray.begin(), entry.IntArray.end());
    }
    const auto numbers = row.GetObject<std::int32_t>(column.name);
    ids.insert(ids.end(), numbers.begin(), numbers.end());
    return ids;
}

/// What is in a member that holds whole numbers: one, a list, or a text of them.
std::vector<std::int64_t> IdsIn(const base::FieldInfo& field, const void* object) {
    const base::Variant value = field.type->get ? field.type->get(field.In(object)) : base::Variant();
    std::vector<std::int64_t> ids;
    if (value.IsInteger()) ids.push_back(value.ToInt64());
    // "3|5,x" gives 3, 5 and 0; as a use, the 0 is dropped by AddUse.
    if (value.IsText())
        for (const std::string_view piece : base::SplitAny(value.ToText(), ",|"))
            ids.push_back(base::ParseInt32(piece).value_or(0));
    // Elements that aren't whole numbers are left out, so a list of rows gives nothing here.
    if (value.GetKind() == base::Variant::Kind::List)
        for (const base::Variant& element : value.ToList())
            if (element.IsInteger()) ids.push_back(element.ToInt64());
    return ids;
}

/// Calls with the key of each row, none in a list, and the row.
template<class F>
void EachRow(const base::FieldInfo& field, const void* table, F&& visit) {
    const base::TypeInfo& type = *field.type;
    if (type.kind != TypeKind::List && type.kind != TypeKind::Map) return;
    const base::TypeInfo& element = type.element();
    if (element.kind != TypeKind::Object) return;
    const auto visitRow = [&](const base::Variant& key, const void* place) {
        // An element that yields no value is passed over, so the visitor gets only rows that are
        // there.
        if (const base::Variant row = element.get(place); !row.IsNone()) visit(key, row.ToObject());
    };
    void* member = field.In(const_cast<void*>(table));
    if (type.kind == TypeKind::Map)
        type.each(member, visitRow);
    else
        for (std::size_t i = 0; i < type.count(member); ++i) visitRow({}, type.at(member, i));
}

/// Why the script that a row names can't be made with it; empty when it can, or when the row names none.
std::string Misfit(const ObjectRef& row) {
    const auto data = row.AsShared<LocalLogicData>();
    if (!data) return "";
    const auto script = Common::NewObject<CSScriptBase>(data->scriptType.Find());
    if (!script) return "its scriptType is no script";
    try {
        // Loading is the test: InvalidCast counts as a misfit, and any other error goes on to the
        // caller.
        script->LoadConfigFromObject(data);
        return "";
    } catch (const base::InvalidCast& error) {
        return data->scriptType.name + ": " + error.what();
    }
}

} // namespace

void References::AddTable(const std::string& file, const std::string& name, ClientLogic::ConfigTable& table,
                          Mistakes& mistakes) {
    // "12_trigger" becomes "_trigger", so one entry in Columns serves the tables of all maps. For
    // a name of nothing but digits the search gives npos, which min turns into an empty kind.
    const std::string kind = name.substr(std::min(name.find_first_not_of("0123456789"), name.size()));
    for (const Column& column : Columns)
        if (column.table == kind && !std::ranges::count(table.ValueKey(), column.name))
            mistakes.Add(file, base::Format("there is no column {0}", column.name));
    for (const ClientLogic::RowPtr& row : table.AllData()) {
        // Entered under the full name with its number, although Columns is searched by the
        // shortened one.
        ids_[name].insert(row->Key());
        for (const Column& column : Columns)
            if (column.table == kind)
                for (const std::int32_t id : IdsIn(*row, column))
                    AddUse(file, base::Format("{0}, {1}", row->Key(), column.name), id, column.target);
    }
}

void References::AddLocalTable(const std::string& file, const ObjectRef& table, Mistakes& mistakes) {
    for (const std::string& list : ShortLists(table)) mistakes.Add(file, list);
    for (const base::FieldInfo& rows : table.Type()->Fields()) {
        // The values are entered, not the keys, because they are what mapID in CheckpointConfig
        // has to match.
        if (rows.name == "StageMap") // of OtherConfig: the level script of each map
            rows.type->each(rows.In(table.Get()), [&](const base::Variant&, const void* script) {
                ids_["OtherConfig.StageMap"].insert(*static_cast<const int*>(script));
            });
        // Here the keys are entered, which wizardID names. EachRow takes only members whose
        // elements are objects, so lists of steps have to be seen to separately.
        if (rows.name == "mContent") // of WizardConfig: lists of steps
            rows.type->each(rows.In(table.Get()), [&](const base::Variant& steps, const void*) {
                ids_["WizardConfig.mContent"].insert(steps.ToInt64());
            });
        // Whole numbers that stand directly in a member count as its rows. For a member with
        // objects this gives nothing, so it doesn't disturb the search for double ids below.
        for (const std::int64_t id : IdsIn(rows, table.Get()))
            ids_[table.Type()->ShortName() + "." + rows.name].insert(id);
        EachRow(rows, table.Get(), [&](const base::Variant& key, const ObjectRef& row) {
            const auto& fields = row.Type()->Fields();
            const auto idField = std::ranges::find_if(
                fields, [](const base::FieldInfo& field) { return base::EqualsIgnoreCase(field.name, "id"); });
            // Without an id field the first field serves, but only where the key is no number; it
            // is never compared with the key.
            const auto own = IdsIn(idField == fields.end() ? fields.front() : *idField, row.Get());
            // The key of a map wins: with key 7 and an id of 8 the row is entered as 7, and the
            // mistake below names the 8. A list has no keys, so the row's own id counts there, or
            // 0 if it yields none.
            const std::int64_t id = key.IsInteger() ? key.ToInt64() : own.empty() ? 0 : own.front();
            const std::string name = table.Type()->ShortName() + "." + rows.name;
            const std::string place = base::Format("{0}, {1}", rows.name, id);
            // insert says whether the id was new. Two rows that both end up with 0 are told as
            // well.
            if (!ids_[name].insert(id).second) mistakes.Add(file, place + ": two rows have this id");
            if (idField != fields.end() && own.front() != id)
                mistakes.Add(file, base::Format("{0}: its id is {1}", place, own.front()));
            for (const Column& column : Columns) {
                if (column.table != name) continue;
                // Goes on after a match, as a name with a star can fit several members of one row.
                for (const base::FieldInfo& field : fields)
                    if (IsNamed(column, field.name))
                        for (const std::int64_t value : IdsIn(field, row.Get()))
                            AddUse(file, place + ", " + field.name, value, column.target);
            }
            // Adds the resources that ConfigResourceFinder sees in the row to those that Columns
            // knows of.
            for (const int resource : ConfigResourceFinder::GetResID(row))
                AddUse(file, place, resource, References::Resources);
            for (const std::string& list : ShortLists(row)) mistakes.Add(file, place + ": " + list);
            if (const std::string misfit = Misfit(row); !misfit.empty()) mistakes.Add(file, place + ": " + misfit);
            const auto* step = row.As<StoryInfo>();
            // What int_0 names depends on the kind of step, so Columns, which goes by the member
            // alone, can't hold it.
            if (step && step->storyType == StoryStateType::DIALOGUE)
                AddUse(file, place + ", int_0", step->int_0, "ChatStoryConfig.dataList");
            // AddNeed instead of AddUse, so that a 0 isn't passed over: a moving camera needs its
            // path.
            if (step && step->storyType == StoryStateType::CAMERA && step->cameraType == CameraType::MOVE)
                AddNeed(file, place + ", int_0", step->int_0, "GoPathConfig.dataList");
        });
    }
}

void References::AddUse(const std::string& file, const std::string& place, std::int64_t id, std::string_view target) {
    // 0 and below name no row, so callers can hand over each number they find. What has to be
    // there in any case goes to AddNeed directly.
    if (id > 0) AddNeed(file, place, id, target);
}

void References::Check(Mistakes& mistakes) const {
    for (const Use& use : uses_) {
        const auto rows = ids_.find(use.target);
        // A table that was never entered counts like one that lacks the row, and the text is the
        // same for both.
        if (rows == ids_.end() || !rows->second.contains(use.id))
            mistakes.Add(use.file, base::Format("{0}: there is no {1} in {2}", use.place, use.id, use.target));
    }
}

} // namespace sample
