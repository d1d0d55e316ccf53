namespace RibbonRoom;

/// <summary>The stages of an ad. Their names are used in reports.</summary>
public enum AdStage
{
    None,
    LoadRequest,
    LoadResponse,
    ShowRequest,
    ShowResponse,
    AdClick,
    AdHidden,
    RevenuePaid,
    ReceiveReward,
}

/// <summary>The formats of ads. Their names are used in reports.</summary>
public enum AdFormat
{
    none,
    interstitial,
    rewarded,

    /// <summary>An interstitial that is shown instead of a rewarded ad.</summary>
    interstitialRewarded,
}
