-- The update server's patch brings this in place of the package's Lua/News/Today.lua.
return 'The harbour needs hands: there is work on the meadow'
