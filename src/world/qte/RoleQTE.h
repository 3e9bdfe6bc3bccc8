#pragma once

#include "world/roles/RoleElement.h"

#include <memory>
#include <vector>

class BeQTEBase;
class QTEBase;

/// A role's part in a quick-time event: the main player runs its script, the monster is held by it.
class RoleQTE : public RoleElement {
public:
    RoleQTE();
    ~RoleQTE() override;

    /// Null when there is no such event, or one of the two is in one already.
    QTEBase* PlayQte(int id, Role* monster);
    /// For a level, whose next step may hang on the last message: after the event that runs, unless it is the same.
    void PlayWhenFree(int id, Role& monster);
    void Stop();
    /// Forgets everything without stopping it.
    void StopQTEState();
    QTEBase* CurrentQTE() const { return currentQTE.get(); }
    bool IsQting() const { return currentQTE != nullptr; }
    bool IsRealQting() const { return IsQting(); }
    bool IsQtingOrBeqting() const { return IsQting() || IsBeqting(); }
    int RunningQTELength() const { return static_cast<int>(_qteList.size()); }

    // The monster's side.
    /// Unless it has one.
    void PlayBeqte(std::shared_ptr<BeQTEBase> beqte);
    BeQTEBase* CurrentBeQTE() const { return currentBeQTE.get(); }
    bool IsBeqting() const;
    void SetBeQte();
    void FinishBeQte();

protected:
    void OnRelease() override;
    bool OnUpdate() override;
    void OnRender(bool bIsRender) override;
    void OnScene(const MapInfo& mapData, int type) override;

private:
    void ClearCurrentQTE();

    std::shared_ptr<QTEBase> currentQTE;
    std::shared_ptr<BeQTEBase> currentBeQTE;
    // Updated until they say that they are destroyed.
    std::vector<std::shared_ptr<QTEBase>> _qteList;
    std::vector<std::shared_ptr<BeQTEBase>> _beqteList;
    std::vector<std::shared_ptr<BeQTEBase>> checkBeQTES; // those that the role's row names
    std::vector<std::pair<int, base::Ref<Role>>> waiting_;
};
