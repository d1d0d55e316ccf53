using System.Runtime.CompilerServices;

namespace Tests.SdkTests;

/// <summary>An ad network that does what a test says.</summary>
internal sealed class TestNetwork : IAdNetwork
{
    public event Action<AdEvent>? AdEventOccurred;

    /// <summary>What a unit's ads earn; null for a unit that never has one, NaN for one that never answers. The others earn nothing.</summary>
    public Dictionary<string, double?> Revenue { get; } = [];

    /// <summary>The game's seconds at which each unit was asked for an ad.</summary>
    public List<(string Unit, double Time, AdKind Kind)> Loads { get; } = [];

    public List<AdRequest> Shown { get; } = [];

    public List<string> WithoutRetries { get; } = [];

    public string Name { get; set; } = "test";

    public bool HasClips { get; init; } = true;

    public bool NeedsLoading => Works();

    public bool HasAdsOfKind(AdKind kind) => Works() && (kind != AdKind.Rewarded || HasClips);

    /// <summary>So often it fails, and not in the way it should.</summary>
    public int Breakdowns { get; set; }

    /// <summary>What it throws on, by the names of its members, until it is mended.</summary>
    public string Broken { get; set; } = "";

    public IAdNetwork Make() => Works() ? this : null!;

    public Task<bool> ConnectToNetwork(string userID) =>
        Breakdowns-- > 0 ? Task.FromException<bool>(new IOException("no network")) : Task.FromResult(true);

    public void DisableAutomaticRetries(AdKind kind, string unit) => WithoutRetries.Add(unit);

    public void LoadAd(AdKind kind, string unit = "", int bufferSize = 0)
    {
        Loads.Add((unit, Time.GameSeconds, kind));
        if (Breakdowns-- > 0)
            throw new IOException("no network");
        if (Revenue.GetValueOrDefault(unit, 0) is double.NaN)
            return;
        AdEventOccurred?.Invoke(
            Revenue.GetValueOrDefault(unit, 0) is { } revenue
                ? new(AdEventType.Loaded, kind, unit, new(Name, Revenue: revenue))
                : new(AdEventType.LoadFailed, kind, unit, Failure: new("NoFill", "none"))
        );
    }

    public bool IsReady(AdKind kind, string unit = "") =>
        Works() && Loads.Exists(load => load.Unit == unit) && Revenue.GetValueOrDefault(unit, 0) is not null;

    public void ShowAd(AdRequest request)
    {
        if (Breakdowns-- > 0)
            throw new IOException("no network");
        Shown.Add(request);
    }

    private bool Works([CallerMemberName] string member = "") => Broken.Contains(member) ? throw new IOException("no network") : true;

    /// <summary>Not a word about the ad.</summary>
    public void TellOnly(AdEventType moment) => AdEventOccurred?.Invoke(new(moment, Shown[^1].Kind, Shown[^1].Unit));

    public void Tell(AdEventType moment, double revenue = 0) =>
        AdEventOccurred?.Invoke(new(moment, Shown[^1].Kind, Shown[^1].Unit, new(Name, Revenue: revenue)));
}
