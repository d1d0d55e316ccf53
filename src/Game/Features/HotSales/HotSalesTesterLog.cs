namespace RibbonRoom;

/// <summary>
/// Logs how the items on sale were picked, for the testers' pages. Each entry has a code: the number of the step, then R for removed, E for
/// an exception or S for success.
/// </summary>
public sealed class HotSalesTesterLog : IFeatureStateCountdown
{
    private const int MaxEntriesPerLine = 4,
        NoSlotId = -1;

    private static readonly string[] ItemPickerStepNames =
    [
        "Board Task Interval",
        "Value List",
        "Value List Next Item",
        "Catalogue Search",
        "Randomizer",
        "Slot Result",
    ];

    private static readonly PerGame<HotSalesTesterLog> CurrentInstance = new(static () => new());

    private readonly List<TesterLogEntry> _entries = [];
    private readonly List<string> _tasksIgnoredByItemPicker = [],
        _itemsRejectedByItemPicker = [];
    private int _loggedSlotId = NoSlotId;

    public static HotSalesTesterLog Instance => CurrentInstance.Value;

    /// <summary>The tasks that no slot considers.</summary>
    public string TasksIgnoredByItemPickerText => $"\nRemove Tasks: \n{FormatList(_tasksIgnoredByItemPicker)}";

    /// <summary>The items that were removed in the current step.</summary>
    public string ItemsRejectedByItemPickerText => $"\nRemove Items: \n{FormatList(_itemsRejectedByItemPicker)}";

    public static string FormatList(IEnumerable<string> entries) =>
        $"{{ {string.Join(",", entries.Select((entry, index) => index > 0 && index % MaxEntriesPerLine == 0 ? "\n" + entry : entry))} }}";

    public IReadOnlyList<TesterLogEntry> GetLogEntries() => _entries;

    /// <summary>The page needs no updates, because the entries never change with time.</summary>
    public long GetSecondsUntilFeatureStateChanges() => 0;

    public void StartNewLog()
    {
        _entries.Clear();
        _tasksIgnoredByItemPicker.Clear();
        _loggedSlotId = NoSlotId;
    }

    public void StartSlotLog(int slotId)
    {
        _loggedSlotId = slotId;
        _itemsRejectedByItemPicker.Clear();
    }

    public void LogTaskIgnoredByItemPicker(string reasonCode, CustomerTask? task) =>
        _tasksIgnoredByItemPicker.Add($"({task?.TaskNo}, {reasonCode})");

    public void LogItemRejectedByItemPicker(string reasonCode, ItemInfo item) => _itemsRejectedByItemPicker.Add($"({item}, {reasonCode})");

    public void LogRequestedItemSelection(ItemInfo requestedItem)
    {
        LogItemPickerStep("3S", $"Selected Item: ({requestedItem})");
        _itemsRejectedByItemPicker.Clear();
    }

    public void LogItemPickerStep(string stepCode, string text) =>
        _entries.Add(new($"SlotID: {_loggedSlotId}\n[{stepCode}]{ItemPickerStepNames[stepCode[0] - '1']}", text));

    public void LogSlotSummary(IEnumerable<HotSalesSlot> slots) =>
        _entries.Add(new("Summary", string.Concat(slots.Select(slot => $"{slot}\n"))));
}
