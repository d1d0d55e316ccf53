/*
 * Collects records of the items that went into an item, with their triggers. Combine adds both
 * histories to a new empty one, so neither source list changes. Records pass through Add, which
 * fills in missing triggers.
 */
namespace RibbonRoom;

/// <summary>The origin of all items that were merged into an item.</summary>
public class RewardHistoryEntity
{
    public List<RewardHistoryRecord> HistoryRecordList = null!;

    public static RewardHistoryEntity CreateEmpty() => new() { HistoryRecordList = [] };

    public static RewardHistoryEntity CreateFromRecord(RewardHistoryRecord record)
    {
        var history = CreateEmpty();
        history.Add(record);
        return history;
    }

    /// <summary>
    /// Either history may be null and then adds nothing; records of the first come before those of
    /// the second.
    /// </summary>
    public static RewardHistoryEntity Combine(RewardHistoryEntity? history1, RewardHistoryEntity? history2)
    {
        var history = CreateEmpty();
        history.Add(history1);
        history.Add(history2);
        return history;
    }

    public void Add(RewardHistoryRecord record) =>
        HistoryRecordList?.Add(
            string.IsNullOrEmpty(record.Trigger) ? RewardHistoryRecord.CreateWithUnknownReason(record.ItemInfo) : record
        );

    /// <summary>
    /// Don't pass a history to itself: ForEach throws when its list grows during the loop.
    /// </summary>
    public void Add(RewardHistoryEntity? other) => other?.HistoryRecordList?.ForEach(Add);
}

/// <summary>A number of items and where they came from.</summary>
public record struct RewardHistoryRecord(ItemInfo ItemInfo, int Amount, string Trigger)
{
    private const string UnknownReason = "ndf";

    public static RewardHistoryRecord CreateForOneItem(ItemInfo itemInfo, string trigger) => new(itemInfo, 1, trigger);

    public static RewardHistoryRecord CreateWithUnknownReason(ItemInfo itemInfo) => CreateForOneItem(itemInfo, UnknownReason);
}
