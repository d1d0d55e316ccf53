// Options for levels and makeovers, on the main board and in events.
public sealed partial class DebugOptions
{
    private const string PlayerLevelMenuGroup = "01-GameplayLevel",
        EventLevelMenuGroup = "01-GameplayLevel-BoardEvent",
        CharacterLevelMenuGroup = "04-MetaLevel",
        MakeoverTaskMenuGroup = "05-MetaTask";

    [Option(PlayerLevelMenuGroup)]
    public int SkipToGameplayLevel { get; set; }

    [Option(EventLevelMenuGroup)]
    public int SkipToEventLevel { get; set; }

    [Option(CharacterLevelMenuGroup)]
    public int SkipToMetaLevel { get; set; }

    [Option(MakeoverTaskMenuGroup)]
    public int CompletedMetaTaskNo { get; set; }

    /// <summary>
    /// Passes on whatever was entered, also the 0 of an untouched field; UpdateMetaLevel has a
    /// check for that. The lambda is needed because the cheat takes an argument.
    /// </summary>
    [Option(PlayerLevelMenuGroup)]
    public void UpdateGameplayLevel() => RunCheatAndRestartApp(() => PlayerCheats.SkipToGameplayLevel(SkipToGameplayLevel));

    [Option(EventLevelMenuGroup)]
    public void UpdateEventLevel() => RunCheatAndRestartApp(() => PlayerCheats.SkipToEventLevel(SkipToEventLevel));

    [Option(CharacterLevelMenuGroup)]
    public void UpdateMetaLevel()
    {
        // An empty or negative entry does nothing, so a press by mistake doesn't start the cheat
        // and its restart.
        if (SkipToMetaLevel > 0)
            RunCheatAndRestartApp(() => PlayerCheats.SkipToMetaLevel(SkipToMetaLevel));
    }

    [Option(MakeoverTaskMenuGroup)]
    public void CompleteMetaTasks()
    {
        // Logged before the check, so the press shows up in the log even if the number is 0 and
        // nothing follows.
        LogManager.LogDebugPanelMessage("CompleteMetaTasks");
        // Only 0 is held back here; a negative number is passed on to the cheat.
        if (CompletedMetaTaskNo != 0)
            RunCheatAndRestartApp(() => PlayerCheats.CompleteMetaTasks(CompletedMetaTaskNo));
    }
}
