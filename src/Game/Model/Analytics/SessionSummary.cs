/*
 * Collects counters of merges, spawns, inventory use, sales, undos and ads, and formats them as
 * compact texts. The simple counters are plain fields, whereas full boards and inventories are
 * counted in a nested list: one entry per board, each with one slot for the board and one for its
 * inventory. AddMissingTimesFullCounters completes that list, both on creation and before each
 * addition, so a summary with a missing or partial list can still count.
 */
namespace RibbonRoom;

/// <summary>Counts what the player did since the last report. The spawn counters count energy, not taps.</summary>
public class SessionSummary
{
    /// <summary>
    /// The JSON key is fixed apart from the field's name: the field can be renamed freely, but
    /// changing the key would lose the count in existing saves.
    /// </summary>
    [JsonProperty("EventDezov")]
    public int EventMerge;

    [JsonProperty("BoardDezov")]
    public int BoardMerge;
    public int EventSpawn,
        BoardSpawn,
        EventInv,
        BoardInv,
        EventRemove,
        BoardRemove,
        EventUndo,
        BoardUndo;
    public int InterstitialLoadSuccess,
        InterstitialLoadFail,
        RewardedLoadSuccess,
        RewardedLoadFail;
    public int InterstitialShowSuccess,
        InterstitialShowNotReady,
        RewardedShowSuccess,
        RewardedShowNotReady;
    public List<TimesBoardOrInventoryWasFull> SlotCounters = null!;

    /// <summary>
    /// True if the counters started at 0 with this summary. False in saves of older versions, which never reset the counters.
    /// </summary>
    public bool IsOfOneRun;

    public static SessionSummary CreateSessionSummary()
    {
        // Only this path sets the flag; a summary read from JSON without it keeps the default,
        // false.
        var summary = new SessionSummary { IsOfOneRun = true };
        AddMissingTimesFullCounters(summary);
        return summary;
    }

    public static void AddMissingTimesFullCounters(SessionSummary? sessionSummary)
    {
        if (sessionSummary == null)
            return;
        var counters = sessionSummary.SlotCounters ??= [];
        // Adds only the boards that have no entry yet, so existing counts survive and repeated
        // calls change nothing. A list holding just Main gains MFS at its end.
        foreach (var type in Enum.GetValues<TimesBoardOrInventoryWasFull.CountedBoard>())
            if (!counters.Exists(counter => counter.BoardTypeTag == type))
                counters.Add(new TimesBoardOrInventoryWasFull(type));
    }

    public void IncrementFullBoardOrInventoryCounter(
        TimesBoardOrInventoryWasFull.CountedBoard board,
        FullGridCounter.BoardOrInventory fullGridKind
    ) => AddToFullBoardOrInventoryCounter(board, fullGridKind, 1);

    public void AddToFullBoardOrInventoryCounter(
        TimesBoardOrInventoryWasFull.CountedBoard board,
        FullGridCounter.BoardOrInventory fullGridKind,
        int amount
    )
    {
        AddMissingTimesFullCounters(this);
        // Does nothing if the entry has no slot of this kind.
        if (SlotCounters.Find(counter => counter.BoardTypeTag == board)?.FindCounter(fullGridKind) is { } slot)
            slot.Count += amount;
    }

    /// <summary>
    /// In the paired texts the main board's number comes before the event's: 12 board merges and 3
    /// event merges give "12,3".
    /// </summary>
    public string GetMergeCountsText() => $"{BoardMerge},{EventMerge}";

    public string GetSpawnCountsText() => $"{BoardSpawn},{EventSpawn}";

    public string GetStoredItemCountsText() => $"{BoardInv},{EventInv}";

    public string GetSaleAndUndoCountsText() => $"{BoardRemove},{EventRemove},{BoardUndo},{EventUndo}";

    public string GetAdLoadResultsText() => $"{InterstitialLoadSuccess},{InterstitialLoadFail},{RewardedLoadSuccess},{RewardedLoadFail}";

    public string GetAdShowResultsText() =>
        $"{InterstitialShowSuccess},{InterstitialShowNotReady},{RewardedShowSuccess},{RewardedShowNotReady}";

    /// <summary>
    /// With Main full 3 times, its inventory once and MFS never, this gives
    /// "boardfull_3_0_inventoryfull_1_0".
    /// </summary>
    public string GetFullBoardAndInventoryCountsText() =>
        $"boardfull{FormatTimesBoardOrInventoryWasFull(FullGridCounter.BoardOrInventory.Board)}_inventoryfull{FormatTimesBoardOrInventoryWasFull(FullGridCounter.BoardOrInventory.Inventory)}";

    /// <summary>
    /// The numbers follow the order of SlotCounters and carry no board names, so that order decides
    /// which board a number belongs to. A missing slot prints 0, a null list nothing.
    /// </summary>
    private string FormatTimesBoardOrInventoryWasFull(FullGridCounter.BoardOrInventory kind) =>
        string.Concat(SlotCounters?.Select(counter => $"_{counter.FindCounter(kind)?.Count ?? 0}") ?? []);
}

/// <summary>Counts how often one board and its inventory were full.</summary>
public class TimesBoardOrInventoryWasFull(TimesBoardOrInventoryWasFull.CountedBoard boardTypeTag)
{
    public CountedBoard BoardTypeTag = boardTypeTag;
    public List<FullGridCounter> SlotFulls =
    [
        new() { SlotFullTypes = FullGridCounter.BoardOrInventory.Board },
        new() { SlotFullTypes = FullGridCounter.BoardOrInventory.Inventory },
    ];

    public enum CountedBoard
    {
        Main,
        MFS,
    }

    public FullGridCounter? FindCounter(FullGridCounter.BoardOrInventory kind) => SlotFulls.Find(slot => slot.SlotFullTypes == kind);
}

/// <summary>Counts how often a board or an inventory was full.</summary>
public class FullGridCounter
{
    public BoardOrInventory SlotFullTypes;
    public int Count;

    public enum BoardOrInventory
    {
        Board,
        Inventory,
    }
}
