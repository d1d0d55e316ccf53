// Any of the recurring events by its number; 0 is the first that is there.
public sealed partial class DebugOptions
{
    private const string RecurringEvents = "33-RecurringEvent";

    [Option(RecurringEvents)]
    public int RecurringEventID { get; set; }

    /// <summary>
    /// AddRecurringEvent reads this as the number of points to add; setting it changes nothing by
    /// itself.
    /// </summary>
    [Option(RecurringEvents)]
    public int RecurringEventProgressAddition { get; set; }

    [Option(RecurringEvents)]
    public int Step { get; set; }

    /// <summary>0 for the event's own.</summary>
    [Option(RecurringEvents)]
    public int REItemSet { get; set; }

    /// <summary>
    /// Starts at 1, so with REItemSet left at 0 SpawnCurrency asks for level 1 of the event's own
    /// set.
    /// </summary>
    [Option(RecurringEvents)]
    public int REItemLevel { get; set; } = 1;

    [Option("52 - DP Editor Entity")]
    public bool UseRecurringEventForceJson
    {
        // Read from the store on each access. If nothing is stored yet, GetEditorEntity returns a
        // new entity and the option shows false.
        get => DebugController.GetEditorEntity().UseRecurringEventForceJson;
        // Writes a new entity instead of changing the stored one, so a field added to EditorEntity
        // must be carried over here or it falls back to its default.
        set => DebugController.SaveEditorEntity(new() { UseRecurringEventForceJson = value });
    }

    [Option(RecurringEvents)]
    public void ResetRecurringEventAndCompleteTutorial()
    {
        ResetRecurringEvent();
        CompleteTutorialStepRange();
    }

    /// <summary>
    /// The change is handed to RunWithRestart, as in SetStep, whereas AddRecurringEvent calls its
    /// cheat directly.
    /// </summary>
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

    /// <summary>
    /// Needs an existing DebugController, because Instance is taken as non-null here and in
    /// RemoveTestPopup.
    /// </summary>
    [Option(RecurringEvents)]
    public void LoadTestPopup() => DebugController.Instance!.LoadFeatureTestPopup(RecurringEventID);

    [Option(RecurringEvents)]
    public void RemoveTestPopup() => DebugController.Instance!.RemoveRecurringEventDebugOption(RecurringEventID);

    [Option(RecurringEvents)]
    public void FinishRecurringEventSetEndTimeNow() => RecurringEventCheats.SetEventTime(RecurringEventID, EventPhase.End);
}

public sealed partial class DebugController
{
    /// <summary>The settings of whoever works on the game's content.</summary>
    public static EditorEntity GetEditorEntity() =>
        Store.GetString(JsonUtils.KeyEditorEntity) is { Length: > 0 } text ? JsonUtils.Deserialize<EditorEntity>(text) ?? new() : new();

    /// <summary>
    /// Stores the JSON under the key that GetEditorEntity reads, so the two must keep using the
    /// same one.
    /// </summary>
    internal static void SaveEditorEntity(EditorEntity settings) =>
        DataSaveWrapper.SaveString(JsonUtils.KeyEditorEntity, JsonUtils.ForceSerializeToJson(settings));
}

public sealed class EditorEntity
{
    public bool UseRecurringEventForceJson;
}
