/*
 * Represents a won item by its set ID and level, together with a history of where it came from,
 * and ranks it for sorting. CompareTo calls GetRewardType on both items and compares the numeric
 * enum values. The type is not stored but worked out from the current player, board and item
 * chains on each call, so the order can change when they do.
 */
namespace RibbonRoom;

/// <summary>A won item that waits above the board until the player takes it.</summary>
public partial class WonItemEntity : IComparable<WonItemEntity>
{
    public int Level;
    public int SetID;
    public int FeatureID;
    public ItemOriginHistoryEntity? RewardHistoryEntity;

    public WonItemEntity() { }

    public WonItemEntity(int setID, int level) =>
        (SetID, Level, RewardHistoryEntity) = (setID, level, ItemOriginHistoryEntity.CreateEmpty());

    public WonItemEntity(int setID, int level, ItemOriginRecord historyRecord)
        : this(setID, level, 0, historyRecord) { }

    public WonItemEntity(int setID, int level, int featureID, ItemOriginRecord historyRecord) =>
        (SetID, Level, FeatureID, RewardHistoryEntity) = (setID, level, featureID, ItemOriginHistoryEntity.CreateFromRecord(historyRecord));

    /// <summary>The types of won items, in the order in which they are sorted.</summary>
    public enum RewardType
    {
        RegularItem,
        RegularSpawner,
        DailyChallengeItem,
        DailyChallengeSpawner,
        DiscoveryBox,
    }

    public static WonItemEntity CreateForPickBoxOption(ItemInfo itemInfo) => new(itemInfo.SetID, itemInfo.Level);

    /// <summary>
    /// Keeps an existing history. The parameterless constructor leaves it null, and such an item
    /// gets a record with the origin "update".
    /// </summary>
    public void AddOriginHistoryIfMissing() =>
        RewardHistoryEntity ??= ItemOriginHistoryEntity.CreateFromRecord(
            ItemOriginRecord.CreateForOneItem(new ItemInfo(SetID, Level), "update")
        );

    /// <summary>
    /// Two different items of the same type give 0, so 0 does not mean that they are the same item.
    /// </summary>
    public int CompareTo(WonItemEntity? other) =>
        other == null ? 1
        : ReferenceEquals(this, other) ? 0
        : ((int)GetRewardType()).CompareTo((int)other.GetRewardType());

    public RewardType GetRewardType()
    {
        if (ItemChainManager.GetSetIdInFirstChainVersion(SetID) == ItemSetIDs.Gifts || CurrentGame.Player is not { } player)
            return RewardType.RegularItem;
        var board = CurrentGame.MainBoardData;
        if (board.GetItemData(SetID, Level, skipWarning: true) is not { } data)
            return RewardType.RegularItem;
        // Tested before the spawner checks, so a discovery box keeps its own type even if it is
        // also a spawner.
        if (board.DiscoveryBoxIdList.Contains(SetID))
            return RewardType.DiscoveryBox;

        bool isSpawnerPart = data.IsNonChestSpawnerOrPartOfOne();
        if (WonItems.IsDailyChallengeItem(SetID))
            return isSpawnerPart ? RewardType.DailyChallengeSpawner : RewardType.DailyChallengeItem;
        // A spawner part that belongs to no chain and no special task set ranks as a regular item.
        bool isRegularSpawner =
            isSpawnerPart && (CurrentGame.ItemChains.FindChainOfItemSet(SetID) != null || board.IsSpecialTaskItemSet(SetID));
        return isRegularSpawner ? RewardType.RegularSpawner : RewardType.RegularItem;
    }
}
