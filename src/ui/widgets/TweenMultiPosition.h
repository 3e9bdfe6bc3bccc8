#pragma once

#include "engine/canvas/Tween.h"

#include <vector>

/// Leads its node along a line of points. Each stretch takes the same time, however long it is.
class TweenMultiPosition final : public engine::UITweener {
public:
    std::vector<base::Vec3> path{1}; // it moves nothing with fewer than two
    int currentIndex = 0;            // the stretch that it is on
    bool XRandomFlip = true;         // every second run, by chance, is mirrored
    bool worldSpace = false;

    /// From where the node is to the point.
    static TweenMultiPosition* Begin(engine::Node& node, float duration, base::Vec3 point);
    static TweenMultiPosition* Begin(engine::Node& node, float duration, base::Vec3 point, bool worldSpace);

    // The ends of the present stretch.
    base::Vec3& From() { return base::At(path, currentIndex); }
    base::Vec3& To() { return base::At(path, currentIndex + 1); }
    /// Where the node is.
    base::Vec3 Value() const { return worldSpace ? GetNode()->Position() : GetNode()->LocalPosition(); }
    void SetValue(base::Vec3 value);
    /// The number of stretches.
    int Length() const { return static_cast<int>(path.size()) - 1; }

    /// Nothing happens for a point that the path doesn't have.
    void SetPathNode(int index, base::Vec3 point);
    /// A share of the whole way as one of the present stretch.
    float NowFactor(float factor) const;
    void SetCurrentValue(float percent) { OnSample(percent, false); }
    void SetStartToCurrentValue() { From() = Value(); }
    void SetEndToCurrentValue() { To() = Value(); }
    void SetCurrentValueToStart() { SetValue(From()); }
    void SetCurrentValueToEnd() { SetValue(To()); }
    // From the beginning, unless the node stands at the end of the present stretch.
    void PlayPathForward() { PlayPath(true); }
    void PlayPathReverse() { PlayPath(false); }
    void ResetToBeginning() override;

    template<class V>
    void Fields(V& v) {
        UITweener::Fields(v);
        v("path", path);
        v("currentIndex", currentIndex);
        v("XRandomFlip", XRandomFlip);
        v("worldSpace", worldSpace);
    }

protected:
    void OnSample(float factor, bool isFinished) override;

private:
    void PlayPath(bool forward);
    bool realXRandomFlip = false;
};
