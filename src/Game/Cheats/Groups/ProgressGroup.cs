// Levels and makeovers, on the main board and in events.
public sealed partial class DPOptions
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

    [Option(GameplayLevel)]
    public void UpdateGameplayLevel() => Raise(new DpDebuggerEvent.SkipToGameplayLevel(SkipToGameplayLevel));

    [Option(EventLevel)]
    public void UpdateEventLevel() => Raise(new DpDebuggerEvent.SkipToEventLevel(SkipToEventLevel));

    [Option(MetaLevel)]
    public void UpdateMetaLevel()
    {
        if (SkipToMetaLevel > 0)
            Raise(new DpDebuggerEvent.SkipToMetaLevel(SkipToMetaLevel));
    }

    [Option(MetaTask)]
    public void CompleteMetaTasks()
    {
        LogManager.LogDP("CompleteMetaTasks");
        Raise(new DpDebuggerEvent.CompleteMetaTaskUntil(CompletedMetaTaskNo));
    }
}

public static partial class DpDebuggerEvent
{
    public record struct SkipToGameplayLevel(int Level) : IEvent;

    public record struct SkipToEventLevel(int Level) : IEvent;

    public record struct SkipToMetaLevel(int Level) : IEvent;

    public record struct CompleteMetaTaskUntil(int TaskNo) : IEvent;
}

public sealed partial class DpDebuggerController
    : IEventReceiver<DpDebuggerEvent.SkipToGameplayLevel>,
        IEventReceiver<DpDebuggerEvent.SkipToEventLevel>,
        IEventReceiver<DpDebuggerEvent.SkipToMetaLevel>,
        IEventReceiver<DpDebuggerEvent.CompleteMetaTaskUntil>
{
    public void OnEvent(DpDebuggerEvent.SkipToGameplayLevel e) => RunWithRestart(() => PlayerCheats.SkipToGameplayLevel(e.Level));

    public void OnEvent(DpDebuggerEvent.SkipToEventLevel e) => RunWithRestart(() => PlayerCheats.SkipToEventLevel(e.Level));

    public void OnEvent(DpDebuggerEvent.SkipToMetaLevel e) => RunWithRestart(() => PlayerCheats.SkipToMetaLevel(e.Level));

    public void OnEvent(DpDebuggerEvent.CompleteMetaTaskUntil e)
    {
        if (e.TaskNo != 0)
            RunWithRestart(() => PlayerCheats.CompleteMetaTasks(e.TaskNo));
    }
}
