namespace RibbonRoom;

/// <summary>The ids of the game's ad units in the ad networks. Builds for other platforms have their own ids.</summary>
public sealed class AdUnits
{
    /// <summary>
    /// The ids of the default ad units. An <see cref="AdWaterfall"/> requests an ad from them only after all its other units.
    /// </summary>
    public string DefaultInterstitial = "",
        DefaultRewarded = "";

    public string BufferedInterstitial = "",
        BufferedRewarded = "";

    /// <summary>How many loaded ads the ad network keeps ready.</summary>
    public int InterstitialBufferSize,
        RewardedBufferSize;

    /// <summary>The delay in seconds before the first ads are requested.</summary>
    public float InterstitialLoadDelay,
        RewardedLoadDelay;

    public string GetAutoPreloadedAdUnitId(AdKind kind) => kind == AdKind.Rewarded ? BufferedRewarded : BufferedInterstitial;
}
