#pragma once

#include "base/Delegate.h"
#include "engine/navigation/NavGraph.h"

namespace engine {

/// The answer of a seeker. It is the seeker's own, and good until that answers again.
struct NavPath {
    std::vector<Vec3> points; // its corners, from the start to the end
    bool failed = false;      // there is no graph, or it has no open cell

    float Length() const;
};

/// Looks for one way at a time on the active graph, and answers in the next frame in which its node is active. A new
/// request takes the place of one that is open.
class Seeker : public Component {
public:
    using Done = base::Delegate<void(const NavPath& path)>;

    Seeker() { Wants(EachFrame); }

    NavGraph::End endMode = NavGraph::End::SnapToCell;
    bool prefersRoads = false;
    /// No search: the way leads straight towards the end, as far as that is open.
    bool goesStraight = false;

    void StartPath(Vec3 start, Vec3 end, Done done) { Ask(start, end, {}, std::move(done)); }
    void StartFlight(Vec3 start, Vec3 avoid, float length, Done done) { Ask(start, avoid, length, std::move(done)); }
    /// Nobody hears of the open request.
    void Cancel() { request_.reset(); }

protected:
    void OnFrame() override;

private:
    struct Request {
        Vec3 start, other;
        std::optional<float> flight; // its length
        Done done;
        std::int64_t frame;
    };
    void Ask(Vec3 start, Vec3 other, std::optional<float> flight, Done done);

    std::optional<Request> request_;
    NavPath path_;
};

} // namespace engine
