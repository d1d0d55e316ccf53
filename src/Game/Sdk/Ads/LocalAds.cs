namespace RibbonRoom;

/// <summary>
/// The desktop has no ad network. Who asks for a clip sees one of the salon's own, which advertises nothing. Developers also meet
/// interstitials, so that their rules can be played.
/// </summary>
public sealed class LocalAds : IAds
{
    /// <summary>Cheats make the ads misbehave as a network does.</summary>
    public enum Temper
    {
        On,
        None,
        Fail,
        Unpaid,
    }

    public event Action<AdNotice>? Noticed;

    public Temper Mood { get; set; }

    /// <summary>What each ad earns, in US dollars.</summary>
    public double Revenue { get; set; }

    public bool NeedsLoading => false;

    public bool Has(AdKind kind) => kind == AdKind.Rewarded || App.IsDeveloper;

    public Task<bool> Connect(string userID) => Task.FromResult(true);

    public void Load(AdKind kind, string unit = "", int keep = 0) { }

    public bool IsReady(AdKind kind, string unit = "") => Has(kind) && Mood != Temper.None;

    public void Show(AdRequest request)
    {
        if (!IsReady(request.Kind) || Mood == Temper.Fail)
        {
            Tell(AdMoment.DisplayFailed);
            return;
        }
        Tell(AdMoment.Displayed);
        if (Revenue > 0)
            Tell(AdMoment.RevenuePaid);
        SalonClip.Play(
            request,
            earned: () =>
            {
                if (request.Kind == AdKind.Rewarded && Mood != Temper.Unpaid)
                    Tell(AdMoment.RewardReceived);
            },
            closed: () => Tell(AdMoment.Hidden)
        );

        void Tell(AdMoment moment) =>
            Noticed?.Invoke(
                moment == AdMoment.DisplayFailed
                    ? new(moment, request.Kind, request.Unit, Failure: new("AdDisplayFailed", "The projector is stuck"))
                    : new(moment, request.Kind, request.Unit, new("salon", nameof(SalonClip), Revenue, "exact"))
            );
    }
}
