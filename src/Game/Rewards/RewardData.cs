/*
 * Ranks the rewards of a batch so that sorting the entries gives the order in which they are
 * handled. The static factories fill an entry and derive its Tier and SortingOrder from the kind
 * of thing, looking it up through Find where a board decides. CompareTo then reads Tier first and
 * SortingOrder second, so a gem at (1, 3) still precedes a booster at (2, 1). Fields stay
 * writable, and changing one that CompareTo reads after sorting leaves the batch out of order.
 */
namespace RibbonRoom;

/// <summary>One reward of a batch that flies to the counters: currencies first, then items and boosters, discoveries last.</summary>
public class RewardData : IComparable<RewardData>
{
    private const int CurrencyTier = 1,
        ItemTier = 2,
        UnlimitedEnergyTier = 3,
        DiscoveryTier = 5;

    public int Tier;
    public int SortingOrder;
    public int Id;
    public int Level;
    public int Count;
    public bool UnlimitedEnergy;
    public bool Last;
    public bool ForceAsItem;

    public RewardData() { }

    /// <summary>
    /// Ranks at (3, 1), behind items and boosters and ahead of discoveries; Id, Level and Count
    /// stay 0.
    /// </summary>
    public RewardData(bool unlimitedEnergy) => (UnlimitedEnergy, Tier, SortingOrder) = (unlimitedEnergy, UnlimitedEnergyTier, 1);

    public static RewardData GetItemRewardData(
        BoardData boardData,
        int id,
        int level,
        int count,
        bool last = false,
        bool forceAsItem = false
    )
    {
        var reward = new RewardData
        {
            Id = id,
            Level = level,
            Count = count,
            Last = last,
            ForceAsItem = forceAsItem,
        };
        // Null if any link is missing, and then nothing counts as a discovery. The list is tested
        // before the kind of item, so even a currency found in it gets tier 5.
        var discoveries = Live.Balance.BalanceLevelRewardConfig?.DiscoveryBoxConfig?.DiscoveryRewardListGetter;
        var (board, data) = Find(boardData, id, level);
        (reward.Tier, reward.SortingOrder) = data switch
        {
            _ when discoveries?.Exists(entry => entry.ItemSetID == id) == true => (DiscoveryTier, 1),
            BoardItemCollectable when !forceAsItem => (CurrencyTier, CurrencyOrder(board, id)),
            _ when id == ItemSetIDs.GemPouch => (ItemTier, 3),
            _ when id == ItemSetIDs.PiggyBank => (ItemTier, 4),
            BoardItemPerishableSpawner => (ItemTier, 5),
            _ => (ItemTier, 2),
        };
        if (last)
            LogManager.LogDebug($"RewardData last item:  {id} {level}");
        return reward;
    }

    public static RewardData GetCollectableRewardData(BoardData boardData, int id, int count, bool last = false)
    {
        var reward = new RewardData
        {
            Id = id,
            Level = 1,
            Count = count,
            Last = last,
        };
        // Find hands back the board that knew the id, because CurrencyOrder must compare with that
        // board's own currency numbers.
        if (Find(boardData, id, reward.Level) is (var board, BoardItemCollectable))
            (reward.Tier, reward.SortingOrder) = (CurrencyTier, CurrencyOrder(board, id));
        if (last)
            LogManager.LogDebug($"RewardData last collectable:  {id} {reward.Level}");
        return reward;
    }

    public static RewardData GetBoosterRewardData(int id, int count, bool last = false)
    {
        if (last)
            LogManager.LogDebug($"RewardData last booster:  {id} ");
        return new RewardData
        {
            Id = id,
            Count = count,
            Tier = ItemTier,
            SortingOrder = 1,
            Last = last,
        };
    }

    /// <summary>
    /// False sorts before true, so Last moves an entry only behind those of equal Tier and
    /// SortingOrder. Level and Count are not compared: two levels of one item can tie.
    /// </summary>
    public int CompareTo(RewardData? other) =>
        other == null ? 1 : (Tier, SortingOrder, Last, Id).CompareTo((other.Tier, other.SortingOrder, other.Last, other.Id));

    /// <summary>
    /// The given board wins, and the main board is asked only when it lacks the item. The first
    /// miss is expected, hence skipWarning.
    /// </summary>
    private static (BoardData, BoardItemData?) Find(BoardData boardData, int id, int level) =>
        boardData.GetBoardItemData(id, level, skipWarning: true) is { } own
            ? (boardData, own)
            : (Live.MainBoard, Live.MainBoard.GetBoardItemData(id, level));

    private static int CurrencyOrder(BoardData board, int id) =>
        id == board.EnergySetID ? 1
        : id == board.GemSetID ? 3
        : id == board.CoinSetID ? 2
        : 4;
}
