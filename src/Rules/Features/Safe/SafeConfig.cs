namespace RibbonRoom;

/// <summary>The configuration of the safe, which fills with gems as tasks are completed.</summary>
public class SafeConfig : RemoteConfig<SafeConfig>
{
    protected override string ConfigName => "default_orlans_safe_config";

    [JsonProperty("OrlansSafeData")]
    public GemSafeRules SafeData = new();
}

/// <summary>The player level that unlocks the safe, the gems for each task, and the sizes of the safe.</summary>
public class GemSafeRules
{
    public int NecessaryLevel;
    public List<int> GemRewardConsecutive = [];
    public List<GemSafeLimits> MinMaxGems = [];

    public int GetMinGemsToSellSafe(PiggyBankEntity safe) => GetGemLimits(safe).Min;

    public int GetMaxGems(PiggyBankEntity safe) => GetGemLimits(safe).Max;

    /// <summary>Returns the gems for the next task. After the last configured amount, the first one is used again.</summary>
    public int GetTaskGemReward(int taskIndex) => GemRewardConsecutive[taskIndex % GemRewardConsecutive.Count];

    /// <summary>
    /// Returns the size of the safe. A safe that contains gems keeps its size, unless the configuration now has fewer sizes.
    /// </summary>
    internal GemSafeLimits GetGemLimits(PiggyBankEntity safe) =>
        safe.BegunSize ?? MinMaxGems[Math.Min(safe.PiggyBankMainLevel, MinMaxGems.Count - 1)];
}

/// <summary>The number of gems from which a safe can be bought, and the number at which it is full.</summary>
public class GemSafeLimits
{
    [JsonProperty(Required = Required.Always)]
    [RequiredContent("players can buy the empty safe")]
    public int Min;

    [JsonProperty(Required = Required.Always)]
    [RequiredContent("the safe stays empty")]
    public int Max;
}
