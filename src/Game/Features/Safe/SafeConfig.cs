namespace RibbonRoom;

/// <summary>The safe that fills with gems as tasks are done.</summary>
public class SafeConfig : RemoteConfig<SafeConfig>
{
    protected override string ConfigName => "default_orlans_safe_config";

    [JsonProperty("OrlansSafeData")]
    public SafeData SafeData = new();
}

/// <summary>When the safe opens, how fast it fills and how much it holds.</summary>
public class SafeData
{
    public int NecessaryLevel;
    public List<int> GemRewardConsecutive = [];
    public List<SafeSize> MinMaxGems = [];

    public int GetMinGemsToBuy(PiggyBankEntity safe) => GetSafeSize(safe).Min;

    public int GetMaxGems(PiggyBankEntity safe) => GetSafeSize(safe).Max;

    /// <summary>The gems for the next task, in turn.</summary>
    public int GetTaskGemReward(int lastTaskId) => GemRewardConsecutive[lastTaskId % GemRewardConsecutive.Count];

    /// <summary>A safe that holds something keeps its size. A balance with fewer sizes keeps the largest.</summary>
    internal SafeSize GetSafeSize(PiggyBankEntity safe) =>
        safe.BegunSize ?? MinMaxGems[Math.Min(safe.PiggyBankMainLevel, MinMaxGems.Count - 1)];
}

/// <summary>The gems from which one size of safe can be bought, and its cap.</summary>
public class SafeSize
{
    [JsonProperty(Required = Required.Always)]
    [RequiredContent("it could be bought empty")]
    public int Min;

    [JsonProperty(Required = Required.Always)]
    [RequiredContent("it never holds anything")]
    public int Max;
}
