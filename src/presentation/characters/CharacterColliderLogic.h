#pragma once

#include "presentation/characters/CharacterObjLogic.h"

namespace Client {

/// Lets a magic object that acts on contact tell the server of everybody who comes within its radius.
class CharacterCreatureColliderCheckLogic final : public CharacterObjLogic {
public:
    static constexpr float CHECK_DIST_MAX = 150;

    using CharacterObjLogic::CharacterObjLogic;
    void CleanUp() override;
    void HeartBeat(std::uint32_t tick) override;

private:
    void ReadConfig();

    std::vector<std::uint32_t> m_InRangeTarget;
    float m_CheckRadius = 0;
    int m_IsFriend = -1;
    bool m_DataInited = false, m_CheckTarget = false;
};

} // namespace Client
