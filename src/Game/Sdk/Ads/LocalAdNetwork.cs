namespace RibbonRoom;

/// <summary>
/// The desktop has no ad network. Who asks for a clip sees one of the salon's own, which advertises nothing. Developers also meet
/// interstitials, so that their rules can be played.
/// </summary>
public sealed class LocalAdNetwork : IAdNetwork
{
    /// <summary>Cheats make the ads misbehave as a network does.</summary>
    public enum AdBehavior
    {
        On,
        None,
        Fail,
        Unpaid,
    }

    public event Action<AdEvent>? AdEventOccurred;

    public AdBehavior Behavior { get; set; }

    /// <summary>What each ad earns, in US dollars.</summary>
    public double RevenuePerAd { get; set; }

    public bool NeedsLoading => false;

    public bool HasAdsOfKind(AdKind kind) => kind == AdKind.Rewarded || App.IsDeveloper;

    public Task<bool> ConnectToNetwork(string userID) => Task.FromResult(true);

    public void LoadAd(AdKind kind, string unit = "", int bufferSize = 0) { }

    public bool IsReady(AdKind kind, string unit = "") => HasAdsOfKind(kind) && Behavior != AdBehavior.None;

    public void ShowAd(AdRequest request)
    {
        if (!IsReady(request.Kind) || Behavior == AdBehavior.Fail)
        {
            Tell(AdEventType.DisplayFailed);
            return;
        }
        Tell(AdEventType.Displayed);
        if (RevenuePerAd > 0)
            Tell(AdEventType.RevenuePaid);
        AdClip.PlayClip(
            request,
            onRewardEarned: () =>
            {
                if (request.Kind == AdKind.Rewarded && Behavior != AdBehavior.Unpaid)
                    Tell(AdEventType.RewardReceived);
            },
            onClosed: () => Tell(AdEventType.Hidden)
        );

        void Tell(AdEventType moment) =>
            AdEventOccurred?.Invoke(
                moment == AdEventType.DisplayFailed
                    ? new(moment, request.Kind, request.Unit, Failure: new("AdDisplayFailed", "The projector is stuck"))
                    : new(moment, request.Kind, request.Unit, new("salon", "SalonClip", RevenuePerAd, "exact"))
            );
    }
}
