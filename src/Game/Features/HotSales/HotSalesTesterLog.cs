namespace RibbonRoom;

/// <summary>
/// Logs how the items on sale were picked, for the testers' pages. Each entry has a code: the number of the step, then R for removed, E for
/// an exception or S for success.
/// </summary>
public sealed class HotSalesTesterLog : ITesterPageProvider
{
    private const int EntriesPerLine = 4,
        NoSlot = -1;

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
    private readonly List<string> _removedTasks = [],
        _removedItems = [];
    private int _slotId = NoSlot;

    public static HotSalesTesterLog Instance => _instance ??= new();

    /// <summary>The tasks that no slot considers.</summary>
    public string RemovedTasksText => $"\nRemove Tasks: \n{FormatList(_removedTasks)}";

    /// <summary>The items that were removed in the current step.</summary>
    public string RemovedItemsText => $"\nRemove Items: \n{FormatList(_removedItems)}";

    public static string FormatList(IEnumerable<string> entries) =>
        $"{{ {string.Join(",", entries.Select((entry, index) => index > 0 && index % EntriesPerLine == 0 ? "\n" + entry : entry))} }}";

    public IReadOnlyList<TesterLogEntry> GetLogEntries() => _entries;

    /// <summary>The page needs no updates, because the entries never change with time.</summary>
    public long GetSecondsUntilBotsMove() => 0;

    public void StartNewLog()
    {
        _entries.Clear();
        _removedTasks.Clear();
        _slotId = NoSlot;
    }

    public void StartSlotLog(int slot)
    {
        _slotId = slot;
        _removedItems.Clear();
    }

    public void LogRemovedTask(string code, BoardTaskItem? task) => _removedTasks.Add($"({task?.TaskNo}, {code})");

    public void LogRemovedItem(string code, ItemInfo item) => _removedItems.Add($"({item}, {code})");

    public void LogSelectedRequest(ItemInfo requestedItem)
    {
        LogPickerStep("3S", $"Selected Item: ({requestedItem})");
        _removedItems.Clear();
    }

    public void LogPickerStep(string code, string text) =>
        _entries.Add(new($"SlotID: {_slotId}\n[{code}]{PickerStepNames[code[0] - '1']}", text));

    public void LogSummary(IEnumerable<HotSalesSlot> shelf) =>
        _entries.Add(new("Summary", string.Concat(shelf.Select(slot => $"{slot}\n"))));
}
