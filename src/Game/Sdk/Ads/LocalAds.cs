namespace RibbonRoom;

/// <summary>
/// The desktop has no ad network. Who asks for a clip sees one of the salon's own, which advertises nothing. Developers also meet
/// interstitials, so that their rules can be played.
/// </summary>
public sealed class LocalAds : IAds
{
    /// <summary>Cheats make the ads misbehave as a network does.</summary>
    public enum AdBehavior
    {
        On,
        None,
        Fail,
        Unpaid,
    }

    public event Action<AdEvent>? Noticed;

    public AdBehavior Mood { get; set; }

    /// <summary>What each ad earns, in US dollars.</summary>
    public double Revenue { get; set; }

    public bool NeedsLoading => false;

    public bool Has(AdKind kind) => kind == AdKind.Rewarded || App.IsDeveloper;

    public Task<bool> Connect(string userID) => Task.FromResult(true);

    public void Load(AdKind kind, string unit = "", int keep = 0) { }

    public bool IsReady(AdKind kind, string unit = "") => Has(kind) && Mood != AdBehavior.None;

    public void Show(AdRequest request)
    {
        if (!IsReady(request.Kind) || Mood == AdBehavior.Fail)
        {
            Tell(AdEventType.DisplayFailed);
            return;
        }
        Tell(AdEventType.Displayed);
        if (Revenue > 0)
            Tell(AdEventType.RevenuePaid);
        AdClip.Play(
            request,
            earned: () =>
            {
                if (request.Kind == AdKind.Rewarded && Mood != AdBehavior.Unpaid)
                    Tell(AdEventType.RewardReceived);
            },
            closed: () => Tell(AdEventType.Hidden)
        );

        void Tell(AdEventType moment) =>
            Noticed?.Invoke(
                moment == AdEventType.DisplayFailed
                    ? new(moment, request.Kind, request.Unit, Failure: new("AdDisplayFailed", "The projector is stuck"))
                    : new(moment, request.Kind, request.Unit, new("salon", "SalonClip", Revenue, "exact"))
            );
    }
}
