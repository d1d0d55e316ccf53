// Debug options for any recurring event, selected by its id. An id of 0 selects the first active event.
public sealed partial class DebugOptions
{
    private const string RecurringEventGroup = "33-RecurringEvent";

    [Option(RecurringEventGroup)]
    public int RecurringEventID { get; set; }

    [Option(RecurringEventGroup)]
    public int RecurringEventProgressAddition { get; set; }

    [Option(RecurringEventGroup)]
    public int Step { get; set; }

    /// <summary>The id of the item set, or 0 for the event's own set.</summary>
    [Option(RecurringEventGroup)]
    public int REItemSet { get; set; }

    [Option(RecurringEventGroup)]
    public int REItemLevel { get; set; } = 1;

    [Option("52 - DP Editor Entity")]
    public bool UseRecurringEventForceJson
    {
        get => DebugController.GetEditorEntity().UseRecurringEventForceJson;
        set => DebugController.SaveEditorEntity(new() { UseRecurringEventForceJson = value });
    }

    [Option(RecurringEventGroup)]
    public void ResetRecurringEventAndCompleteTutorial()
    {
        ResetRecurringEvent();
        CompleteTutorialStepRange();
    }

    [Option(RecurringEventGroup)]
    public void ResetRecurringEvent() => RunCheatAndRestartApp(() => RecurringEventCheats.ForgetEvent(RecurringEventID));

    [Option(RecurringEventGroup)]
    public void AddRecurringEvent() => RecurringEventCheats.AddEventPoints(RecurringEventID, RecurringEventProgressAddition);

    [Option(RecurringEventGroup)]
    public void SetStep() => RunCheatAndRestartApp(() => RecurringEventCheats.SetEventStep(RecurringEventID, Step));

    [Option(RecurringEventGroup)]
    public void SpawnCurrency()
    {
        var set = REItemSet != 0 ? REItemSet : RecurringEventCheats.GetFirstItemSetId(RecurringEventID);
        BoardCheats.SpawnExactItem(new(set, REItemLevel));
    }

    [Option(RecurringEventGroup)]
    public void LoadTestPopup() => DebugController.Instance!.AddTesterPopupOption(RecurringEventID);

    [Option(RecurringEventGroup)]
    public void RemoveTestPopup() => DebugController.Instance!.RemoveTesterPopupOption(RecurringEventID);

    [Option(RecurringEventGroup)]
    public void FinishRecurringEventSetEndTimeNow() => RecurringEventCheats.SetEventTime(RecurringEventID, EventPhase.End);
}

public sealed partial class DebugController
{
    /// <summary>Returns the settings for developers of game content.</summary>
    public static EditorEntity GetEditorEntity() =>
        Store.GetString(JsonUtils.EditorEntityKey) is { Length: > 0 } text ? JsonUtils.Deserialize<EditorEntity>(text) ?? new() : new();

    internal static void SaveEditorEntity(EditorEntity settings) =>
        DataSaveWrapper.SaveString(JsonUtils.EditorEntityKey, JsonUtils.SerializeWithRetries(settings));
}

public sealed class EditorEntity
{
    public bool UseRecurringEventForceJson;
}
