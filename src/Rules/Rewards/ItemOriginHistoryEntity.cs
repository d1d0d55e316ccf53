/*
 * Keeps item origins as a flat list that only grows by appending. The factory methods start from
 * an empty list and pass records through Add, which replaces a missing trigger with the unknown
 * reason, so copies and merges are normalized too.
 */
namespace RibbonRoom;

/// <summary>Where an item came from. For a merged item, this lists the origins of all items that were merged into it.</summary>
public class ItemOriginHistoryEntity
{
    /// <summary>
    /// Null until a factory method or other code sets it; until then, adding to this history does
    /// nothing.
    /// </summary>
    public List<ItemOriginRecord> HistoryRecordList = null!;

    public static ItemOriginHistoryEntity CreateEmpty() => new() { HistoryRecordList = [] };

    public static ItemOriginHistoryEntity CreateFromRecord(ItemOriginRecord record)
    {
        var history = CreateEmpty();
        history.Add(record);
        return history;
    }

    public static ItemOriginHistoryEntity CopyOrCreateEmpty(ItemOriginHistoryEntity? history)
    {
        var copy = CreateEmpty();
        copy.Add(history);
        return copy;
    }

    /// <summary>
    /// Leaves both inputs unchanged and doesn't add up equal records: 2 and 3 records give 5.
    /// </summary>
    public static ItemOriginHistoryEntity CombineHistories(ItemOriginHistoryEntity? history1, ItemOriginHistoryEntity? history2)
    {
        var history = CopyOrCreateEmpty(history1);
        history.Add(history2);
        return history;
    }

    public void Add(ItemOriginRecord record) =>
        HistoryRecordList?.Add(string.IsNullOrEmpty(record.Trigger) ? ItemOriginRecord.CreateWithUnknownReason(record.ItemInfo) : record);

    /// <summary>
    /// Don't pass a non-empty history to itself: List.ForEach throws if its list grows during the
    /// loop.
    /// </summary>
    public void Add(ItemOriginHistoryEntity? other) => other?.HistoryRecordList?.ForEach(Add);
}

/// <summary>A number of items and where they came from.</summary>
public record struct ItemOriginRecord(ItemInfo ItemInfo, int Amount, string Trigger)
{
    private const string UnknownReason = "ndf";

    public static ItemOriginRecord CreateForOneItem(ItemInfo itemInfo, string reason) => new(itemInfo, 1, reason);

    public static ItemOriginRecord CreateWithUnknownReason(ItemInfo itemInfo) => CreateForOneItem(itemInfo, UnknownReason);
}
