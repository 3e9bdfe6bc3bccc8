#pragma once

#include "common/nodes/BodyPoints.h"
#include "common/objects/Singleton.h"

#include <map>
#include <string>

class TextCells;

/// The source table of the names that each model has for its effect points and arm points.
class RoleBodyData : public Common::Singleton<RoleBodyData> {
public:
    class Data {
    public:
        int ID() const { return m_iInfoID; }
        const std::string& Name() const { return m_strName; }
        const std::map<CHILD_EFFECT_POINT, std::string>& EffectPoint() const { return m_mapEffect; }
        const std::map<CHILD_ARM_POINT, std::string>& ArmPoint() const { return m_mapArm; }
        void ReadConfig(TextCells& cells);

    private:
        int m_iInfoID = 0;
        std::string m_strName;
        std::map<CHILD_EFFECT_POINT, std::string> m_mapEffect;
        std::map<CHILD_ARM_POINT, std::string> m_mapArm;
    };

    RoleBodyData();
    /// Empty without its file. A bad number, a record cut short or a key that comes twice is an error.
    void ReadData();
    void ClearData() { bodyInfo.clear(); }
    static std::string GetPath();

    /// Null for an unknown model.
    const Data* GetBodyInfo(int id) const;
    /// The first record, which stands for no model.
    const Data& GetName() const { return bodyName; }

private:
    std::map<int, Data> bodyInfo;
    Data bodyName;
};
