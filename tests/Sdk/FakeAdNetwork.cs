/*
 * Plays an ad network in memory, so that tests decide how loading, showing and earning turn out.
 * LoadAd answers at once through AdEventOccurred, following RevenueByAdUnit, while ShowAd just
 * records the request and the test raises the later events itself. Failures come from two
 * switches: UpcomingExceptionCount counts down over calls to connect, load and show, and
 * NamesOfThrowingMembers makes the members that call ReturnTrueOrThrow throw by name.
 */
using System.Runtime.CompilerServices;

namespace Tests.SdkTests;

internal sealed class FakeAdNetwork : IAdNetwork
{
    public event Action<AdEvent>? AdEventOccurred;

    /// <summary>Null if loading fails, NaN if the unit never answers. Ads of all other units load and earn nothing.</summary>
    public Dictionary<string, double?> RevenueByAdUnit { get; } = [];

    /// <summary>The time is the game time in seconds.</summary>
    public List<(string Unit, double Time, AdKind Kind)> LoadRequests { get; } = [];

    public List<AdRequest> ShownAds { get; } = [];

    public List<string> AdUnitsWithoutRetries { get; } = [];

    public string Name { get; set; } = "test";

    public bool HasAdClips { get; init; } = true;

    public bool MustLoadAdsBeforeShowing => ReturnTrueOrThrow();

    public bool SupportsAdKind(AdKind kind) => ReturnTrueOrThrow() && (kind != AdKind.Rewarded || HasAdClips);

    /// <summary>How many of the next calls to connect, load or show an ad throw an exception.</summary>
    public int UpcomingExceptionCount { get; set; }

    /// <summary>
    /// Searched with Contains, so one string can hold several member names.
    /// </summary>
    public string NamesOfThrowingMembers { get; set; } = "";

    /// <summary>
    /// The null is never returned, because ReturnTrueOrThrow gives true or throws.
    /// </summary>
    public IAdNetwork GetAdNetworkOrThrow() => ReturnTrueOrThrow() ? this : null!;

    /// <summary>
    /// A failure arrives as a faulted task and not as a direct throw. The counter falls at each
    /// call, even below zero: from 1, the first call fails and leaves 0, the next succeeds and
    /// leaves -1.
    /// </summary>
    public Task<bool> ConnectToNetwork(string userID) =>
        UpcomingExceptionCount-- > 0 ? Task.FromException<bool>(new IOException("no network")) : Task.FromResult(true);

    public void DisableAutomaticLoadRetries(AdKind kind, string unitId) => AdUnitsWithoutRetries.Add(unitId);

    public void LoadAd(AdKind kind, string unitId = "", int adCountToKeepLoaded = 0)
    {
        // Recorded before a possible exception, so failed attempts can be counted too.
        LoadRequests.Add((unitId, Time.GameSeconds, kind));
        if (UpcomingExceptionCount-- > 0)
            throw new IOException("no network");
        // The constant pattern matches NaN, which a comparison with == would not. Units without an
        // entry get 0 and go on to load.
        if (RevenueByAdUnit.GetValueOrDefault(unitId, 0) is double.NaN)
            return;
        AdEventOccurred?.Invoke(
            RevenueByAdUnit.GetValueOrDefault(unitId, 0) is { } revenue
                ? new(AdEventType.Loaded, kind, unitId, new(Name, Revenue: revenue))
                : new(AdEventType.LoadFailed, kind, unitId, Failure: new("NoFill", "none"))
        );
    }

    /// <summary>
    /// Ready means that LoadAd was called for this unit and that its entry is not null; showing an
    /// ad does not use it up.
    /// </summary>
    public bool IsAdReady(AdKind kind, string unitId = "") =>
        ReturnTrueOrThrow() && LoadRequests.Exists(load => load.Unit == unitId) && RevenueByAdUnit.GetValueOrDefault(unitId, 0) is not null;

    public void ShowAd(AdRequest request)
    {
        if (UpcomingExceptionCount-- > 0)
            throw new IOException("no network");
        ShownAds.Add(request);
    }

    /// <summary>
    /// The compiler fills in the name of the calling member, which is then looked up in
    /// NamesOfThrowingMembers.
    /// </summary>
    private bool ReturnTrueOrThrow([CallerMemberName] string member = "") =>
        NamesOfThrowingMembers.Contains(member) ? throw new IOException("no network") : true;

    public void RaiseAdEventWithoutDetails(AdEventType type) =>
        AdEventOccurred?.Invoke(new(type, ShownAds[^1].Kind, ShownAds[^1].AdUnitId));

    /// <summary>
    /// Uses the kind and unit of the last shown ad, so ShowAd must have succeeded before.
    /// </summary>
    public void RaiseAdEvent(AdEventType type, double revenue = 0) =>
        AdEventOccurred?.Invoke(new(type, ShownAds[^1].Kind, ShownAds[^1].AdUnitId, new(Name, Revenue: revenue)));
}
