/*
 * Turns the path, transmission, camp and random copy map tables into lookup structures inside the
 * shared m_Index, so that a query needs no table scan. An OnLoad method reads its table row by row
 * and reports with its result whether the data was there. The getters that read m_Index call
 * TryInitGetFunc first, then look up by a single id or by a key packed from two ids. Area and copy
 * map queries take such a row list and pick the first row that fits camp or level. Scene, monster
 * and special object lookups go straight to their tables and keep nothing in m_Index.
 */
#include "logic/config/ConfigIndexes.h"
#include "logic/support/Debug.h"

namespace ClientLogic {

bool LogicClientConfig::OnLoadPath() {
    const TablePtr table = GetPathTB();
    if (!table) return false;
    // The assignment yields the member itself, so index refers to the emptied paths and not to a
    // copy. It comes after the null test, so a missing table leaves the earlier index as it was.
    Indexes::Paths& index = m_Index->paths = {};
    for (const RowPtr& row : table->AllData()) {
        const std::int32_t id = row->GetInt("PathID", -1), source = row->GetInt("SourceID", -1);
        index.m_PathConfList[id] = row;
        // A path without a source can still be found by its id, but it gets no entry under type
        // and source.
        if (source == -1) continue;
        // try_emplace keeps the first row for a type and source and logs the later ones. The id
        // index above works the other way: there the last row with an id wins.
        if (!index.m_PathList.try_emplace(Indexes::Pair(row->GetInt("Type", -1), source), row).second)
            Debug::LogWarningFormat("路径表存在重复组合key,{0}", id);
    }
    return true;
}

RowPtr LogicClientConfig::GetPathConf(std::int32_t pathId) {
    TryInitGetFunc(GET_FUNC::GetPathConf);
    return Indexes::Get(m_Index->paths.m_PathConfList, pathId);
}
RowPtr LogicClientConfig::GetPathConfig(std::int32_t type, std::int32_t sourceId) {
    TryInitGetFunc(GET_FUNC::GetPathConfig);
    return Indexes::Get(m_Index->paths.m_PathList, Indexes::Pair(type, sourceId));
}

// Files each transmission row of type 0 under its source map, and under more keys where they
// apply. The source map is not in the row: it comes from the path that PathID names, while the
// row's own MapID is the target. A path on map 5 and a row with MapID 8 give entries for source 5,
// for door 5 to 8 and for target 8.
bool LogicClientConfig::OnLoadTransmission() {
    const TablePtr table = GetTransmissionTB(), paths = GetPathTB();
    // Both tables are needed before the old index is dropped, since a row without its path has no
    // source map.
    if (!table || !paths) return false;
    Indexes::Transmissions& index = m_Index->transmissions = {};
    for (const RowPtr& row : table->AllData()) {
        const RowPtr path = paths->GetRow(row->GetInt("PathID", -1));
        const DBCPtr sourceMap = path ? path->GetSubFirstDBC("MapID") : nullptr;
        if (!sourceMap || row->GetInt("Type", -1) != 0) continue;
        const std::int32_t source = sourceMap->IntValue, target = row->GetInt("MapID", -1);
        index.m_TransmissionMapList[source].push_back(row);
        // A transmission that stays on its map, or names no target, is listed under its source map
        // but is no door between maps.
        if (target != -1 && target != source) {
            index.m_TransmissionDoorList[DoorKey(source, target)].push_back(row);
            index.m_TransmissionDoorTargetMapList[target].push_back(row);
        }
        // Area entries need the IsSameMap flag and both areas, and they do not depend on the door
        // test above.
        const std::int32_t sourceArea = path->GetInt("AreaID", -1), targetArea = row->GetInt("TargetAreaID", -1);
        if (row->GetBool("IsSameMap", false) && sourceArea != -1 && targetArea != -1)
            index.m_TransmissionAreaConfList[Indexes::Pair(sourceArea, targetArea)].push_back(row);
    }
    return true;
}

// Cuts both map ids to 16 bits before packing them, so -1 becomes 65535 and 65541 gives the same
// key as 5. The loader and GetTransmissionDoorByMapID must both build their keys here, or lookups
// would miss. The order counts: 5 to 8 and 8 to 5 are different doors.
std::uint64_t LogicClientConfig::DoorKey(std::int32_t srcMapId, std::int32_t destMapId) {
    return Indexes::Pair(static_cast<std::uint16_t>(srcMapId), static_cast<std::uint16_t>(destMapId));
}

const RowList* LogicClientConfig::GetTransmissionByMapID(std::int32_t srcMapId) {
    TryInitGetFunc(GET_FUNC::GetTransmissionByMapID);
    return Indexes::Find(m_Index->transmissions.m_TransmissionMapList, srcMapId);
}
const RowList* LogicClientConfig::GetTransmissionDoorTargetMapByMapID(std::int32_t destMapId) {
    TryInitGetFunc(GET_FUNC::GetTransmissionDoorTargetMapByMapID);
    return Indexes::Find(m_Index->transmissions.m_TransmissionDoorTargetMapList, destMapId);
}
const RowList* LogicClientConfig::GetTransmissionDoorByMapID(std::int32_t srcMapId, std::int32_t destMapId) {
    TryInitGetFunc(GET_FUNC::GetTransmissionDoorByMapID);
    return Indexes::Find(m_Index->transmissions.m_TransmissionDoorList, DoorKey(srcMapId, destMapId));
}
const RowList* LogicClientConfig::GetTransmissionDoorByAreaID(std::int32_t srcAreaId, std::int32_t destAreaId) {
    TryInitGetFunc(GET_FUNC::GetTransmissionDoorByAreaID);
    return Indexes::Find(m_Index->transmissions.m_TransmissionAreaConfList, Indexes::Pair(srcAreaId, destAreaId));
}
// Returns the first row in table order that admits the camp, so row order decides when several
// fit. The result is null both for an unknown pair of areas and when no row admits the camp.
RowPtr LogicClientConfig::GetTransmissionAreaConfig(std::int32_t srcAreaId, std::int32_t destAreaId,
                                                    std::int32_t campId) {
    if (const RowList* rows = GetTransmissionDoorByAreaID(srcAreaId, destAreaId)) {
        for (const RowPtr& row : *rows)
            if (TransmissionCheckCamp(row->GetDBCList("CampIDSet"), campId)) return row;
    }
    return nullptr;
}
// An empty camp list admits every camp, and a campId of -1 skips the check.
bool LogicClientConfig::TransmissionCheckCamp(const DBCList& campList, std::int32_t campId) {
    return campList.empty() || campId == -1 ||
           std::any_of(campList.begin(), campList.end(),
                       [campId](const DBCKeyValue& camp) { return camp.IntValue == campId; });
}

bool LogicClientConfig::OnLoadCamp() {
    const TablePtr table = GetCampTB();
    if (!table) return false;
    auto& index = m_Index->m_CampRelation;
    for (const RowPtr& row : table->AllData()) {
        const std::int32_t first = row->GetInt("CampID1", -1), second = row->GetInt("CampID2", -1);
        // The camp ids index a fixed grid directly, and a -1 turned into size_t would be a huge
        // index, so such rows must be skipped here.
        if (!IsCamp(first) || !IsCamp(second)) {
            Debug::LogErrorFormat("the table Camp relates {0} to {1}; camps count from 0 to 31", first, second);
            continue;
        }
        const std::int32_t relation = row->GetInt("Relation", -1);
        // Written both ways round, so GetCampRelation gives the same answer whichever camp is
        // named first. A later row for the same two camps overwrites the earlier one.
        index[static_cast<std::size_t>(first)][static_cast<std::size_t>(second)] = relation;
        index[static_cast<std::size_t>(second)][static_cast<std::size_t>(first)] = relation;
    }
    // The grid holds plain numbers and no row pointers, so it does not need the table any longer.
    RemoveTable("Camp");
    return true;
}
CAMP_RELATION_TYPE LogicClientConfig::GetCampRelation(std::int32_t campId1, std::int32_t campId2) {
    TryInitGetFunc(GET_FUNC::GetCampRelation);
    if (!IsCamp(campId1) || !IsCamp(campId2)) return CAMP_NEUTRAL;
    return static_cast<CAMP_RELATION_TYPE>(
        m_Index->m_CampRelation[static_cast<std::size_t>(campId1)][static_cast<std::size_t>(campId2)]);
}

// Returns the base map named in the scene's ExtConfig, or mapId itself when the scene has no row
// or names no base. 65535 means that the scene table is missing. Only one step is taken: the base
// map's own base is not looked up.
std::uint16_t LogicClientConfig::GetParentMapID(std::uint16_t mapId) {
    const TablePtr table = GetSceneTB();
    if (!table) return 65535;
    const RowPtr row = table->GetRow(mapId);
    const std::int32_t base = row ? row->GetSubInt("ExtConfig", "C_PATH_BASE_MAP_ID", -1) : -1;
    return base == -1 ? mapId : static_cast<std::uint16_t>(base);
}

bool LogicClientConfig::OnLoadRandCopyMap() {
    auto& index = m_Index->m_RandCopyMapConfList;
    // Cleared before the table is fetched, so a failed load leaves an empty index and not the old
    // rows.
    index.clear();
    const TablePtr table = GetRandCopyMap();
    if (!table) return false;
    for (const RowPtr& row : table->AllData())
        if (const std::int32_t id = row->GetInt("ID", -1); id != -1) index[id].push_back(row);
    return true;
}
const RowList* LogicClientConfig::GetRandCopyMapList(std::int32_t id) {
    TryInitGetFunc(GET_FUNC::GetRandCopyMapList);
    return Indexes::Find(m_Index->m_RandCopyMapConfList, id);
}
RowPtr LogicClientConfig::GetRandCopyMapConf(std::int32_t id, std::uint16_t level, std::uint16_t campId) {
    const RowList* rows = GetRandCopyMapList(id);
    if (!rows) return nullptr;
    for (const RowPtr& row : *rows) {
        const std::int32_t min = row->GetInt("MinLevel", -1), max = row->GetInt("MaxLevel", -1);
        // Both limits are inclusive and -1 leaves a side open. With MinLevel 10 and MaxLevel 20,
        // levels 10 and 20 pass and 21 does not.
        if ((min != -1 && level < min) || (max != -1 && level > max)) continue;
        if (TransmissionCheckCamp(row->GetDBCList("CampID"), campId)) return row;
    }
    return nullptr;
}

RowPtr LogicClientConfig::GetMonsterConf(std::int32_t templateId) {
    const TablePtr monsters = GetMonsterTB();
    if (!monsters) return nullptr;
    const RowPtr row = monsters->GetRow(templateId);
    // The Robot table is asked only when the monster table is present but lacks the id. Without
    // the monster table the result is null at once.
    return row ? row : GetRow("Robot", templateId);
}
RowPtr LogicClientConfig::GetSpecialObjConf(std::int32_t templateId) {
    const TablePtr objects = GetSpecialObjTB();
    if (!objects) return nullptr;
    const RowPtr row = objects->GetRow(templateId);
    return row ? row : GetRow("CollectObj", templateId);
}

} // namespace ClientLogic
