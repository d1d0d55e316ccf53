// Levels and makeovers, on the main board and in events.
public sealed partial class DebugOptions
{
    private const string GameplayLevel = "01-GameplayLevel",
        EventLevel = "01-GameplayLevel-BoardEvent",
        MetaLevel = "04-MetaLevel",
        MetaTask = "05-MetaTask";

    [Option(GameplayLevel)]
    public int SkipToGameplayLevel { get; set; }

    [Option(EventLevel)]
    public int SkipToEventLevel { get; set; }

    [Option(MetaLevel)]
    public int SkipToMetaLevel { get; set; }

    [Option(MetaTask)]
    public int CompletedMetaTaskNo { get; set; }

    /// <summary>
    /// There is no check before the call, so a press with an untouched field asks for level 0.
    /// </summary>
    [Option(GameplayLevel)]
    public void UpdateGameplayLevel() => RunWithRestart(() => PlayerCheats.SkipToGameplayLevel(SkipToGameplayLevel));

    [Option(EventLevel)]
    public void UpdateEventLevel() => RunWithRestart(() => PlayerCheats.SkipToEventLevel(SkipToEventLevel));

    [Option(MetaLevel)]
    public void UpdateMetaLevel()
    {
        // Levels from 1 upwards are accepted. For anything else the press ends here, without a
        // restart or a message.
        if (SkipToMetaLevel > 0)
            RunWithRestart(() => PlayerCheats.SkipToMetaLevel(SkipToMetaLevel));
    }

    [Option(MetaTask)]
    public void CompleteMetaTasks()
    {
        LogManager.LogPanel("CompleteMetaTasks");
        // Differs from the test for the meta level: -1 passes here, while 0 means that no number
        // was entered.
        if (CompletedMetaTaskNo != 0)
            RunWithRestart(() => PlayerCheats.CompleteMetaTasks(CompletedMetaTaskNo));
    }
}
