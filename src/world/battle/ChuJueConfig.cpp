/*
 * Fills the rows of the finisher tables from text cells, and builds the waiting logic that a row
 * names. Cells are taken strictly in turn, so the order of the reads is the order of the columns.
 */
#include "world/battle/ChuJueConfig.h"

#include "common/objects/NewObject.h"
#include "engine/device/Application.h"
#include "logic/support/Debug.h"
#include "resources/tables/ConfigFunction.h"
#include "resources/tables/TextCells.h"
#include "world/battle/ChuJueWaitNormal.h"

void ChuJueWaitNormalData::Read(std::span<const std::string> datas) {
    TextCells cells(datas);
    cells.Read(id, scriptType.name, lowBloodRate, triggerRate, clipName, stayTime, materialID);
    // Pairs from an earlier read would otherwise remain.
    playerChuJueBev.clear();
    if (const auto pairs = ConfigFunction::GetStringFromCombineStr(cells.Next(), "|"))
        for (const std::string& text : *pairs) {
            // A pair of 1 and 1001 gives job 1 the row 1001. A malformed pair is skipped with a
            // warning and the rest still count; for a repeated job the last wins.
            if (const auto pair = ConfigFunction::GetIntFromCombineStr(text); pair && pair->size() == 2)
                playerChuJueBev[pair->front()] = pair->back();
            else
                ClientLogic::Debug::LogWarning("ChuJueWaitNormalData playerChuJueBev line length error");
        }
}

void ChuJueEffectData::Read(std::span<const std::string> datas) {
    TextCells cells(datas);
    cells.Read(ID, BuffIDs, EffectID, EffectTargetType, EffectPointType);
    // Converted on its own, but in its column's turn.
    EffectOffset = ConfigFunction::ConverToFloat3(cells.Next());
    cells.Read(DeBuffIDs, XiJu, HarmValue, JiFei, HPValue, AreaID, Radius);
}

std::unique_ptr<ChuJueWaitNormal> ChuJueConfig::CreatWaitLogic(int id) const {
    const auto& row = GetData(id);
    // Null for an unknown id; the caller has to check.
    auto wait = row ? Common::NewObject<ChuJueWaitNormal>(row->scriptType.Find()) : nullptr;
    if (wait) wait->SetData(row);
    return wait;
}

static std::string InDataFolder(const char* path) { return engine::Application::Get().dataFolder.string() + path; }

std::string ChuJueConfig::GetPath() { return InDataFolder("/_SRC/Config/ChuJue/"); }
std::string ChuJueConfig::GetEffectPath() { return InDataFolder("/_SRC/Config/ChuJueEffect/"); }
std::string BehaviourConfig::GetMainDataPath() { return InDataFolder("/_SRC/Config/Behaviour/"); }
