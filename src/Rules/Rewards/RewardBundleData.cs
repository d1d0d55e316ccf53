namespace RibbonRoom;

/// <summary>One step of the trail, or one reward of the season pass.</summary>
public class RewardBundleData : IReward
{
    public int Id;
    public List<BundledItemReward> Items = [];
    public List<BundledBoosterReward> Boosters = [];
    public BundledUnlimitedEnergyReward? UnlimitedEnergy;

    /// <summary>"FREE" for a free step, or the id of the store package that pays for the step.</summary>
    public string ProductId = "";

    /// <summary>The index of the picture of the chest with the rewards, or -1 if there is no chest.</summary>
    public int ChestSpriteIndex = -1;

    /// <summary>Returns all rewards of the step. Those inside the chest are combined into a single entry.</summary>
    public IEnumerable<RewardEntry> GetAllRewards()
    {
        foreach (var item in (Items ?? []).Where(item => !item.Chest))
            yield return item.ToRewardEntry();
        foreach (var booster in (Boosters ?? []).Where(booster => !booster.Chest))
            yield return booster.ToRewardEntry();
        if (UnlimitedEnergy is { Level: > 0 } energy)
            yield return energy.ToRewardEntry();
        List<RewardEntry> chestContents =
        [
            .. (Items ?? []).Where(item => item.Chest).Select(item => item.ToRewardEntry()),
            .. (Boosters ?? []).Where(booster => booster.Chest).Select(booster => booster.ToRewardEntry()),
        ];
        if (chestContents.Count > 0)
            yield return RewardEntry.CreateForChest(ChestSpriteIndex, chestContents) with
            {
                SortOrder = chestContents[0].SortOrder,
            };
    }
}

/// <summary>An item or a currency as the reward of a step.</summary>
public class BundledItemReward
{
    public int SetId;
    public int Level;
    public int Quantity = 1;
    public int Sorting;
    public bool Chest;

    /// <summary>True if the set id is that of a board item. Otherwise, an id that also belongs to a currency means the currency.</summary>
    public bool ForceAsItem;

    public RewardEntry ToRewardEntry()
    {
        var isCurrency = Enum.IsDefined((CollectableType)SetId) && !ForceAsItem;
        var entry = isCurrency ? RewardEntry.CreateForCurrency(SetId, Quantity) : RewardEntry.CreateForItem(SetId, Level, Quantity);
        return entry with { SortOrder = Sorting };
    }
}

public class BundledBoosterReward
{
    public int Id;
    public int Quantity = 1;
    public int Sorting;
    public bool Chest;

    public RewardEntry ToRewardEntry() => RewardEntry.CreateForBooster(Id, Quantity) with { SortOrder = Sorting };
}

/// <summary>Unlimited energy as the reward of a step. The level selects the duration.</summary>
public class BundledUnlimitedEnergyReward
{
    public int Sorting;
    public int Level;

    public RewardEntry ToRewardEntry()
    {
        var durationMs = CurrentGame.MainBoardData.UnlimitedEnergyDurationByLevel.GetValueOrDefault(Level);
        return RewardEntry.CreateForUnlimitedEnergy(durationMs / 1000) with { SortOrder = Sorting };
    }
}
