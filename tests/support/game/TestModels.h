#pragma once

#include "support/game/TestAssets.h"

#include <vector>

class ConfigTables;

/// A row of the table "Actions". Parameters stand between semicolons, vectors in thousandths: "idle;200;(0,1000,0)".
struct ActionRow {
    int id, type;
    std::string params = {};
    float length = 0;
    int layer = 0;
    float start = 0, end = 0;
    bool main = false, autoEnd = false, loop = false;
    int loopCount = -1, mask = 0;
};

/// Character models for whoever needs avatars:
///
///     TestModels::AddTables(tables);                        // "CharacterModel", "AnimatorState", "Actions"
///     TestModels::AddBody(assets, TestModels::HeroBody);
///     scene.CreateAvatar(42, TestModels::Hero);             // has its body after a beat of the scene and a frame
///
/// A body has a mesh, the effect points HEAD (at a height of 2) and ASS (1), the arm points RIGHT_HAND and BACK, and an
/// animator with the states "idle", "run" (1 s, looping), "attack" (0.5 s) and "die" (2 s).
struct TestModels {
    /// Rows of "CharacterModel". Only the hero has a second style.
    enum Model { Hero = 7, Wolf = 8, Feathers = 9 };
    enum Body { HeroBody = 501, WolfBody = 502, FeathersBody = 503 };
    /// Stages of the main layer. The first two have no end; Die is that of die type 1.
    enum Stage { Idle = 1001, Run = 1002, Attack = 1003, Die = 1004, ArmedIdle = 1011, ArmedRun = 1012 };

    static void AddTables(ConfigTables& tables, const std::vector<ActionRow>& moreActions = {});
    /// The template, for the caller to change.
    static engine::Node* AddBody(TestAssets& assets, int id, TestAssets::When when = TestAssets::AtOnce);
    /// A template that is just a mesh with one material.
    static engine::Node* AddProp(TestAssets& assets, int id, TestAssets::When when = TestAssets::AtOnce);
};
