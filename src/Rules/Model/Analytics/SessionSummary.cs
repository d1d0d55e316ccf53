/*
 * Collects counts of merges, spawns, inventory use, removals, undos, ad results and full boards,
 * and formats them as short texts. Most counts are plain fields, but those of full boards are
 * nested: SlotCounters has an entry for each BoardKind, and each entry has one counter for the
 * board and one for the inventory. CreateSessionSummary and AddTimesBoardOrInventoryWasFull add
 * missing entries before they are needed. The texts carry no names for most values, so their order
 * gives the numbers their meaning and must stay fixed.
 */
namespace RibbonRoom;

/// <summary>Counts what the player did since the last report. The spawn counters count energy, not taps.</summary>
public class SessionSummary
{
    /// <summary>
    /// The key in saves differs from the field's name. Changing it would lose the count in existing
    /// saves.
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
    public List<FullBoardAndInventoryCounters> SlotCounters = null!;

    /// <summary>
    /// True if the counters started at 0 with this summary. False in saves of older versions, which never reset the counters.
    /// </summary>
    public bool IsOfOneRun;

    /// <summary>
    /// Sets IsOfOneRun here and not in the field's initializer, which would also mark loaded saves
    /// that lack the value.
    /// </summary>
    public static SessionSummary CreateSessionSummary()
    {
        var summary = new SessionSummary { IsOfOneRun = true };
        AddMissingFullBoardAndInventoryCounters(summary);
        return summary;
    }

    /// <summary>
    /// Adds an entry for each BoardKind that the list lacks and leaves existing counts alone, so it
    /// can be called repeatedly. A null summary is ignored.
    /// </summary>
    public static void AddMissingFullBoardAndInventoryCounters(SessionSummary? sessionSummary)
    {
        if (sessionSummary == null)
            return;
        var counters = sessionSummary.SlotCounters ??= [];
        foreach (var type in Enum.GetValues<FullBoardAndInventoryCounters.BoardKind>())
            if (!counters.Exists(counter => counter.BoardTypeTag == type))
                counters.Add(new FullBoardAndInventoryCounters(type));
    }

    public void IncrementTimesBoardOrInventoryWasFull(
        FullBoardAndInventoryCounters.BoardKind board,
        FullBoardOrInventoryCounter.BoardOrInventory boardOrInventory
    ) => AddTimesBoardOrInventoryWasFull(board, boardOrInventory, 1);

    public void AddTimesBoardOrInventoryWasFull(
        FullBoardAndInventoryCounters.BoardKind board,
        FullBoardOrInventoryCounter.BoardOrInventory boardOrInventory,
        int amount
    )
    {
        // A loaded summary may lack the list or some entries, and without this step the amount
        // would be lost.
        AddMissingFullBoardAndInventoryCounters(this);
        // If the entry has no counter of the requested kind, nothing is counted and no error is
        // raised.
        if (SlotCounters.Find(counter => counter.BoardTypeTag == board)?.FindCounter(boardOrInventory) is { } slot)
            slot.Count += amount;
    }

    public string GetMergeCountsText() => $"{BoardMerge},{EventMerge}";

    /// <summary>
    /// These numbers are amounts of energy, unlike the merge counts above, so the two texts can't
    /// be compared directly.
    /// </summary>
    public string GetSpawnCountsText() => $"{BoardSpawn},{EventSpawn}";

    public string GetStoredItemCountsText() => $"{BoardInv},{EventInv}";

    public string GetSaleAndUndoCountsText() => $"{BoardRemove},{EventRemove},{BoardUndo},{EventUndo}";

    public string GetAdLoadResultsText() => $"{InterstitialLoadSuccess},{InterstitialLoadFail},{RewardedLoadSuccess},{RewardedLoadFail}";

    public string GetAdShowResultsText() =>
        $"{InterstitialShowSuccess},{InterstitialShowNotReady},{RewardedShowSuccess},{RewardedShowNotReady}";

    /// <summary>
    /// Lists the counts in the order of SlotCounters. If the Main board was full 3 times, its
    /// inventory once and MFS never, the text is "boardfull_3_0_inventoryfull_1_0".
    /// </summary>
    public string GetTimesBoardOrInventoryWasFullText() =>
        $"boardfull{FormatTimesBoardOrInventoryWasFull(FullBoardOrInventoryCounter.BoardOrInventory.Board)}_inventoryfull{FormatTimesBoardOrInventoryWasFull(FullBoardOrInventoryCounter.BoardOrInventory.Inventory)}";

    /// <summary>
    /// A missing counter is written as 0 so that the later numbers keep their positions. A missing
    /// list gives an empty text.
    /// </summary>
    private string FormatTimesBoardOrInventoryWasFull(FullBoardOrInventoryCounter.BoardOrInventory boardOrInventory) =>
        string.Concat(SlotCounters?.Select(counter => $"_{counter.FindCounter(boardOrInventory)?.Count ?? 0}") ?? []);
}

/// <summary>Counts how often one board and its inventory were full.</summary>
public class FullBoardAndInventoryCounters(FullBoardAndInventoryCounters.BoardKind boardTypeTag)
{
    public BoardKind BoardTypeTag = boardTypeTag;
    /// <summary>
    /// A new object starts with both counters at 0, so FindCounter has a result for either kind.
    /// </summary>
    public List<FullBoardOrInventoryCounter> SlotFulls =
    [
        new() { SlotFullTypes = FullBoardOrInventoryCounter.BoardOrInventory.Board },
        new() { SlotFullTypes = FullBoardOrInventoryCounter.BoardOrInventory.Inventory },
    ];

    public enum BoardKind
    {
        /// <summary>All boards, including those of events.</summary>
        Main,

        /// <summary>Reports contain this counter, but the game never increases it.</summary>
        MFS,
    }

    /// <summary>
    /// Returns null if SlotFulls has no counter of this kind, which both callers handle.
    /// </summary>
    public FullBoardOrInventoryCounter? FindCounter(FullBoardOrInventoryCounter.BoardOrInventory boardOrInventory) =>
        SlotFulls.Find(slot => slot.SlotFullTypes == boardOrInventory);
}

/// <summary>Counts how often a board or an inventory was full.</summary>
public class FullBoardOrInventoryCounter
{
    public BoardOrInventory SlotFullTypes;
    public int Count;

    public enum BoardOrInventory
    {
        Board,
        Inventory,
    }
}
