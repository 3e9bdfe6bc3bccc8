#pragma once

#include "logic/config/ConfigRecords.h"
#include "ui/panels/BaseUI.h"
#include "ui/panels/PanelRequest.h"

class Role;
namespace Client {
class Character;
}

/// The plate over a head: name, guild, titles, marks and health. It faces the camera and keeps its size on the screen.
/// On the server's maps it belongs to a character, on the client's own to a role. Parts that its template lacks are
/// left out.
class RoleHeadPanel final : public BaseUI, public IPanelRequestObject {
public:
    /// Its row of the table "UIRes".
    static constexpr int PanelType = 11900;

    RoleHeadPanel() { Wants(EachFrame); }
    base::Life Life() const override { return Tracked::Life(); }

    /// Binds it to the character or role of that id, and fills, shows and places it.
    void SetData(std::uint32_t id);
    /// Fills it anew. The name stays until `ResetRoleNameIsSet`.
    void UpdatData();
    /// Decides anew what shows. The plate of a dead creature goes back to its pool.
    void UpdateRender();
    void UpdateHp();
    void ResetRoleNameIsSet() { m_roleNameIsSet = false; }
    /// While it is off the plate stays hidden, whatever `SetRender` asks for.
    void EnableRender(bool enable);

    void ShowHP(bool show);
    void ShowName(bool show);
    void ShowTitle(bool show);
    void ShowSpouseTitle(bool show);
    // The picture of a title shows while both allow it.
    void ShowTitleImage(bool show);
    void ShowTitleImageDynamic(bool show);
    void SetActiveByTitleID(int titleID);
    void RemoveTitle();

    /// The player has come near the NPC, or has left.
    void ShowQuest(bool show);
    bool IsByNear() const { return m_NpcByNear; }
    void OnQuestClick();
    /// From the camera, when it was last placed.
    float NomalDis() const { return m_nomalDis; }

    // The colours, by the relation to the main player.
    static base::Color GetCampColor(Client::Character* character);
    static base::Color GetGuildColor(Client::Character* character);
    static base::Color GetOldCampColor(Role* role);
    static base::Color GetBloodColor(Client::Character* character, Role* role);
    static base::Color OnCampColor(ClientLogic::CAMP_RELATION_TYPE type, std::uint32_t unique_id,
                                   std::uint64_t char_guid);
    /// Of a camp's name in the tables of the local world; 0 for an unknown one.
    static int GetCampType(std::string_view name);
    /// The tag that stands before a name; empty for most camps.
    static std::string GetCampName(Client::Character* character);
    static bool JudgeOtherPlayerMonster(Client::Character* character);

    // A plate has nothing to show for these.
    void ShowMonsterQTE(float /*time*/) {}
    void HideMonsterQTE() {}

    void Initialize() override;
    void SetRender(bool isShow) override;
    void Spwan() override;
    void Recycle() override;
    void Release() override;
    void OnGetPanel(int type, BaseUI* ui, const base::Variant& par) override;

    std::uint32_t unique_id = 0;
    int template_id = 0;              // of the NPC whose icon was last clicked
    float scaleOffset = 1000;         // its scale is the distance divided by this
    float m_maxDis = 15;              // from here on it grows no more
    base::Vec3 posOffset{0, 1.5f, 0}; // above the head

    template<class V>
    void Fields(V& v) {
        BaseUI::Fields(v);
        v("scaleOffset", scaleOffset);
        v("m_maxDis", m_maxDis);
        v("posOffset", posOffset);
    }

protected:
    void OnFrame() override { DoUpdate(false); }

private:
    /// A picture that is a panel of its own, and hangs in a holder of the plate.
    struct Picture {
        base::Ref<engine::Node> holder;
        int panelType = 0;
        int requestID = 0; // also while it is on its way
        void Close();
    };
    enum PictureType { TitlePicture = 1, FatiguePicture = 2 };

    /// Without a text the label hides.
    static void Write(const base::Ref<engine::TextGraphic>& label, const std::optional<std::string>& text);
    /// Whether it fights the main player.
    static bool IsHated(std::uint32_t id);
    void HeadReset();
    void DoUpdate(bool is_force);
    void UpdateTransform(base::Vec3 worldPos);
    void UpdateCountdown();
    void UpdateName();
    void AskForOwner();
    void UpdateCamp();
    void UpdateTitle();
    void OnSocialPlayer();
    void UpdateGuildAndVip();
    void UpdateFatigue();
    void UpdateTeam();
    void UpdateMonsterParts();
    void ControlOldRoleBossHP(bool show);
    /// For a boss who leaves without dying, unless another has the bar by then.
    void CloseBossBar();
    /// Of the boss who is left.
    static void ReopenBossBar();
    /// Null while there is no bar.
    static RoleHeadPanel* OfBossBar();
    void LoadPicture(Picture& picture, PictureType type, int panelType);

    base::Ref<Client::Character> m_character;
    base::Ref<Role> m_oldRole;
    base::Ref<engine::TextGraphic> m_roleName, m_crossServerName, m_guildName, m_levelNum, m_lowTitle, m_SpouseTitle;
    base::Ref<engine::Node> m_honorName, m_questIcon, m_hpBack, m_hpImage;
    base::Ref<engine::Node> m_LeaderSelfTran, m_LeaderOtherTran, m_MemberTran_1, m_MemberTran_2;
    Picture m_Title, m_Fatigue;
    float m_nomalDis = 0;
    std::int64_t shownSeconds_ = -1; // of the countdown
    bool m_roleNameIsSet = false, m_BossHp = false, m_NpcByNear = false;
    bool m_TitleShow = true, m_TitleShowDynamic = true, isEnabled_ = true;

    static inline std::vector<base::Ref<RoleHeadPanel>> ofBosses_; // that show; the last has the bar on the screen
    std::string bossName_;
    int bossLevel_ = 0;
};
