#pragma once

namespace Engine::Scene {

/// Stand-in: decides how far objects are shown.
class SceneCuller {
public:
    /// The static objects and sounds of the scene's tables.
    void AddSceneTableObj() {}
    void Start() { running_ = true; }
    void Release() { running_ = false; }
    bool IsRunning() const { return running_; }
    /// 0 to 1: culls from 50 to 100 units on.
    void SetCullQuality(float quality);
    float Range() const { return range_; }

private:
    bool running_ = false;
    float range_ = 100;
};

} // namespace Engine::Scene
