#pragma once

/// What happens in a scene of one kind besides its level script.
class OldSceneLogic {
public:
    virtual ~OldSceneLogic() = default;
    /// With the music of the map, unless the server runs it.
    void Enter();
    /// Ends the fight of the main player, and the music.
    void Exit();

protected:
    virtual void OnEnter() {}
    virtual void OnExit() {}
};
