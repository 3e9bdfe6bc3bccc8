#pragma once

#include "presentation/scene/CsObj.h"

namespace Engine::Scene::CsObject {

/// Stand-in: the body of a character. So far an empty node: it stands, moves and turns, but wears no model and plays no
/// motion.
class CsAvatar final : public CsObj {
public:
    /// Above the body, where cameras look.
    static constexpr float LOOK_OFFSET = 2.3f;

    CsAvatar(std::uint32_t uniqueID, int modelID) : CsObj(SCENE_OBJ_AVATAR, uniqueID, "avatar"), m_ModelID(modelID) {}

    void Create() {}
    int GetModelID() const { return m_ModelID; }
    void ChangeBody(int model_id) { m_ModelID = model_id; }
    void ChangeBodyByPrefabID(int id) { m_PrefabID = id; }
    base::Vec3 HeadPosition() const;

    bool IsMainPlayerObj() const { return m_IsMainPlayer; }
    void SetIsMainPlayerObj(bool is) { m_IsMainPlayer = is; }
    void SetCreateHeadPanel(bool create) { m_CreateHeadPanel = create; }
    bool IsCreateHeadPanel() const { return m_CreateHeadPanel; }
    void UpdateHeadUI() {}
    /// Shows its effects or not, as the player has set it for others.
    void TryActiveEffect() {}

    // What others tell it about its motion.
    void DoMove(base::Vec3 pos) { SetPosition(pos); }
    void SetTargetPos(base::Vec3 pos) { m_TargetPos = pos; }
    base::Vec3 TargetPos() const { return m_TargetPos; }
    void SetTargetID(std::uint32_t id) { m_TargetID = id; }
    std::uint32_t TargetID() const { return m_TargetID; }
    void SetAnimationForbidMove(bool forbid) { m_ForbidMove = forbid; }
    bool IsAnimationForbidMove() const { return m_ForbidMove; }
    bool IsAnimationForbidInput() const { return false; }
    bool IsWaitMove() const { return false; }
    /// Motions end at once.
    bool IsAnimationEnded() const { return true; }
    void PlayActionByType(int /*type*/, float /*startTime*/) {}
    void PlayCommonAction(int /*id*/, float /*startTime*/) {}
    void StopAction(int /*id*/) {}

private:
    int m_ModelID;
    int m_PrefabID = 0;
    bool m_IsMainPlayer = false, m_CreateHeadPanel = false, m_ForbidMove = false;
    base::Vec3 m_TargetPos;
    std::uint32_t m_TargetID = 0xFFFFFFFF;
};

} // namespace Engine::Scene::CsObject
