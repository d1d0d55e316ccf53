namespace VevazAzovaz.RewardFx;

/// <summary>More to know about a reward than its picture and amount.</summary>
public interface ICustomRewardInfo
{
    bool OpenInfoIcon { get; set; }
}

/// <summary>Information that opens in a bubble when the reward is tapped.</summary>
public interface IRewardBubbleInfo : ICustomRewardInfo
{
    /// <summary>The name of the bubble's view.</summary>
    string View => "ItemBubbleInfoController";
}

/// <summary>The rewards inside a reward, as its bubble lists them.</summary>
public struct ItemBubbleInfo : IRewardBubbleInfo
{
    /// <summary>How far the panel is moved from the place that the bubble finds for it.</summary>
    public Vector2 BackgroundAnchorPos;
    public float BackgroundHeight;

    /// <summary>For a reward that has something above it which must stay free.</summary>
    public bool Below;

    /// <summary>Whether the arrow stands at a place of its own instead of at the picture's edge.</summary>
    public bool OverrideBackgroundArrowAnchorPos;
    public Vector2 BackgroundArrowAnchorPos;

    /// <summary>The name of the view for one listed reward.</summary>
    public string? RewardImagePrefab;
    public Sprite? InfoAreaBackgroundSprite;
    public Sprite? InfoAreaArrowSprite;

    public BaseRewardImage.UIInfo[] UIInfoList { get; set; }
    public bool OpenInfoIcon { get; set; }
}
