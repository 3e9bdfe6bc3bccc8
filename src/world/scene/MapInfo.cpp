/*
 * Turns one row of the table "Scene" into a MapInfo, with a default for each column that is read,
 * so that a sparse row still gives a usable record.
 */
#include "world/scene/MapInfo.h"

#include "logic/config/ConfigTable.h"

MapInfo MapInfo::FromRow(const ClientLogic::RowData& row) {
    MapInfo map;
    map.ID = row.GetInt("MapID", -1);
    map.Name = row.GetString("MapName").value_or("");
    map.IsServerMap = row.GetBool("IsServerMap", false);
    // The number isn't checked against the enumerators. One outside them is kept as it is, and
    // IsBattle is then false for it; 3 gives EnumMapType_Story_Elite, which counts as a normal
    // battle.
    map.MapType = static_cast<EnumMapType>(row.GetInt("SubType", 0));
    // Without a PathName the scene file is named after the map: ID 12 gives
    // "Assets/Scenes/12.Scene".
    const std::string file(row.GetString("PathName").value_or(""));
    map.ScenePath = "Assets/Scenes/" + (file.empty() ? std::to_string(map.ID) : file) + ".Scene";
    for (const ClientLogic::DBCKeyValue& option : row.GetDBCList("ReliveType"))
        map.ReliveType.push_back(option.IntValue);

    // Pairs the address of each int member with its column. The first entry names std::pair and so
    // fixes the type of the list, which the others must match: a float member here would not
    // compile and belongs in the list below.
    for (const auto& [member, column] : {std::pair{&map.BgSound, "BgSound"},
                                         {&map.MapLevel, "MapLevel"},
                                         {&map.FightingForce, "FightValue"},
                                         {&map.ShowUIType, "ShowUIType"},
                                         {&map.ControllerId, "ControllerId"},
                                         {&map.RuneCardNum, "RuneCardNum"},
                                         {&map.Bluriterations, "Bluriterations"}})
        *member = row.GetInt(column, 0);
    for (const auto& [member, column] : {std::pair{&map.Pos_x, "Pos_x"},
                                         {&map.Pos_y, "Pos_y"},
                                         {&map.Pos_z, "Pos_z"},
                                         {&map.Rot_y, "Rot_y"},
                                         {&map.MapRotY, "MapRotY"},
                                         {&map.Threshold, "Threshold"},
                                         {&map.Intensity, "Intensity"},
                                         {&map.Blursize, "Blursize"},
                                         {&map.FogHeight, "FogHeight"},
                                         {&map.HeightDensity, "HeightDensity"},
                                         {&map.StartDistance, "StartDistance"},
                                         {&map.FocalDistance, "FocalDistance"},
                                         {&map.FocalSize, "FocalSize"},
                                         {&map.Aperture, "Aperture"}})
        *member = row.GetFloat(column, 0);
    return map;
}
