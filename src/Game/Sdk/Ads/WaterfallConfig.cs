namespace RibbonRoom;

/// <summary>The order in which ad units are asked for an ad.</summary>
public class WaterfallConfig
{
    public bool WaterfallEnabled;

    /// <summary>Older games took an ad for over as soon as the player came back. This one always waits for the network's word.</summary>
    public bool FixAdShowFail;

    public bool BackToBackAdRequest;
    public float RequestDelay = 0.2f;
    public float AdReloadTimeout = 3600;
    public int MaxCachedAdCountInterstitial = 1;
    public int MaxCachedAdCountRewarded = 1;
    public List<AdUnitConfig> AndroidInterstitialAdUnits = [];
    public List<AdUnitConfig> AndroidRewardedAdUnits = [];
    public List<AdUnitConfig> IosInterstitialAdUnits = [];
    public List<AdUnitConfig> IosRewardedAdUnits = [];

    /// <summary>Those of this platform, the dearest first.</summary>
    public List<AdUnitConfig> GetUnitsOfPlatform(AdKind kind) =>
        (kind == AdKind.Rewarded, GeneralUtils.IsDeviceIOS()) switch
        {
            (true, true) => IosRewardedAdUnits,
            (true, false) => AndroidRewardedAdUnits,
            (false, true) => IosInterstitialAdUnits,
            (false, false) => AndroidInterstitialAdUnits,
        };

    /// <summary>How many units may hold an ad at once.</summary>
    public int GetMaxCachedAdCount(AdKind kind) => kind == AdKind.Rewarded ? MaxCachedAdCountRewarded : MaxCachedAdCountInterstitial;
}

/// <summary>One ad unit of a waterfall.</summary>
public class AdUnitConfig
{
    public bool Enabled;
    public string AdUnitId = "";
    public string AdUnitName = "";
    public int MaxLoadFailCountPerSession = 1;

    [JsonProperty("DisableApplovinAutoRetry")]
    public bool DisableAutoRetry;
}
