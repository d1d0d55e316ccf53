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
    public void ResetRecurringEvent() => RunWithRestart(() => RecurringEventCheats.ForgetEvent(RecurringEventID));

    [Option(RecurringEvents)]
    public void AddRecurringEvent() => RecurringEventCheats.AddEventPoints(RecurringEventID, RecurringEventProgressAddition);

    [Option(RecurringEvents)]
    public void SetStep() => RunWithRestart(() => RecurringEventCheats.SetEventStep(RecurringEventID, Step));

    [Option(RecurringEvents)]
    public void SpawnCurrency()
    {
        var set = REItemSet != 0 ? REItemSet : RecurringEventCheats.GetItemSet(RecurringEventID);
        BoardCheats.SpawnExactItem(new(set, REItemLevel));
    }

    [Option(RecurringEvents)]
    public void LoadTestPopup() => DpDebuggerController.Instance!.LoadFeatureTestPopup(RecurringEventID);

    [Option(RecurringEvents)]
    public void RemoveTestPopup() => DpDebuggerController.Instance!.RemoveRecurringEventDPOption(RecurringEventID);

    [Option(RecurringEvents)]
    public void FinishRecurringEventSetEndTimeNow() => RecurringEventCheats.SetEventTime(RecurringEventID, EventMoment.End);
}

public sealed partial class DpDebuggerController
{
    /// <summary>The settings of whoever works on the game's content.</summary>
    public static DPEditorEntity GetDPEditorEntity() =>
        Store.GetString(JsonUtils.KeyDPEditorEntity) is { Length: > 0 } text ? JsonUtils.Deserialize<DPEditorEntity>(text) ?? new() : new();

    internal static void SaveDPEditorEntity(DPEditorEntity settings) =>
        DataSaveWrapper.SaveString(JsonUtils.KeyDPEditorEntity, JsonUtils.ForceSerializeToJson(settings));
}

public sealed class DPEditorEntity
{
    public bool UseRecurringEventForceJson;
}
