namespace RibbonRoom;

/// <summary>How often merges leave a copy in a bubble, and what popping it costs.</summary>
public class BalanceBubbleConfigModel : RemoteConfig<BalanceBubbleConfigModel>
{
    protected override string ConfigName => "default_bubble_config";

    public bool ProbabilityLogicActive;
    public bool AllowGemSkipWithRewarded;
    public int BubbleTimeSeconds;
    public int MaxActiveBubbleCount;
    public int BubblePinMinLevel;
    public int SessionBubblePinAdLimit;
    public int MinBubblePinCountForAd;
    public List<BalanceBubbleGroupModel> BubbleGroupList = [];

    /// <summary>Chances and prices shared by several item sets.</summary>
    public class BalanceBubbleGroupModel
    {
        public int GroupID;
        public List<BalanceBubbleItemModel> BubbleItemList = [];
    }

    /// <summary>Chance and price of the bubble of one item level.</summary>
    public class BalanceBubbleItemModel
    {
        public int Level;
        public float BubbleChance;

        [JsonProperty(Required = Required.Always)]
        public int ReqGemToSkip;
        public bool Rewarded;
    }
}
