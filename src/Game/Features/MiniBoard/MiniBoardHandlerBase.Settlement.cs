namespace RibbonRoom;

// What is left when time has run out: presents, currencies and charges are worth something outside, and are paid.
public abstract partial class MiniBoardHandlerBase
{
    public override string ClaimableRewardsName => $"feature_unclaimed_rewards_{Content.CodeName}";

    public override string ClaimableRewardsText => string.Join(' ', _origins.Select(Text));

    /// <summary>The texts that tell where the list of prizes comes from.</summary>
    private readonly List<string> _origins = [];

    /// <summary>What the pieces that still wait are exchanged for; nothing below 1.</summary>
    protected abstract GameCollectableReward? GetCurrencyConversionCollectableReward();

    /// <summary>One thing out of a crate that has so much left after it.</summary>
    public Output? DrawFrom(int crateSetID, int left)
    {
        if (MiniBoardEntity.PerishableSpawnerEntityList.Find(record => record.SetID == crateSetID) is not { } rules)
            return null;
        var drawn =
            rules.UseIndexedSpawn ? rules.GetIndexedSpawnedItem(left)
            : rules.NonProbabilistic ? rules.GetNonProbabilisticItem(left)
            : rules.GetRandomItem();
        return drawn != null && MiniBoardData.GetBoardItemData(StringUtils.ParseSetIDAndLevelItemInfo(drawn.SetIDLevel)) != null
            ? drawn
            : rules.SpawnedItems.Find(item =>
                MiniBoardData.GetBoardItemData(StringUtils.ParseSetIDAndLevelItemInfo(item.SetIDLevel)) != null
            );
    }

    /// <summary>What everything that is left is worth outside of the board, thing by thing.</summary>
    public IEnumerable<IReward> GetUnclaimedRewardList()
    {
        var record = MiniBoardEntity;
        return record
            .ActiveRewards.SelectMany(reward => WorthOf(reward.Kind(), reward.GameMainReward, reward.ItemEntity))
            .Concat(
                record
                    .MergedRewardsQueue.SelectMany(waiting => waiting.MergedRewards)
                    .SelectMany(reward => WorthOf(reward.Kind(), reward.GameMainReward, reward.ItemEntity))
            )
            .Concat(
                record
                    .MiniBoardAreaEntity.Positions.Select(position => position.Item)
                    .OfType<MiniBoardItemEntity>()
                    .SelectMany(item => WorthOf(item.ToItemInfo(), item.GameMainReward, item))
            );
    }

    private IEnumerable<IReward> WorthOf(ItemInfo kind, GameMainReward? present, MiniBoardItemEntity? item)
    {
        if (present != null)
            return [present];
        if (CurrencyOf(kind) is { } currency)
            return [currency];
        var isCrate = MiniBoardData.GetExactItemData(kind.SetID, kind.Level, skipWarning: true) is BoardItemPerishableSpawner;
        return isCrate && item != null ? ChargesOf(kind.SetID, item.CurrentCapacity) : [];
    }

    private GameCollectableReward? CurrencyOf(ItemInfo kind) =>
        MiniBoardData.IsCurrency(kind.SetID)
        && MiniBoardData.GetExactItemData(kind.SetID, kind.Level, skipWarning: true) is BoardItemCollectable piece
            ? new() { Id = kind.SetID, Quantity = piece.RewardAmount() }
            : null;

    private IEnumerable<IReward> ChargesOf(int crateSetID, float capacity)
    {
        while (capacity-- > 0)
        {
            if (DrawFrom(crateSetID, (int)capacity) is not { } drawn)
                continue;
            if (drawn.Reward is { } present)
                yield return present;
            else if (CurrencyOf(StringUtils.ParseSetIDAndLevelItemInfo(drawn.SetIDLevel)) is { } currency)
                yield return currency;
        }
    }

    /// <summary>All is emptied and paid within one save, so that a crash can neither lose nor double it.</summary>
    protected override GrantedRewards PayPrizes()
    {
        // Crates are opened by chance: the list is made once, and just that is paid and shown.
        var unclaimed = GetUnclaimedRewardList().Read().AddUp();
        var coins = GetCurrencyConversionCollectableReward();
        var record = MiniBoardEntity;
        record.ActiveRewards = [];
        record.MergedRewardsQueue = new();
        record.MiniBoardAreaEntity.Positions.ForEach(position => position.Item = null);

        _origins.Clear();
        if (unclaimed.Count > 0)
            _origins.Add("key_unclaimed_popup_info");
        if (coins != null)
            _origins.Add("key_currency_conversion_text");

        return GrantedRewards.Join([
            unclaimed.Pay(Content.CodeName + "_unclaimedrewards"),
            coins.Pay(RecurringEventCurrencyConversionPopup.GetTrigger(this)),
        ]);
    }
}
