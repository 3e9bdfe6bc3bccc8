#pragma once

#include "base/OrderedMap.h"
#include "common/objects/Singleton.h"
#include "presentation/avatar/CsCharacter.h"

#include <algorithm>
#include <vector>

namespace Engine::Characters {

/// All characters that have a body, by unique id. Their owners make and clean them up.
class CsCharacterManager : public Common::Singleton<CsCharacterManager, base::ResetStage::Presentation> {
public:
    using Characters = base::OrderedMap<std::uint32_t, base::Ref<CsCharacter>>;

    void SetScene(Scene::CsScene* scene);
    Scene::CsScene* GetScene() const { return m_Scene.Get(); }

    /// Gives a character its body. Null, with an error in the log, when there is no scene.
    CsCharacter* CreateChar(std::uint32_t unique_id, int model_id, CsCharacter* new_char, bool is_add_list,
                            bool is_create_ui_head, engine::Node* parent = nullptr, int startMask = 0,
                            int priority = 0);
    /// An id that is added twice stands twice in the list of ids.
    void AddCharacter(std::uint32_t unique_id, CsCharacter* new_char);
    /// Only forgets it. False for one that isn't there.
    bool DestroyChar(std::uint32_t unique_id);
    void DestroyAllChar();
    CsCharacter* FindCharacter(std::uint32_t unique_id) const;
    const Characters& GetCharacterList() const { return m_CharacterList; }
    const std::vector<std::uint32_t>& GetCharacterIDList() const { return m_CharacterIDList; }
    void ChangeAvater(std::uint32_t unique_id, int model_id);

    /// Moves all characters, the latest first. The first body of the walk may leave out every second beat.
    void HeartBeat(std::uint32_t tick, const CsCharacter* main_player);
    /// So that nearer head plates cover farther ones.
    void SortCharacterHeadPanel();

    void SetModelShowTime(int seconds) { m_modelShowTime = std::clamp(seconds, 0, 10); }
    int GetModelShowTime() const { return m_modelShowTime; }
    void SetLimitModelNum(int num) { m_limitModelNum = std::clamp(num, 0, 20); }
    int GetLimitModelNum() const { return m_limitModelNum; }
    void SetItemColor(std::uint8_t quality, base::Color color) { m_ItemColorList[quality] = color; }
    /// Transparent black for a quality without one.
    base::Color GetItemColor(std::uint8_t quality) const;

private:
    static constexpr std::size_t heart_beat_count_max = 2;

    void AddToSortedList(RoleHeadPanel* panel);

    base::Ref<Scene::CsScene> m_Scene;
    Characters m_CharacterList;
    std::vector<std::uint32_t> m_CharacterIDList;
    std::unordered_map<std::uint8_t, base::Color> m_ItemColorList;
    int m_modelShowTime = 0, m_limitModelNum = 0;
    std::vector<RoleHeadPanel*> m_SortedCharacterDistanceList;
    std::size_t heart_beat_count = 0;
};

} // namespace Engine::Characters
