// Options for levels and makeovers, on the main board and in events.
public sealed partial class DebugOptions
{
    private const string PlayerLevelGroup = "01-GameplayLevel",
        EventLevelGroup = "01-GameplayLevel-BoardEvent",
        MetaLevelGroup = "04-MetaLevel",
        MetaTaskGroup = "05-MetaTask";

    [Option(PlayerLevelGroup)]
    public int SkipToGameplayLevel { get; set; }

    [Option(EventLevelGroup)]
    public int SkipToEventLevel { get; set; }

    [Option(MetaLevelGroup)]
    public int SkipToMetaLevel { get; set; }

    [Option(MetaTaskGroup)]
    public int CompletedMetaTaskNo { get; set; }

    [Option(PlayerLevelGroup)]
    public void UpdateGameplayLevel() => RunCheatAndRestartApp(() => PlayerCheats.SkipToGameplayLevel(SkipToGameplayLevel));

    [Option(EventLevelGroup)]
    public void UpdateEventLevel() => RunCheatAndRestartApp(() => PlayerCheats.SkipToEventLevel(SkipToEventLevel));

    [Option(MetaLevelGroup)]
    public void UpdateMetaLevel()
    {
        if (SkipToMetaLevel > 0)
            RunCheatAndRestartApp(() => PlayerCheats.SkipToMetaLevel(SkipToMetaLevel));
    }

    [Option(MetaTaskGroup)]
    public void CompleteMetaTasks()
    {
        LogManager.LogDebugPanelMessage("CompleteMetaTasks");
        if (CompletedMetaTaskNo != 0)
            RunCheatAndRestartApp(() => PlayerCheats.CompleteMetaTasks(CompletedMetaTaskNo));
    }
}
