namespace RibbonRoom;

/// <summary>The chain of free and paid offers; it is off while either list is absent.</summary>
public class EndlessTreasureConfig : RemoteConfig<EndlessTreasureConfig>
{
    protected override string ConfigName => "default_endless_config";

    public bool ResetStepAtInit;
    public int StartLevel;
    public long StartTimeMs;
    public long DurationMs;
    public List<EndlessTreasureOfferData>? EndlessOfferDataList;

    [JsonProperty("DaduvOfferDataList")]
    public List<EndlessTreasureOfferData>? FashionOfferDataList;
}

/// <summary>One step of the offer chain, or one reward of the season pass.</summary>
public class EndlessTreasureOfferData : IReward
{
    public int Id;
    public List<EndlessTreasureItem> Items = [];
    public List<EndlessTreasureBooster> Boosters = [];
    public EndlessTreasureUnlimitedEnergy? UnlimitedEnergy;

    /// <summary>"FREE", or the number of a store package.</summary>
    public string ProductId = "";

    /// <summary>Which chest stands for the whole reward; -1 for none. 0 is the first chest.</summary>
    public int ChestSpriteIndex = -1;

    /// <summary>What lies in the chest is one part.</summary>
    public IEnumerable<RewardEntry> GetUncheckedEntries()
    {
        foreach (var item in (Items ?? []).Where(item => !item.Chest))
            yield return item.ToRewardEntry();
        foreach (var booster in (Boosters ?? []).Where(booster => !booster.Chest))
            yield return booster.ToRewardEntry();
        if (UnlimitedEnergy is { Level: > 0 } energy)
            yield return energy.ToRewardEntry();
        List<RewardEntry> packed =
        [
            .. (Items ?? []).Where(item => item.Chest).Select(item => item.ToRewardEntry()),
            .. (Boosters ?? []).Where(booster => booster.Chest).Select(booster => booster.ToRewardEntry()),
        ];
        if (packed.Count > 0)
            yield return RewardEntry.CreateChest(ChestSpriteIndex, packed) with
            {
                SortOrder = packed[0].SortOrder,
            };
    }
}

/// <summary>Items or currency of a step.</summary>
public class EndlessTreasureItem
{
    public int SetId;
    public int Level;
    public int Quantity = 1;
    public int Sorting;
    public bool Chest;

    /// <summary>Granted as a board item even when the set is a currency.</summary>
    public bool ForceAsItem;

    public RewardEntry ToRewardEntry()
    {
        var isCurrency = Enum.IsDefined((CollectableType)SetId) && !ForceAsItem;
        var entry = isCurrency ? RewardEntry.CreateCurrency(SetId, Quantity) : RewardEntry.CreateItem(SetId, Level, Quantity);
        return entry with { SortOrder = Sorting };
    }
}

/// <summary>Boosters of a step.</summary>
public class EndlessTreasureBooster
{
    public int Id;
    public int Quantity = 1;
    public int Sorting;
    public bool Chest;

    public RewardEntry ToRewardEntry() => RewardEntry.CreateBooster(Id, Quantity) with { SortOrder = Sorting };
}

/// <summary>Unlimited energy of a step; the level selects the duration.</summary>
public class EndlessTreasureUnlimitedEnergy
{
    public int Sorting;
    public int Level;

    public RewardEntry ToRewardEntry()
    {
        var durationMs = CurrentGame.MainBoardData.UnlimitedEnergyDurationByLevel.GetValueOrDefault(Level);
        return RewardEntry.CreateUnlimitedEnergy(durationMs / 1000) with { SortOrder = Sorting };
    }
}
