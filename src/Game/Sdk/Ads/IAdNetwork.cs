namespace RibbonRoom;

/// <summary>An ad network. It reports all results through <see cref="AdEventOccurred"/>, on the game's thread.</summary>
public interface IAdNetwork
{
    event Action<AdEvent>? AdEventOccurred;

    /// <summary>
    /// True if an ad must be loaded before it can be shown. False if ads are always available, even without a connection.
    /// </summary>
    bool MustLoadAdsBeforeShowing => true;

    /// <summary>True if the network offers ads of this kind. If not, no button may offer them.</summary>
    bool SupportsAdKind(AdKind kind);

    /// <summary>
    /// Connects to the network and asks the player for the required consent. Returns true if ads can be used in this session. The game
    /// loads ads only after calling this method.
    /// </summary>
    Task<bool> ConnectToNetwork(string userID);

    /// <summary>Turns off the network's own retries for this ad unit, because the game itself tries again after a failure.</summary>
    void DisableAutomaticLoadRetries(AdKind kind, string unitId) { }

    /// <summary>Loads an ad. The result is reported as <see cref="AdEventType.Loaded"/> or <see cref="AdEventType.LoadFailed"/>.</summary>
    /// <param name="adCountToKeepLoaded">
    /// If more than 0, the network keeps this many ads loaded from now on, and raises an event for each.
    /// </param>
    void LoadAd(AdKind kind, string unitId = "", int adCountToKeepLoaded = 0);

    bool IsAdReady(AdKind kind, string unitId = "");

    /// <summary>Shows an ad. It always ends with <see cref="AdEventType.Hidden"/> or <see cref="AdEventType.DisplayFailed"/>.</summary>
    void ShowAd(AdRequest request);
}

/// <summary>A request to show one ad.</summary>
/// <param name="Reason">Where in the game the ad was requested.</param>
/// <param name="AdUnitId">The ad unit whose ad was loaded.</param>
/// <param name="PlayerDataJson">Player data for the network's own reports.</param>
public sealed record AdRequest(AdKind Kind, string Reason, string AdUnitId = "", string PlayerDataJson = "");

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

public sealed record AdEvent(AdEventType EventType, AdKind Kind, string AdUnitId = "", AdInfo? Ad = null, AdFailure? Failure = null);

/// <summary>The network's information about one ad.</summary>
/// <param name="NetworkName">The name of the network that delivered the ad.</param>
/// <param name="Revenue">The revenue in <paramref name="Currency"/>.</param>
/// <param name="RevenuePrecision">How exact the revenue is.</param>
/// <param name="AdNetworkABTestName">The name of the network's A/B test.</param>
/// <param name="LoadDurationMs">How long the ad took to load.</param>
/// <param name="Currency">The currency code with three letters.</param>
/// <param name="DetailsForRevenueReport">Further details such as <c>ad_source_id</c>, for the revenue report.</param>
public sealed record AdInfo(
    string NetworkName,
    string AdId = "",
    double Revenue = 0,
    string RevenuePrecision = "",
    string AdNetworkABTestName = "",
    long LoadDurationMs = 0,
    string Currency = "USD",
    IReadOnlyDictionary<string, string>? DetailsForRevenueReport = null
);

/// <summary>Why an ad could not be loaded or shown.</summary>
/// <param name="Code">One of the codes in <see cref="AdReports"/>, or the network's own error code.</param>
/// <param name="Message">The network's error message.</param>
/// <param name="MediatedNetworkErrorCode">The error code of the network that should have delivered the ad.</param>
/// <param name="MediatedNetworkErrorMessage">The error message of that network.</param>
/// <param name="LoadAttemptDetails">Details about the attempts to load the ad.</param>
/// <param name="AttemptDurationMs">How long the attempt took.</param>
public sealed record AdFailure(
    string Code,
    string Message,
    int MediatedNetworkErrorCode = 0,
    string MediatedNetworkErrorMessage = "",
    string LoadAttemptDetails = "",
    long AttemptDurationMs = 0
);
