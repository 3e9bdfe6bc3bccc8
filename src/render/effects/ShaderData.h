#pragma once

#include "common/objects/Singleton.h"
#include "logic/config/ConfigFwd.h"
#include "logic/config/TableWatch.h"

#include <unordered_map>

namespace Engine {

/// Which values of a shader's materials are their colour and their fade. An id is 0 where it has no such value.
struct ShaderDataItem {
    int ID = 0; // the hash of its name
    bool Static = false, SupportFade = false;
    int MainColorID = 0, FadeColorID = 0, FadePropertyID = 0;
    float FadeOutValue = 0; // of the fade property, when all has faded
};

/// What the table "Shader" says.
class ShaderData : public Common::Singleton<ShaderData, base::ResetStage::Presentation> {
public:
    /// Takes the table out of the configuration. Look-ups do it by themselves as soon as the table is there.
    void GenerateData();
    static ShaderDataItem CreatData(const ClientLogic::Common::ConfigBase::RowData& row, int id);

    /// Null for an unknown shader.
    const ShaderDataItem* GetData(int id);
    bool IsStatic(int id);

private:
    std::unordered_map<int, ShaderDataItem> m_ShaderDataCollection;
    ClientLogic::TableWatch tables_;
};

namespace Render {

/// Which light map a renderer uses, and where in it: scale, then offset.
struct LightMapData {
    int index = 0;
    float x = 0, y = 0, z = 0, w = 0;
};

} // namespace Render

} // namespace Engine
