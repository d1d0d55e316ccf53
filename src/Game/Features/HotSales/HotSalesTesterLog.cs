namespace RibbonRoom;

/// <summary>
/// Logs how the items on sale were picked, for the testers' pages. Each entry has a code: the number of the step, then R for removed, E for
/// an exception or S for success.
/// </summary>
public sealed class HotSalesTesterLog : IFeatureUpdateCountdown
{
    private const int MaxEntriesPerLine = 4,
        NoSlotId = -1;

    private static readonly string[] PickerStepNames =
    [
        "Board Task Interval",
        "Value List",
        "Value List Next Item",
        "Catalogue Search",
        "Randomizer",
        "Slot Result",
    ];

    private static HotSalesTesterLog? _instance;

    private readonly List<TesterLogEntry> _entries = [];
    private readonly List<string> _excludedTasks = [],
        _excludedItems = [];
    private int _loggedSlotId = NoSlotId;

    public static HotSalesTesterLog Instance => _instance ??= new();

    /// <summary>The tasks that no slot considers.</summary>
    public string ExcludedTasksText => $"\nRemove Tasks: \n{FormatList(_excludedTasks)}";

    /// <summary>The items that were removed in the current step.</summary>
    public string ExcludedItemsText => $"\nRemove Items: \n{FormatList(_excludedItems)}";

    public static string FormatList(IEnumerable<string> entries) =>
        $"{{ {string.Join(",", entries.Select((entry, index) => index > 0 && index % MaxEntriesPerLine == 0 ? "\n" + entry : entry))} }}";

    public IReadOnlyList<TesterLogEntry> GetLogEntries() => _entries;

    /// <summary>The page needs no updates, because the entries never change with time.</summary>
    public long GetSecondsUntilUpdate() => 0;

    public void StartNewLog()
    {
        _entries.Clear();
        _excludedTasks.Clear();
        _loggedSlotId = NoSlotId;
    }

    public void StartSlotLog(int slotId)
    {
        _loggedSlotId = slotId;
        _excludedItems.Clear();
    }

    public void LogExcludedTask(string reasonCode, CustomerTask? task) => _excludedTasks.Add($"({task?.TaskNo}, {reasonCode})");

    public void LogExcludedItem(string reasonCode, ItemInfo item) => _excludedItems.Add($"({item}, {reasonCode})");

    public void LogSelectedRequestedItem(ItemInfo requestedItem)
    {
        LogPickerStep("3S", $"Selected Item: ({requestedItem})");
        _excludedItems.Clear();
    }

    public void LogPickerStep(string stepCode, string text) =>
        _entries.Add(new($"SlotID: {_loggedSlotId}\n[{stepCode}]{PickerStepNames[stepCode[0] - '1']}", text));

    public void LogSlotSummary(IEnumerable<HotSalesSlot> slots) =>
        _entries.Add(new("Summary", string.Concat(slots.Select(slot => $"{slot}\n"))));
}
