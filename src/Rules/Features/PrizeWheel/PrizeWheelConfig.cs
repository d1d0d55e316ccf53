namespace RibbonRoom;

public class PrizeWheelConfig : RemoteConfig<PrizeWheelConfig>
{
    protected override string ConfigName => "default_jackpot_config";

    public int Level;

    /// <summary>
    /// True if the first spin of each day is free while no ads are available. On the player's first day, this spin is always free.
    /// </summary>
    public bool FreeSpinWithoutAds;

    /// <summary>The wheels in the order of the day's spins. The last one is the golden wheel.</summary>
    public List<PrizeWheelSpinConfig> SpinDataList = [];

    public List<PrizeWheelJackpotConfig> JackpotHitLevels = [];

    /// <summary>The rewards on one wheel.</summary>
    public class PrizeWheelSpinConfig
    {
        public List<PrizeWheelSliceData> ItemDataList = [];
    }

    /// <summary>The rewards of a jackpot of this level.</summary>
    public class PrizeWheelJackpotConfig : IReward
    {
        [RequiredContent("no slice of the wheel leads to this jackpot")]
        public int Level;
        public int GemReward;
        public int EnergyReward;
        public List<LevelUpBoosterReward> BoosterRewards = [];
        public List<DailyRewardItem> ItemRewards = [];

        public IEnumerable<RewardEntry> GetAllRewards()
        {
            if (GemReward > 0)
                yield return RewardEntry.CreateForCurrency((int)CollectableType.Gem, GemReward);
            if (EnergyReward > 0)
                yield return RewardEntry.CreateForCurrency((int)CollectableType.Energy, EnergyReward);
            foreach (var booster in BoosterRewards ?? [])
                yield return RewardEntry.CreateForBooster(booster.ID, booster.Amount);
            foreach (var item in ItemRewards ?? [])
                yield return RewardEntry.CreateForItem(item.Id, item.Level, item.Quantity);
        }
    }
}

/// <summary>One reward on a wheel. Only one kind of reward is set.</summary>
public class PrizeWheelSliceData : IReward
{
    public int BoosterID;
    public int JackpotLevel;
    public int SpawnerSetID;
    public int SpawnerLevelID;
    public int EnergyAmount;
    public int GemAmount;
    public float Probability;
    public int BoosterAmount = 1;
    public bool GemSpriteDouble;

    /// <summary>
    /// Returns the reward, without the contents of a jackpot, which are in <see cref="PrizeWheelConfig.JackpotHitLevels"/>.
    /// </summary>
    public IEnumerable<RewardEntry> GetAllRewards()
    {
        if (GemAmount > 0)
            yield return RewardEntry.CreateForCurrency((int)CollectableType.Gem, GemAmount);
        if (EnergyAmount > 0)
            yield return RewardEntry.CreateForCurrency((int)CollectableType.Energy, EnergyAmount);
        if (BoosterID > 0)
            yield return RewardEntry.CreateForBooster(BoosterID, BoosterAmount);
        if (SpawnerSetID > 0)
            yield return RewardEntry.CreateForItem(SpawnerSetID, SpawnerLevelID, 1);
    }

    /// <summary>True if the slice is a jackpot. Any other reward on the slice takes precedence.</summary>
    public bool IsJackpot() => JackpotLevel > 0 && !GetAllRewards().Any();

    public string GetNameForAnalytics() =>
        this switch
        {
            { BoosterID: >= 1 } => $"booster_{BoosterID}",
            { JackpotLevel: >= 1 } => $"jackpot_{JackpotLevel}",
            { SpawnerSetID: > 0, SpawnerLevelID: > 0 } => $"spawner_{SpawnerSetID}_{SpawnerLevelID}",
            { EnergyAmount: >= 1 } => $"energy_{EnergyAmount}",
            { GemAmount: >= 1 } => $"gem_{GemAmount}",
            _ => "",
        };
}
