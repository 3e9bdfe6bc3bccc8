#pragma once

#include "app/foundation/Singleton.h"
#include "base/Enums.h"

#include <cstdint>
#include <memory>

namespace Client {

#define STAGE_DEFINES(X)                                                                                               \
    X(STAGE_NONE, 0) X(STAGE_LOGO, 1) X(STAGE_LOGIN, 2) X(STAGE_LOADING, 3) X(STAGE_CHAR, 4) X(STAGE_WORLD, 5)
BASE_PLAIN_ENUM(STAGE_DEFINE, int, STAGE_DEFINES)

/// The stage in which the game is played.
class StageWorld {
public:
    /// The transmission that the main player is in; -1 for none.
    int GetTransmissionID() const { return m_TransmissionID; }
    void SetTransmissionID(int trans_id, std::uint16_t /*tran_type*/) { m_TransmissionID = trans_id; }

private:
    int m_TransmissionID = -1;
};

class StageManager : public Common::Singleton<StageManager> {
public:
    void ChangeStage(STAGE_DEFINE stage_type, bool /*is_immediate*/) {
        m_World = stage_type == STAGE_WORLD ? std::make_unique<StageWorld>() : nullptr;
    }
    /// Null while another stage is active.
    StageWorld* GetStageWorld() const { return m_World.get(); }

private:
    std::unique_ptr<StageWorld> m_World;
};

} // namespace Client
