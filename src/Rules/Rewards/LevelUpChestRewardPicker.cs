namespace RibbonRoom;

/// <summary>Picks the contents of a level-up chest once, when the level is completed. The configured reward does not change.</summary>
public static class LevelUpChestRewardPicker
{
    private const int GuaranteedRewardSlotCount = 3;

    public static LevelUpReward PickChestContents(LevelUpReward? configuredReward, LevelTableRow? newLevelRow, int completedLevel)
    {
        bool usesChances =
            completedLevel >= CurrentGame.MainBoardData.RandomStartLevel
            && !CurrentGame.Balance.LevelRewardsConfig.UseLevelRewardJsonDirectly;
        var chances = usesChances ? JsonUtils.DeserializeContentFile<LevelUpChestChances>("rewards/level-up-chances") : null;
        var chest = PickChestContents(configuredReward ?? new(), chances, newLevelRow?.LevelType);
        chest.Rewards = new SpawnersInLevelUpChests(CurrentGame.ItemChains).ExcludeOwnedSpawners(chest.Rewards);
        return chest;
    }

    /// <param name="chances">
    /// The chances for boosters, coins and gems. Without them, the chest contains everything that is configured.
    /// </param>
    public static LevelUpReward PickChestContents(LevelUpReward configuredReward, LevelUpChestChances? chances, string? levelDifficulty)
    {
        int energy = PickRandomAmountNearMin(configuredReward.MinEnergyCount, configuredReward.MaxEnergyCount);
        int coins = PickRandomAmountNearMin(configuredReward.MinCoinCount, configuredReward.MaxCoinCount);
        int gems = PickRandomAmountNearMin(configuredReward.MinGemCount, configuredReward.MaxGemCount);
        List<LevelUpBoosterReward> boosters = [];

        if (chances is null)
        {
            // If a booster is listed twice, only the first entry counts.
            boosters.AddRange(
                (configuredReward.Boosters ?? [])
                    .Where(booster => booster.Amount > 0)
                    .DistinctBy(booster => booster.ID)
                    .Select(booster => new LevelUpBoosterReward { ID = booster.ID, Amount = booster.Amount })
            );
        }
        else
        {
            var extras = PickExtraRewardTypes(chances, levelDifficulty);
            if (!extras.Contains(RewardType.COIN))
                coins = 0;
            if (!extras.Contains(RewardType.GEM))
                gems = 0;
            int boosterCount = 1 + extras.Count(type => type == RewardType.BOOSTER);
            for (int i = 0; i < boosterCount; i++)
                PickAndAddBooster(chances, boosters);
        }

        return new()
        {
            MinEnergyCount = energy,
            MaxEnergyCount = energy,
            MinCoinCount = coins,
            MaxCoinCount = coins,
            MinGemCount = gems,
            MaxGemCount = gems,
            UnlimitedEnergyLevel = configuredReward.UnlimitedEnergyLevel,
            Boosters = boosters,
            Rewards = (configuredReward.Rewards ?? []).ConvertAll(item => new LevelUpItemReward
            {
                RequiredXP = item.RequiredXP,
                ItemSet = item.ItemSet,
                ItemLevel = item.ItemLevel,
                Amount = Math.Max(1, item.Amount),
            }),
        };
    }

    /// <summary>Picks a random amount. Lower amounts are more likely, and the maximum is practically never picked.</summary>
    public static int PickRandomAmountNearMin(int min, int max)
    {
        if (min >= max)
            return min;
        // The chance rises with each step towards the minimum, from the lowest chance to nearly twice that. The minimum itself gets the
        // rest of the 100 percent.
        const float averageToLowestChance = 1.5f;
        int span = max - min;
        float lowestChance = 100 / (averageToLowestChance * (span + 1));
        float chanceIncreasePerStep = lowestChance / span;
        float roll = Rng.PickInRange(0f, 100f);
        const float chanceOfMax = 0;
        float totalChance = chanceOfMax;
        int amount = max;
        while (roll > totalChance && amount > min)
        {
            float chanceOfNextLowerAmount = lowestChance + chanceIncreasePerStep * (max - amount);
            totalChance += chanceOfNextLowerAmount;
            amount--;
        }
        return amount;
    }

    private static List<RewardType> PickExtraRewardTypes(LevelUpChestChances chances, string? levelDifficulty)
    {
        var slotChances = levelDifficulty switch
        {
            "hard" => chances.SlotChancesHard,
            "superhard" => chances.SlotChancesSuperHard,
            _ => chances.SlotChancesDefault,
        };
        int slotCount = PickEntryByProbability(slotChances, chance => chance.Probability)?.SlotCount ?? GuaranteedRewardSlotCount;

        List<RewardType> picked = [];
        for (int slot = GuaranteedRewardSlotCount; slot < slotCount; slot++)
            picked.Add(PickNextRewardType(chances, picked));
        return picked;
    }

    // Picks what the slot contains. Coins and gems can fill only one slot each. After three boosters, only coins and gems are
    // possible.
    private static RewardType PickNextRewardType(LevelUpChestChances chances, List<RewardType> pickedTypes)
    {
        bool hasThreeBoosters = pickedTypes is [RewardType.BOOSTER, RewardType.BOOSTER, RewardType.BOOSTER];
        var possibleTypes = chances.RewardTypeChances.FindAll(chance =>
            chance.RewardType == RewardType.BOOSTER ? !hasThreeBoosters : !pickedTypes.Contains(chance.RewardType)
        );
        return PickEntryByProbability(possibleTypes, chance => chance.Probability)?.RewardType ?? RewardType.BOOSTER;
    }

    private static void PickAndAddBooster(LevelUpChestChances chances, List<LevelUpBoosterReward> boosters)
    {
        var possibleBoosters = chances.BoosterChances.FindAll(chance => !boosters.Exists(booster => booster.ID == chance.BoosterID));
        if (PickEntryByProbability(possibleBoosters, chance => chance.Probability) is not { } kind)
            return;
        int amount = PickEntryByProbability(chances.BoosterAmountChances, chance => chance.Probability)?.Amount ?? 1;
        boosters.Add(new() { ID = kind.BoosterID, Amount = Math.Max(1, amount) });
    }

    /// <summary>Picks an entry by its weight. Returns null only if the table is empty.</summary>
    private static T? PickEntryByProbability<T>(List<T> table, Func<T, float> getProbability)
        where T : struct
    {
        float roll = Rng.PickInRange(0f, table.Sum(getProbability));
        foreach (var entry in table)
        {
            roll -= getProbability(entry);
            if (roll <= 0)
                return entry;
        }

        return table.Count > 0 ? table[^1] : null;
    }
}
