namespace VevazAzovaz.RemoteConfig;

/// <summary>The chain of free and paid offers; it is off while either list is absent.</summary>
public class BalanceEndlessConfigModel : RemoteRecord<BalanceEndlessConfigModel>
{
    protected override string Resource => "default_endless_config";

    public bool ResetStepAtInit;
    public int StartLevel;
    public long StartTimeMs;
    public long DurationMs;
    public List<EndlessTreasureOfferData>? EndlessOfferDataList;
    public List<EndlessTreasureOfferData>? DaduvOfferDataList;
}

/// <summary>One step of the offer chain, or one reward of the season pass.</summary>
public class EndlessTreasureOfferData
{
    public int Id;
    public List<EndlessTreasureItem> Items = [];
    public List<EndlessTreasureBooster> Boosters = [];
    public EndlessTreasureUnlimitedEnergy? UnlimitedEnergy;

    /// <summary>"FREE", or the number of a store package.</summary>
    public string ProductId = "";

    /// <summary>Which chest stands for the whole reward; -1 for none. 0 is the first chest.</summary>
    public int ChestSpriteIndex = -1;

    public IEnumerable<IReward> ToRewards() =>
        [
            .. (Items ?? []).Select(item => item.ToReward()),
            .. (Boosters ?? []).Select(booster => new GameBoosterReward { Id = booster.Id, Quantity = booster.Quantity }),
            .. UnlimitedEnergy is { Level: > 0 } energy ? [new GameUnlimitedEnergyReward { Level = energy.Level }] : Array.Empty<IReward>(),
        ];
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

    public IReward ToReward() =>
        (CollectableType)SetId is CollectableType.Energy or CollectableType.Gem or CollectableType.Coin && !ForceAsItem
            ? new GameCollectableReward { Id = SetId, Quantity = Quantity }
            : new GameItemReward { SetIDLevel = $"{SetId}_{Level}", Quantity = Math.Max(Quantity, 1) };
}

/// <summary>Boosters of a step.</summary>
public class EndlessTreasureBooster
{
    public int Id;
    public int Quantity = 1;
    public int Sorting;
    public bool Chest;
}

/// <summary>Unlimited energy of a step; the level selects the duration.</summary>
public class EndlessTreasureUnlimitedEnergy
{
    public int Sorting;
    public int Level;
}
