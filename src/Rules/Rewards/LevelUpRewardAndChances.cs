namespace RibbonRoom;

/// <summary>The reward for completing a level.</summary>
public partial class LevelUpReward : IReward
{
    public int MaxCoinCount,
        MinCoinCount,
        MaxGemCount,
        MinGemCount,
        MaxEnergyCount,
        MinEnergyCount;
    public int UnlimitedEnergyLevel;
    public List<LevelUpItemReward> Rewards = [];
    public List<LevelUpBoosterReward> Boosters = [];

    public IEnumerable<RewardEntry> GetAllRewards()
    {
        var currencies = new[]
        {
            (CollectableType.Energy, MinEnergyCount, MaxEnergyCount),
            (CollectableType.Gem, MinGemCount, MaxGemCount),
            (CollectableType.Coin, MinCoinCount, MaxCoinCount),
        };
        foreach (var (currency, min, max) in currencies)
        {
            if (max > 0)
                yield return RewardEntry.CreateForCurrency((int)currency, max) with
                {
                    AmountText = min < max ? $"{NumberFormatter.Format(min)}-{NumberFormatter.Format(max)}" : NumberFormatter.Format(max),
                };
        }
        foreach (var item in Rewards ?? [])
            yield return RewardEntry.CreateForItem(item.ItemSet, item.ItemLevel, Math.Max(1, item.Amount));
        foreach (var booster in Boosters ?? [])
            yield return RewardEntry.CreateForBooster(booster.ID, booster.Amount);
        if (UnlimitedEnergyLevel > 0)
            yield return RewardEntry.CreateForUnlimitedEnergy(
                CurrentGame.MainBoardData.UnlimitedEnergyDurationByLevel.GetValueOrDefault(UnlimitedEnergyLevel) / 1000
            );
    }

    /// <summary>Sets the minimum of each random amount to its maximum, for a chest that is not random.</summary>
    public void SetRandomAmountsToMax() => (MinCoinCount, MinGemCount, MinEnergyCount) = (MaxCoinCount, MaxGemCount, MaxEnergyCount);

    /// <summary>Returns a copy with an additional item at the start. The original is shared and must not change.</summary>
    public LevelUpReward CopyWithExtraItem(LevelUpItemReward extraItem)
    {
        var copy = (LevelUpReward)MemberwiseClone();
        copy.Rewards = [extraItem, .. Rewards ?? []];
        return copy;
    }
}

/// <summary>Items that are granted during or at the end of a level.</summary>
public class LevelUpItemReward
{
    public int RequiredXP,
        ItemSet,
        ItemLevel,
        Amount = 1;
}

/// <summary>Boosters that are granted at the end of a level.</summary>
public class LevelUpBoosterReward
{
    public int ID,
        Amount = 1;
}

/// <summary>The chances for the contents of a level-up chest.</summary>
public partial class LevelUpChestChances
{
    public List<BoosterChance> BoosterChances = [];
    public List<BoosterAmountChance> BoosterAmountChances = [];
    public List<RewardSlotCountChance> SlotChancesDefault = [];
    public List<RewardSlotCountChance> SlotChancesHard = [];
    public List<RewardSlotCountChance> SlotChancesSuperHard = [];
    public List<RewardTypeChance> RewardTypeChances = [];
}

/// <summary>The kinds of reward that can fill a slot of a level-up chest.</summary>
public enum RewardType
{
    COIN,
    GEM,
    BOOSTER,
}

public record struct BoosterChance(int BoosterID, float Probability);

public record struct BoosterAmountChance(int Amount, float Probability);

public record struct RewardSlotCountChance(int SlotCount, float Probability);

public record struct RewardTypeChance(RewardType RewardType, float Probability);
