/*
 * Reads from a model's row where it stands among the panels and how large it is.
 */
#include "ui/panels/UIModel.h"

#include "engine/canvas/Tween.h"
#include "logic/config/ConfigTable.h"
#include "ui/panels/PanelManager.h"

base::Vec3 UIModel::Position(const ClientLogic::RowPtr& row) {
    const ClientLogic::DBCPtr place = row ? row->GetSubFirstDBC("UIPos") : nullptr;
    const auto part = [&](int index) { return place ? static_cast<float>(place->GetArg(index, 0)) : 0; };
    return {part(0), part(1), part(2)};
}

float UIModel::Scale(const ClientLogic::RowPtr& row, const engine::Node* parent) {
    if (!row) return PanelManager::GetScaleFactor();
    // A UIScale of 150 below a parent of scale 2 gives 1.5 * 2 = 3 times the panels' factor. The
    // cast comes first, as whole numbers would make 150 / 100 just 1.
    return static_cast<float>(row->GetInt("UIScale", 100)) / 100 *
           (parent ? engine::TweenScale::ScaleAtRest(*parent).x : 1) * PanelManager::GetScaleFactor();
}
