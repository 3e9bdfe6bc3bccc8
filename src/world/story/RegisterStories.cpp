/*
 * Makes the story and chat tables and their row types known by name, after the world's tables,
 * with ILocalConfig as the base of both.
 */
#include "resources/tables/Register.h"
#include "world/story/ChatStoryConfig.h"
#include "world/story/Register.h"
#include "world/story/StoryInfo.h"

void RegisterStories() {
    using Classes = base::ClassRegistry;
    RegisterWorldConfig();
    Classes::Register<StoryConfig>("StoryConfig").Base<ILocalConfig>();
    Classes::Register<StoryInfo>("StoryInfo");
    Classes::Register<ChatStoryConfig>("ChatStoryConfig").Base<ILocalConfig>();
    Classes::Register<ChatBubbleData>("ChatBubbleData");
}
