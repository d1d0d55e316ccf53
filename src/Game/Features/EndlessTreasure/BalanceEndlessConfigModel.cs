namespace RibbonRoom;

/// <summary>The chain of free and paid offers; it is off while either list is absent.</summary>
public class BalanceEndlessConfigModel : RemoteRecord<BalanceEndlessConfigModel>
{
    protected override string Resource => "default_endless_config";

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
    public IEnumerable<RewardEntry> Parts()
    {
        foreach (var item in (Items ?? []).Where(item => !item.Chest))
            yield return item.ToPrize();
        foreach (var booster in (Boosters ?? []).Where(booster => !booster.Chest))
            yield return booster.ToPrize();
        if (UnlimitedEnergy is { Level: > 0 } energy)
            yield return energy.ToPrize();
        List<RewardEntry> packed =
        [
            .. (Items ?? []).Where(item => item.Chest).Select(item => item.ToPrize()),
            .. (Boosters ?? []).Where(booster => booster.Chest).Select(booster => booster.ToPrize()),
        ];
        if (packed.Count > 0)
            yield return RewardEntry.Chest(ChestSpriteIndex, packed) with
            {
                Place = packed[0].Place,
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

    public RewardEntry ToPrize() =>
        (Enum.IsDefined((CollectableType)SetId) && !ForceAsItem ? RewardEntry.Currency(SetId, Quantity) : RewardEntry.Item(SetId, Level, Quantity)) with
        {
            Place = Sorting,
        };
}

/// <summary>Boosters of a step.</summary>
public class EndlessTreasureBooster
{
    public int Id;
    public int Quantity = 1;
    public int Sorting;
    public bool Chest;

    public RewardEntry ToPrize() => RewardEntry.Booster(Id, Quantity) with { Place = Sorting };
}

/// <summary>Unlimited energy of a step; the level selects the duration.</summary>
public class EndlessTreasureUnlimitedEnergy
{
    public int Sorting;
    public int Level;

    public RewardEntry ToPrize() =>
        RewardEntry.UnlimitedEnergy(CurrentGame.MainBoard.UnlimitedEnergyDurationByLevel.GetValueOrDefault(Level) / 1000) with
        {
            Place = Sorting,
        };
}
