namespace VevazAzovaz.RemoteConfig;

/// <summary>The daily prize wheels.</summary>
public class BalanceJackpotConfigModel : RemoteRecord<BalanceJackpotConfigModel>
{
    protected override string Resource => "default_jackpot_config";

    public int Level;

    /// <summary>Where no ad can pay for it, the first spin of every day is free; else only that of the first day is.</summary>
    public bool FreeSpinWithoutAds;

    /// <summary>One wheel for each ad spin of a day, then the golden one.</summary>
    public List<BalanceJackpotSpinModel> SpinDataList = [];

    public List<BalanceJackpotHitModel> JackpotHitLevels = [];

    /// <summary>The prizes of one wheel.</summary>
    public class BalanceJackpotSpinModel
    {
        public List<DailyJackpotItemData> ItemDataList = [];
    }

    /// <summary>The contents of a jackpot prize.</summary>
    public class BalanceJackpotHitModel
    {
        public int Level;
        public int GemReward;
        public int EnergyReward;
        public List<BoosterReward> BoosterRewards = [];
        public List<DailyRewardItem> ItemRewards = [];
    }
}

/// <summary>One prize of a wheel; exactly one kind of reward is set.</summary>
public class DailyJackpotItemData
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

    /// <summary>Its name in reports.</summary>
    public string GetName() =>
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
