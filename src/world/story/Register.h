#pragma once

/// Names the tables of stories and dialogues to the class registry. Safe to repeat.
void RegisterStories();
