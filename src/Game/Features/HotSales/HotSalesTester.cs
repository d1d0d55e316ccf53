namespace RibbonRoom;

/// <summary>
/// Writes down how the latest shelf came about, for the testers' pages. Each decision has a code: the step, then R for removed, E for an exception
/// and S for success.
/// </summary>
public sealed class HotSalesTester : ITesterPageProvider
{
    private const int EntriesInARow = 4,
        NoSlot = -1;

    private static readonly string[] Steps =
    [
        "Board Task Interval",
        "Value List",
        "Value List Next Item",
        "Catalogue Search",
        "Randomizer",
        "Slot Result",
    ];

    private static HotSalesTester? _instance;

    private readonly List<TesterLogEntry> _log = [];
    private readonly List<string> _removedTasks = [],
        _removedItems = [];
    private int _slot = NoSlot;

    public static HotSalesTester Instance => _instance ??= new();

    /// <summary>Those that no slot helps with.</summary>
    public string RemovedTasks => $"\nRemove Tasks: \n{List(_removedTasks)}";

    /// <summary>Those of the step under way.</summary>
    public string RemovedItems => $"\nRemove Items: \n{List(_removedItems)}";

    public static string List(IEnumerable<string> entries) =>
        $"{{ {string.Join(",", entries.Select((entry, index) => index > 0 && index % EntriesInARow == 0 ? "\n" + entry : entry))} }}";

    public IReadOnlyList<TesterLogEntry> GetMemoryItems() => _log;

    /// <summary>Nothing on these pages runs out.</summary>
    public long GetRemainingTime() => 0;

    public void Start()
    {
        _log.Clear();
        _removedTasks.Clear();
        _slot = NoSlot;
    }

    public void StartSlot(int slot)
    {
        _slot = slot;
        _removedItems.Clear();
    }

    public void RemoveTask(string code, BoardTaskItem? task) => _removedTasks.Add($"({task?.TaskNo}, {code})");

    public void Remove(string code, ItemInfo item) => _removedItems.Add($"({item}, {code})");

    public void Select(ItemInfo wish)
    {
        Note("3S", $"Selected Item: ({wish})");
        _removedItems.Clear();
    }

    public void Note(string code, string text) => _log.Add(new($"SlotID: {_slot}\n[{code}]{Steps[code[0] - '1']}", text));

    public void Summarise(IEnumerable<HotSalesSlot> shelf) => _log.Add(new("Summary", string.Concat(shelf.Select(slot => $"{slot}\n"))));
}
