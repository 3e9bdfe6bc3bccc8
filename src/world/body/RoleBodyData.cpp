/*
 * Fills one leading record, kept apart, and a map of further records by their number from the
 * cells of a text table. The constructor runs the whole load, and each load empties the map first.
 * Cells are consumed strictly in sequence, so the order of the reads here is the layout of the
 * table.
 */
#include "world/body/RoleBodyData.h"

#include "base/Log.h"
#include "engine/device/Application.h"
#include "resources/tables/ConfigFunction.h"
#include "resources/tables/TextCells.h"

namespace {

template<class Point>
void ReadPoints(TextCells& cells, std::map<Point, std::string>& points) {
    points.clear();
    int count = 0;
    // A count of zero or less reads no pairs, and the next cell belongs to whatever follows.
    for (cells.Read(count); count > 0; --count) {
        int point = 0;
        cells.Read(point);
        if (!points.try_emplace(static_cast<Point>(point), cells.Next()).second)
            throw base::FormatError("a model names the point " + std::to_string(point) + " twice");
    }
}

} // namespace

void RoleBodyData::Data::ReadConfig(TextCells& cells) {
    cells.Read(m_iInfoID, m_strName);
    ReadPoints(cells, m_mapEffect);
    ReadPoints(cells, m_mapArm);
}

RoleBodyData::RoleBodyData() {
    base::Guard("reading the points of models", [&] { ReadData(); });
}

std::string RoleBodyData::GetPath() {
    return engine::Application::Get().dataFolder.string() + "/_SRC/Config/ModelPoint/modelPoint.txt";
}

void RoleBodyData::ReadData() {
    ClearData();
    const auto tokens = ConfigFunction::GetSingleStringFromFile(GetPath());
    if (!tokens || tokens->empty()) return;
    TextCells cells(*tokens);
    bodyName.ReadConfig(cells);
    while (!cells.IsAtEnd()) {
        Data model;
        model.ReadConfig(cells);
        if (!bodyInfo.try_emplace(model.ID(), model).second)
            throw base::FormatError("the model " + std::to_string(model.ID()) + " is listed twice");
    }
}

// The pointer leads into the map, so it dangles once ClearData or another ReadData has run.
const RoleBodyData::Data* RoleBodyData::GetBodyInfo(int id) const {
    const auto found = bodyInfo.find(id);
    return found == bodyInfo.end() ? nullptr : &found->second;
}
