namespace VevazAzovaz.Sdk;

/// <summary>An ad network. What happens to its ads it tells through <see cref="Noticed"/>, on the game's thread.</summary>
public interface IAds
{
    event Action<AdNotice>? Noticed;

    /// <summary>Where this is false, no button may offer such an ad: it would never come.</summary>
    bool Has(AdKind kind);

    /// <summary>Answers whether the network works in this run. Nothing loads before.</summary>
    /// <param name="userID">The name under which the network may know this device.</param>
    Task<bool> Connect(string userID);

    /// <summary>Answered by <see cref="AdMoment.Loaded"/> or <see cref="AdMoment.LoadFailed"/>.</summary>
    /// <param name="kind">What to load.</param>
    /// <param name="unit">The network's name for a place and price; empty where it has but one.</param>
    void Load(AdKind kind, string unit = "");

    bool IsReady(AdKind kind, string unit = "");

    /// <summary>Always ends with <see cref="AdMoment.Hidden"/> or <see cref="AdMoment.DisplayFailed"/>.</summary>
    void Show(AdRequest request);
}

/// <summary>The kinds of ads that cover the game.</summary>
public enum AdKind
{
    Interstitial,
    Rewarded,
}

/// <summary>One ad to be shown.</summary>
/// <param name="Kind">What to show.</param>
/// <param name="Trigger">Where in the game it was asked for.</param>
/// <param name="Unit">As it was loaded.</param>
/// <param name="CustomData">For the network's own reports.</param>
public sealed record AdRequest(AdKind Kind, string Trigger, string Unit = "", string CustomData = "");

/// <summary>What can happen to an ad.</summary>
public enum AdMoment
{
    Loaded,
    LoadFailed,
    Displayed,
    DisplayFailed,
    Clicked,
    RevenuePaid,
    RewardReceived,
    Hidden,
}

/// <summary>Something has happened to an ad.</summary>
public sealed record AdNotice(AdMoment Moment, AdKind Kind, string Unit = "", AdInfo? Ad = null, AdFailure? Failure = null);

/// <summary>What the network tells of one ad; the revenue is in US dollars.</summary>
public sealed record AdInfo(
    string Network,
    string CreativeID = "",
    double Revenue = 0,
    string RevenuePrecision = "",
    string WaterfallTestName = "",
    long LatencyMs = 0
);

/// <summary>Why an ad did not load or show.</summary>
public sealed record AdFailure(
    string Code,
    string Message,
    int MediatedNetworkCode = 0,
    string MediatedNetworkMessage = "",
    string LoadFailureInfo = "",
    long LatencyMs = 0
);
