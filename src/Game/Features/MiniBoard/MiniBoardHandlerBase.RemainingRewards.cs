namespace RibbonRoom;

// What is left when time has run out: presents, currencies and charges are worth something outside, and are paid.
public abstract partial class MiniBoardHandlerBase
{
    public override string GrantedRewardsReportName => $"feature_unclaimed_rewards_{Content.CodeName}";

    public override string GrantedRewardsExplanation => string.Join(' ', _rewardOriginTextKeys.Select(GetText));

    /// <summary>The texts that tell where the list of prizes comes from.</summary>
    private readonly List<string> _rewardOriginTextKeys = [];

    /// <summary>What the pieces that still wait are exchanged for; nothing below 1.</summary>
    protected abstract GameCollectableReward? GetRemainingItemsReward();

    /// <summary>One thing out of a crate that has so much left after it.</summary>
    public SpawnOutput? PickCrateItem(int crateSetID, int remainingCapacity)
    {
        if (MiniBoardEntity.PerishableSpawnerEntityList.Find(record => record.SetID == crateSetID) is not { } rules)
            return null;
        var drawn =
            rules.UseIndexedSpawn ? rules.PickItemByUseCount(remainingCapacity)
            : rules.NonProbabilistic ? rules.GetNextItemInOrder(remainingCapacity)
            : rules.PickRandomItem();
        return drawn != null && MiniBoardData.GetBoardItemData(ItemKeyParser.ParseItemInfo(drawn.SetIDLevel)) != null
            ? drawn
            : rules.SpawnedItems.Find(item => MiniBoardData.GetBoardItemData(ItemKeyParser.ParseItemInfo(item.SetIDLevel)) != null);
    }

    /// <summary>What everything that is left is worth outside of the board, thing by thing.</summary>
    public IEnumerable<IReward> GetUnclaimedRewards()
    {
        var record = MiniBoardEntity;
        return record
            .ActiveRewards.SelectMany(reward => GetRewardsForItem(reward.ToItemInfo(), reward.GameMainReward, reward.ItemEntity))
            .Concat(
                record
                    .MergedRewardsQueue.SelectMany(waiting => waiting.MergedRewards)
                    .SelectMany(reward => GetRewardsForItem(reward.ToItemInfo(), reward.GameMainReward, reward.ItemEntity))
            )
            .Concat(
                record
                    .MiniBoardAreaEntity.Positions.Select(position => position.Item)
                    .OfType<MiniBoardItemEntity>()
                    .SelectMany(item => GetRewardsForItem(item.ToItemInfo(), item.GameMainReward, item))
            );
    }

    private IEnumerable<IReward> GetRewardsForItem(ItemInfo kind, GameMainReward? present, MiniBoardItemEntity? item)
    {
        if (present != null)
            return [present];
        if (FindCurrencyReward(kind) is { } currency)
            return [currency];
        var isCrate = MiniBoardData.GetExactItemData(kind.SetID, kind.Level, skipWarning: true) is BoardItemPerishableSpawner;
        return isCrate && item != null ? PickRemainingCrateRewards(kind.SetID, item.CurrentCapacity) : [];
    }

    private GameCollectableReward? FindCurrencyReward(ItemInfo kind) =>
        MiniBoardData.IsCurrency(kind.SetID)
        && MiniBoardData.GetExactItemData(kind.SetID, kind.Level, skipWarning: true) is BoardItemCollectable piece
            ? new() { Id = kind.SetID, Quantity = piece.GetRewardAmount() }
            : null;

    private IEnumerable<IReward> PickRemainingCrateRewards(int crateSetID, float capacity)
    {
        while (capacity-- > 0)
        {
            if (PickCrateItem(crateSetID, (int)capacity) is not { } drawn)
                continue;
            if (drawn.Reward is { } present)
                yield return present;
            else if (FindCurrencyReward(ItemKeyParser.ParseItemInfo(drawn.SetIDLevel)) is { } currency)
                yield return currency;
        }
    }

    /// <summary>All is emptied and paid within one save, so that a crash can neither lose nor double it.</summary>
    protected override GrantedRewards GrantRemainingRewards()
    {
        // Crates are opened by chance: the list is made once, and just that is paid and shown.
        var unclaimed = GetUnclaimedRewards().GetValidEntries().MergeEqualEntries();
        var coins = GetRemainingItemsReward();
        var record = MiniBoardEntity;
        record.ActiveRewards = [];
        record.MergedRewardsQueue = new();
        record.MiniBoardAreaEntity.Positions.ForEach(position => position.Item = null);

        _rewardOriginTextKeys.Clear();
        if (unclaimed.Count > 0)
            _rewardOriginTextKeys.Add("key_unclaimed_popup_info");
        if (coins != null)
            _rewardOriginTextKeys.Add("key_currency_conversion_text");

        return GrantedRewards.Combine([
            unclaimed.GrantReward(Content.CodeName + "_unclaimedrewards"),
            coins.GrantReward(RecurringEventCurrencyConversionPopup.GetRewardReason(this)),
        ]);
    }
}
