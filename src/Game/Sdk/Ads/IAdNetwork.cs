namespace RibbonRoom;

/// <summary>An ad network. What happens to its ads it tells through <see cref="AdEventOccurred"/>, on the game's thread.</summary>
public interface IAdNetwork
{
    event Action<AdEvent>? AdEventOccurred;

    /// <summary>Where this is false, ads are made on the spot: nothing is ever loaded, and a connection is not needed.</summary>
    bool NeedsLoading => true;

    /// <summary>Where this is false, no button may offer such an ad: it would never come.</summary>
    bool HasAdsOfKind(AdKind kind);

    /// <summary>Answers whether the network works in this run; asks for the consent that it needs. Nothing loads before.</summary>
    /// <param name="userID">The name under which the network may know this device.</param>
    Task<bool> ConnectToNetwork(string userID);

    /// <summary>From now on only who asked for this unit's ad tries again after a failure, not the network by itself.</summary>
    void DisableAutomaticRetries(AdKind kind, string unit) { }

    /// <summary>Answered by <see cref="AdEventType.Loaded"/> or <see cref="AdEventType.LoadFailed"/>.</summary>
    /// <param name="kind">What to load.</param>
    /// <param name="unit">The network's name for a place and price; empty where it has but one.</param>
    /// <param name="bufferSize">More than 0: so many are kept ready from now on, also after some were shown, with a notice for each.</param>
    void LoadAd(AdKind kind, string unit = "", int bufferSize = 0);

    bool IsReady(AdKind kind, string unit = "");

    /// <summary>Always ends with <see cref="AdEventType.Hidden"/> or <see cref="AdEventType.DisplayFailed"/>.</summary>
    void ShowAd(AdRequest request);
}

/// <summary>The kinds of ads that cover the game.</summary>
public enum AdKind
{
    Interstitial,
    Rewarded,
}

/// <summary>One ad to be shown.</summary>
/// <param name="Kind">What to show.</param>
/// <param name="Reason">Where in the game it was asked for.</param>
/// <param name="Unit">As it was loaded.</param>
/// <param name="CustomData">For the network's own reports.</param>
public sealed record AdRequest(AdKind Kind, string Reason, string Unit = "", string CustomData = "");

/// <summary>What can happen to an ad.</summary>
public enum AdEventType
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
public sealed record AdEvent(AdEventType EventType, AdKind Kind, string Unit = "", AdInfo? Ad = null, AdFailure? Failure = null);

/// <summary>What the network tells of one ad.</summary>
/// <param name="Network">Who has filled it.</param>
/// <param name="CreativeID">The ad's own number.</param>
/// <param name="Revenue">In the currency named below.</param>
/// <param name="RevenuePrecision">How sure the network is of it.</param>
/// <param name="WaterfallTestName">The network's own experiment.</param>
/// <param name="LatencyMs">How long it took to load.</param>
/// <param name="Currency">Three letters.</param>
/// <param name="Details">What else is known of it, such as <c>ad_source_id</c>. It goes into the report of what it earned.</param>
public sealed record AdInfo(
    string Network,
    string CreativeID = "",
    double Revenue = 0,
    string RevenuePrecision = "",
    string WaterfallTestName = "",
    long LatencyMs = 0,
    string Currency = "USD",
    IReadOnlyDictionary<string, string>? Details = null
);

/// <summary>Why an ad did not load or show.</summary>
/// <param name="Code">One of the names in <see cref="AdReports"/>, or the network's own number.</param>
/// <param name="Message">In the network's words.</param>
/// <param name="MediatedNetworkCode">The number of the one that should have filled it.</param>
/// <param name="MediatedNetworkMessage">In that one's words.</param>
/// <param name="LoadFailureInfo">What was tried.</param>
/// <param name="LatencyMs">How long that took.</param>
public sealed record AdFailure(
    string Code,
    string Message,
    int MediatedNetworkCode = 0,
    string MediatedNetworkMessage = "",
    string LoadFailureInfo = "",
    long LatencyMs = 0
);
