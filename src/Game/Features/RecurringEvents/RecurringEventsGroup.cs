using VevazAzovaz.RecurringEvents;

// Any of the recurring events by its number; 0 is the first that is there.
public sealed partial class DPOptions
{
    private const string RecurringEvents = "33-RecurringEvent";

    [Option(RecurringEvents)]
    public int RecurringEventID { get; set; }

    [Option(RecurringEvents)]
    public int RecurringEventProgressAddition { get; set; }

    [Option(RecurringEvents)]
    public int Step { get; set; }

    /// <summary>0 for the event's own.</summary>
    [Option(RecurringEvents)]
    public int REItemSet { get; set; }

    [Option(RecurringEvents)]
    public int REItemLevel { get; set; } = 1;

    [Option("52 - DP Editor Entity")]
    public bool UseRecurringEventForceJson
    {
        get => DpDebuggerController.GetDPEditorEntity().UseRecurringEventForceJson;
        set => DpDebuggerController.SaveDPEditorEntity(new() { UseRecurringEventForceJson = value });
    }

    [Option(RecurringEvents)]
    public void ResetRecurringEventAndCompleteTutorial()
    {
        ResetRecurringEvent();
        CompleteTutorialStepRange();
    }

    [Option(RecurringEvents)]
    public void ResetRecurringEvent() => Raise(new DpDebuggerEvent.ResetRecurringEvent(RecurringEventID));

    [Option(RecurringEvents)]
    public void AddRecurringEvent() => Raise(new DpDebuggerEvent.SetRecurringEvent(RecurringEventID, RecurringEventProgressAddition, 0));

    [Option(RecurringEvents)]
    public void SetStep() => Raise(new DpDebuggerEvent.SetRecurringEvent(RecurringEventID, 0, Step));

    [Option(RecurringEvents)]
    public void SpawnCurrency()
    {
        var set = REItemSet != 0 ? REItemSet : RecurringEventCheats.GetItemSet(RecurringEventID);
        Raise(new DpDebuggerEvent.SpawnItem(set, REItemLevel));
    }

    [Option(RecurringEvents)]
    public void LoadTestPopup() => DpDebuggerController.Instance!.LoadFeatureTestPopup(RecurringEventID);

    [Option(RecurringEvents)]
    public void RemoveTestPopup() => DpDebuggerController.Instance!.RemoveRecurringEventDPOption(RecurringEventID);

    [Option(RecurringEvents)]
    public void FinishRecurringEventSetEndTimeNow() => Raise(new DpDebuggerEvent.FinishRecurringEvent(RecurringEventID));
}

public static partial class DpDebuggerEvent
{
    public record struct SetRecurringEvent(int ID, int AddProgress, int Step) : IEvent;

    public record struct ResetRecurringEvent(int ID) : IEvent;

    public record struct FinishRecurringEvent(int ID) : IEvent;
}

public sealed partial class DpDebuggerController
    : IEventReceiver<DpDebuggerEvent.SetRecurringEvent>,
        IEventReceiver<DpDebuggerEvent.ResetRecurringEvent>,
        IEventReceiver<DpDebuggerEvent.FinishRecurringEvent>
{
    /// <summary>The settings of whoever works on the game's content.</summary>
    public static DPEditorEntity GetDPEditorEntity() =>
        JsonUtils.GetString(JsonUtils.KeyDPEditorEntity) is { Length: > 0 } text
            ? JsonUtils.Deserialize<DPEditorEntity>(text) ?? new()
            : new();

    internal static void SaveDPEditorEntity(DPEditorEntity settings) =>
        JsonUtils.SaveString(JsonUtils.KeyDPEditorEntity, JsonUtils.ForceSerializeToJson(settings), true);

    public void OnEvent(DpDebuggerEvent.SetRecurringEvent e)
    {
        if (e.Step != 0)
            RunWithRestart(() => RecurringEventCheats.SetEventStep(e.ID, e.Step));
        if (e.AddProgress != 0)
            RecurringEventCheats.AddEventPoints(e.ID, e.AddProgress);
    }

    public void OnEvent(DpDebuggerEvent.ResetRecurringEvent e) => RunWithRestart(() => RecurringEventCheats.ForgetEvent(e.ID));

    public void OnEvent(DpDebuggerEvent.FinishRecurringEvent e) => RecurringEventCheats.SetEventTime(e.ID, EventMoment.End);
}

public sealed class DPEditorEntity
{
    public bool UseRecurringEventForceJson;
}
