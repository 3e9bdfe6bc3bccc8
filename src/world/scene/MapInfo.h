#pragma once

/// What the table "Scene" says of a map.
struct MapInfo {
    int ID = -1;
    int BgSound = 0;          // of MusicPlayConfig
    bool IsServerMap = false; // the server simulates it
};
