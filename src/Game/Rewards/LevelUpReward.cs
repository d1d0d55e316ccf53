namespace RibbonRoom;

/// <summary>What completing a level pays.</summary>
public partial class LevelUpReward : IReward
{
    public int MaxCoinCount,
        MinCoinCount,
        MaxGemCount,
        MinGemCount,
        MaxEnergyCount,
        MinEnergyCount;
    public int UnlimitedEnergyLevel;
    public List<RegularReward> Rewards = [];
    public List<LevelBoosterReward> Boosters = [];

    public IEnumerable<RewardEntry> GetUncheckedEntries()
    {
        foreach (
            var (currency, min, max) in new[]
            {
                (CollectableType.Energy, MinEnergyCount, MaxEnergyCount),
                (CollectableType.Gem, MinGemCount, MaxGemCount),
                (CollectableType.Coin, MinCoinCount, MaxCoinCount),
            }
        )
            if (max > 0)
                yield return RewardEntry.CreateCurrency((int)currency, max) with
                {
                    Caption = min < max ? $"{min}-{max}" : $"{max}",
                };
        foreach (var item in Rewards ?? [])
            yield return RewardEntry.CreateItem(item.ItemSet, item.ItemLevel, Math.Max(1, item.Amount));
        foreach (var booster in Boosters ?? [])
            yield return RewardEntry.CreateBooster(booster.ID, booster.Amount);
        if (UnlimitedEnergyLevel > 0)
            yield return RewardEntry.CreateUnlimitedEnergy(
                CurrentGame.MainBoardData.UnlimitedEnergyDurationByLevel.GetValueOrDefault(UnlimitedEnergyLevel) / 1000
            );
    }

    /// <summary>For a chest that is not drawn.</summary>
    public void UseMaxAmounts() => (MinCoinCount, MinGemCount, MinEnergyCount) = (MaxCoinCount, MaxGemCount, MaxEnergyCount);

    /// <summary>A chest that holds one more item, in front. This one is shared, and stays as it is.</summary>
    public LevelUpReward CopyWithItem(RegularReward reward)
    {
        var copy = (LevelUpReward)MemberwiseClone();
        copy.Rewards = [reward, .. Rewards ?? []];
        return copy;
    }
}

/// <summary>Items paid in or at the end of a level.</summary>
public class RegularReward
{
    public int RequiredXP,
        ItemSet,
        ItemLevel,
        Amount = 1;
}

/// <summary>Boosters paid at the end of a level.</summary>
public class LevelBoosterReward
{
    public int ID,
        Amount = 1;
}

/// <summary>The chances from which the chest of a level is drawn.</summary>
public partial class LevelUpRewardData
{
    public List<BoosterChance> BoosterChances = [];
    public List<BoosterAmountChance> BoosterAmountChances = [];
    public List<SlotChance> SlotChancesDefault = [];
    public List<SlotChance> SlotChancesHard = [];
    public List<SlotChance> SlotChancesSuperHard = [];
    public List<RewardTypeChance> RewardTypeChances = [];
}

/// <summary>What a place in that chest can hold.</summary>
public enum RewardType
{
    COIN,
    GEM,
    BOOSTER,
}

public record struct BoosterChance(int BoosterID, float Probability);

public record struct BoosterAmountChance(int Amount, float Probability);

public record struct SlotChance(int SlotCount, float Probability);

public record struct RewardTypeChance(RewardType RewardType, float Probability);
