namespace RibbonRoom;

/// <summary>What the player did since the last report. The spawn counters count spent energy, not taps.</summary>
public class SessionSummary
{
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
    public List<SlotFullCounter> SlotCounters = null!;

    /// <summary>False in saves from versions without these reports, where the counters were never reset.</summary>
    public bool IsOfOneRun;

    public static SessionSummary CreateSessionSummary()
    {
        var summary = new SessionSummary { IsOfOneRun = true };
        AddMissingCounters(summary);
        return summary;
    }

    public static void AddMissingCounters(SessionSummary? sessionSummary)
    {
        if (sessionSummary == null)
            return;
        var counters = sessionSummary.SlotCounters ??= [];
        foreach (var type in Enum.GetValues<SlotFullCounter.BoardType>())
            if (!counters.Exists(counter => counter.BoardTypeTag == type))
                counters.Add(new SlotFullCounter(type));
    }

    public void IncrementFullBoardOrInventoryCount(SlotFullCounter.BoardType boardType, SlotFull.SlotFullType slotFullType) =>
        AddFullBoardOrInventoryCount(boardType, slotFullType, 1);

    public void AddFullBoardOrInventoryCount(SlotFullCounter.BoardType boardType, SlotFull.SlotFullType slotFullType, int amount)
    {
        AddMissingCounters(this);
        if (SlotCounters.Find(counter => counter.BoardTypeTag == boardType)?.FindCounter(slotFullType) is { } slot)
            slot.Count += amount;
    }

    public string GetMergeCountsText() => $"{BoardMerge},{EventMerge}";

    public string GetSpawnCountsText() => $"{BoardSpawn},{EventSpawn}";

    public string GetInventoryCountsText() => $"{BoardInv},{EventInv}";

    public string GetRemovalCountsText() => $"{BoardRemove},{EventRemove},{BoardUndo},{EventUndo}";

    public string GetAdLoadResultsText() => $"{InterstitialLoadSuccess},{InterstitialLoadFail},{RewardedLoadSuccess},{RewardedLoadFail}";

    public string GetAdShowResultsText() =>
        $"{InterstitialShowSuccess},{InterstitialShowNotReady},{RewardedShowSuccess},{RewardedShowNotReady}";

    public string GetFullBoardAndInventoryCountsText() =>
        $"boardfull{GetSlotCountsText(SlotFull.SlotFullType.Board)}_inventoryfull{GetSlotCountsText(SlotFull.SlotFullType.Inventory)}";

    private string GetSlotCountsText(SlotFull.SlotFullType type) =>
        string.Concat(SlotCounters?.Select(counter => $"_{counter.FindCounter(type)?.Count ?? 0}") ?? []);
}

/// <summary>Counts how often one board and its inventory were full.</summary>
public class SlotFullCounter(SlotFullCounter.BoardType boardTypeTag)
{
    public BoardType BoardTypeTag = boardTypeTag;
    public List<SlotFull> SlotFulls =
    [
        new() { SlotFullTypes = SlotFull.SlotFullType.Board },
        new() { SlotFullTypes = SlotFull.SlotFullType.Inventory },
    ];

    public enum BoardType
    {
        Main,
        MFS,
    }

    public SlotFull? FindCounter(SlotFull.SlotFullType type) => SlotFulls.Find(slot => slot.SlotFullTypes == type);
}

/// <summary>Counts how often a board or an inventory was full.</summary>
public class SlotFull
{
    public SlotFullType SlotFullTypes;
    public int Count;

    public enum SlotFullType
    {
        Board,
        Inventory,
    }
}
