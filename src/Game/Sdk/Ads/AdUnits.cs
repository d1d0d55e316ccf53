namespace RibbonRoom;

/// <summary>The names under which the ad networks know the game's ads. A build for another platform brings its own.</summary>
public sealed class AdUnits
{
    /// <summary>The units that end every waterfall.</summary>
    public string DefaultInterstitial = "",
        DefaultRewarded = "";

    public string BufferedInterstitial = "",
        BufferedRewarded = "";

    /// <summary>How many loaded ads are kept.</summary>
    public int InterstitialBufferSize,
        RewardedBufferSize;

    /// <summary>Seconds until the first ones are asked for.</summary>
    public float InterstitialLoadDelay,
        RewardedLoadDelay;

    public string GetBufferedUnit(AdKind kind) => kind == AdKind.Rewarded ? BufferedRewarded : BufferedInterstitial;
}
