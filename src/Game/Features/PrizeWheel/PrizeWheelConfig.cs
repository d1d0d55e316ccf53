namespace RibbonRoom;

/// <summary>The daily prize wheels.</summary>
public class PrizeWheelConfig : RemoteConfig<PrizeWheelConfig>
{
    protected override string ConfigName => "default_jackpot_config";

    public int Level;

    /// <summary>Where no ad can pay for it, the first spin of every day is free; else only that of the first day is.</summary>
    public bool FreeSpinWithoutAds;

    /// <summary>One wheel for each ad spin of a day, then the golden one.</summary>
    public List<PrizeWheelSpinConfig> SpinDataList = [];

    public List<PrizeWheelJackpotConfig> JackpotHitLevels = [];

    /// <summary>The prizes of one wheel.</summary>
    public class PrizeWheelSpinConfig
    {
        public List<PrizeWheelItemData> ItemDataList = [];
    }

    /// <summary>The contents of a jackpot prize.</summary>
    public class PrizeWheelJackpotConfig : IReward
    {
        [RequiredContent("no wheel leads to it")]
        public int Level;
        public int GemReward;
        public int EnergyReward;
        public List<LevelBoosterReward> BoosterRewards = [];
        public List<DailyRewardItem> ItemRewards = [];

        public IEnumerable<RewardEntry> GetUncheckedEntries()
        {
            if (GemReward > 0)
                yield return RewardEntry.CreateCurrency((int)CollectableType.Gem, GemReward);
            if (EnergyReward > 0)
                yield return RewardEntry.CreateCurrency((int)CollectableType.Energy, EnergyReward);
            foreach (var booster in BoosterRewards ?? [])
                yield return RewardEntry.CreateBooster(booster.ID, booster.Amount);
            foreach (var item in ItemRewards ?? [])
                yield return RewardEntry.CreateItem(item.Id, item.Level, item.Quantity);
        }
    }
}

/// <summary>One prize of a wheel; exactly one kind of reward is set.</summary>
public class PrizeWheelItemData : IReward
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

    /// <summary>A jackpot's contents stand in a table of their own.</summary>
    public IEnumerable<RewardEntry> GetUncheckedEntries()
    {
        if (GemAmount > 0)
            yield return RewardEntry.CreateCurrency((int)CollectableType.Gem, GemAmount);
        if (EnergyAmount > 0)
            yield return RewardEntry.CreateCurrency((int)CollectableType.Energy, EnergyAmount);
        if (BoosterID > 0)
            yield return RewardEntry.CreateBooster(BoosterID, BoosterAmount);
        if (SpawnerSetID > 0)
            yield return RewardEntry.CreateItem(SpawnerSetID, SpawnerLevelID, 1);
    }

    /// <summary>Any other prize on the slice goes before a jackpot.</summary>
    public bool IsJackpot() => JackpotLevel > 0 && !GetUncheckedEntries().Any();

    /// <summary>Its name in reports.</summary>
    public string GetReportName() =>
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
