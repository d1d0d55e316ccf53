namespace RibbonRoom;

/// <summary>The ad network of the desktop build. It shows short clips instead of ads, and interstitials only to developers.</summary>
public sealed class LocalAdNetwork : IAdNetwork
{
    /// <summary>The simulated behavior of the ads. Cheats can change it to test the failures of a real network.</summary>
    public enum AdBehavior
    {
        On,
        None,
        Fail,
        Unpaid,
    }

    public event Action<AdEvent>? AdEventOccurred;

    public AdBehavior Behavior { get; set; }

    /// <summary>The simulated revenue of each ad in US dollars.</summary>
    public double RevenuePerAd { get; set; }

    public bool MustLoadAdsBeforeShowing => false;

    public bool SupportsAdKind(AdKind kind) => kind == AdKind.Rewarded || App.IsDeveloperMode;

    public Task<bool> ConnectToNetwork(string userID) => Task.FromResult(true);

    public void LoadAd(AdKind kind, string unitId = "", int adCountToKeepLoaded = 0) { }

    public bool IsAdReady(AdKind kind, string unitId = "") => SupportsAdKind(kind) && Behavior != AdBehavior.None;

    public void ShowAd(AdRequest request)
    {
        if (!IsAdReady(request.Kind) || Behavior == AdBehavior.Fail)
        {
            AdFailure failure = new("AdDisplayFailed", "The projector is stuck");
            AdEventOccurred?.Invoke(new(AdEventType.DisplayFailed, request.Kind, request.AdUnitId, Failure: failure));
            return;
        }
        RaiseAdEvent(AdEventType.Displayed);
        if (RevenuePerAd > 0)
            RaiseAdEvent(AdEventType.RevenuePaid);
        AdClip.PlayClip(
            request,
            onRewardEarned: () =>
            {
                if (request.Kind == AdKind.Rewarded && Behavior != AdBehavior.Unpaid)
                    RaiseAdEvent(AdEventType.RewardReceived);
            },
            onClosed: () => RaiseAdEvent(AdEventType.Hidden)
        );

        void RaiseAdEvent(AdEventType eventType)
        {
            AdInfo ad = new("salon", "SalonClip", RevenuePerAd, "exact");
            AdEventOccurred?.Invoke(new(eventType, request.Kind, request.AdUnitId, ad));
        }
    }
}
