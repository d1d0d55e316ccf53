// Debug options for any recurring event, selected by its id. An id of 0 selects the first active event.
public sealed partial class DebugOptions
{
    private const string RecurringEventMenuGroup = "33-RecurringEvent";

    /// <summary>
    /// The cheats look up id 0 anew on each call, so two presses can reach different events if
    /// another one has become active.
    /// </summary>
    [Option(RecurringEventMenuGroup)]
    public int RecurringEventID { get; set; }

    [Option(RecurringEventMenuGroup)]
    public int RecurringEventProgressAddition { get; set; }

    /// <summary>
    /// Counts from 1. The initial 0 is refused by SetEventStep, so a value must be entered first.
    /// </summary>
    [Option(RecurringEventMenuGroup)]
    public int Step { get; set; }

    /// <summary>The id of the item set, or 0 for the event's own set.</summary>
    [Option(RecurringEventMenuGroup)]
    public int REItemSet { get; set; }

    [Option(RecurringEventMenuGroup)]
    public int REItemLevel { get; set; } = 1;

    /// <summary>
    /// Has no field of its own: each read and write goes to the key-value store, so the choice
    /// outlives the restarts that other options cause.
    /// </summary>
    [Option("52 - DP Editor Entity")]
    public bool UseRecurringEventForceJson
    {
        get => DebugPanelController.LoadRecurringEventDebugSettings().UseRecurringEventForceJson;
        // Replaces the whole saved settings object. A second setting would need to be loaded and
        // kept here, or this line would reset it.
        set => DebugPanelController.SaveRecurringEventDebugSettings(new() { UseRecurringEventForceJson = value });
    }

    [Option(RecurringEventMenuGroup)]
    public void ResetRecurringEventAndCompleteTutorial()
    {
        ResetRecurringEvent();
        CompleteTutorialStepRange();
    }

    /// <summary>
    /// Restarts the app because ForgetEvent is marked with NeedsRestart, as is SetEventStep below.
    /// </summary>
    [Option(RecurringEventMenuGroup)]
    public void ResetRecurringEvent() => RunCheatAndRestartApp(() => RecurringEventCheats.ForgetEvent(RecurringEventID));

    [Option(RecurringEventMenuGroup)]
    public void AddRecurringEvent() => RecurringEventCheats.AddEventPoints(RecurringEventID, RecurringEventProgressAddition);

    [Option(RecurringEventMenuGroup)]
    public void SetStep() => RunCheatAndRestartApp(() => RecurringEventCheats.SetEventStep(RecurringEventID, Step));

    [Option(RecurringEventMenuGroup)]
    public void SpawnCurrency()
    {
        // A set that is entered here is used without any event lookup. With 0, the lookup throws
        // if there is no event or it has no items.
        var set = REItemSet != 0 ? REItemSet : RecurringEventCheats.GetFirstItemSetId(RecurringEventID);
        BoardCheats.SpawnExactItem(new(set, REItemLevel));
    }

    [Option(RecurringEventMenuGroup)]
    public void LoadTestPopup() => DebugPanelController.Instance!.AddOptionToOpenFeatureStatePopup(RecurringEventID);

    [Option(RecurringEventMenuGroup)]
    public void RemoveTestPopup() => DebugPanelController.Instance!.RemoveOptionToOpenFeatureStatePopup(RecurringEventID);

    /// <summary>
    /// Works without a restart, after which the calendar would set the old times again. The event
    /// must have a save.
    /// </summary>
    [Option(RecurringEventMenuGroup)]
    public void FinishRecurringEventSetEndTimeNow() => RecurringEventCheats.SetEventTime(RecurringEventID, EventPhase.End);
}

public sealed partial class DebugPanelController
{
    private const string RecurringEventDebugSettingsKey = "zq_developer_editor_entity";

    /// <summary>
    /// Never returns null: a missing or empty text and a JSON null all give default settings.
    /// </summary>
    public static RecurringEventDebugSettings LoadRecurringEventDebugSettings() =>
        KeyValueStore.GetString(RecurringEventDebugSettingsKey) is { Length: > 0 } text
            ? JsonUtils.Deserialize<RecurringEventDebugSettings>(text) ?? new()
            : new();

    internal static void SaveRecurringEventDebugSettings(RecurringEventDebugSettings settings) =>
        KeyValueStoreWriter.SaveString(RecurringEventDebugSettingsKey, JsonUtils.SerializeWithRetries(settings));
}

public sealed class RecurringEventDebugSettings
{
    /// <summary>
    /// False until a setting has been saved, because the loader then returns a new object.
    /// </summary>
    public bool UseRecurringEventForceJson;
}
