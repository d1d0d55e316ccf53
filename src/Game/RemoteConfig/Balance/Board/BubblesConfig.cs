namespace RibbonRoom;

/// <summary>
/// The chances that merging two items also creates a copy of the new item in a bubble, and the prices for popping the bubble.
/// </summary>
public class BubblesConfig : RemoteConfig<BubblesConfig>
{
    protected override string ConfigName => "default_bubble_config";

    public bool ProbabilityLogicActive;
    public bool AllowGemSkipWithRewarded;
    public int BubbleTimeSeconds;
    public int MaxActiveBubbleCount;
    public int BubblePinMinLevel;
    public int SessionBubblePinAdLimit;
    public int MinBubblePinCountForAd;
    public List<BubbleGroupConfig> BubbleGroupList = [];

    /// <summary>The chances and prices that several item sets share.</summary>
    public class BubbleGroupConfig
    {
        public int GroupID;
        public List<BubbleItemConfig> BubbleItemList = [];
    }

    /// <summary>The chance and price of a bubble for one item level.</summary>
    public class BubbleItemConfig
    {
        public int Level;
        public float BubbleChance;

        [JsonProperty(Required = Required.Always)]
        public int ReqGemToSkip;
        public bool Rewarded;
    }
}
