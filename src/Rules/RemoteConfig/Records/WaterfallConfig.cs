namespace RibbonRoom;

/// <summary>Configures the waterfall: which ad units are asked for an ad, and in which order.</summary>
public class WaterfallConfig
{
    public bool WaterfallEnabled;

    /// <summary>Not used any more. The game always waits until the ad network reports the end of an ad.</summary>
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

    /// <summary>Returns the ad units of the current platform, the most expensive first.</summary>
    public List<AdUnitConfig> GetAdUnitsOfPlatform(AdKind kind) =>
        (kind == AdKind.Rewarded, GeneralUtils.IsDeviceIOS()) switch
        {
            (true, true) => IosRewardedAdUnits,
            (true, false) => AndroidRewardedAdUnits,
            (false, true) => IosInterstitialAdUnits,
            (false, false) => AndroidInterstitialAdUnits,
        };

    /// <summary>Returns how many units may hold a loaded ad at the same time.</summary>
    public int GetMaxLoadedAdUnits(AdKind kind) => kind == AdKind.Rewarded ? MaxCachedAdCountRewarded : MaxCachedAdCountInterstitial;
}

public class AdUnitConfig
{
    public bool Enabled;
    public string AdUnitId = "";
    public string AdUnitName = "";
    public int MaxLoadFailCountPerSession = 1;

    [JsonProperty("DisableApplovinAutoRetry")]
    public bool DisableAutoRetry;
}
