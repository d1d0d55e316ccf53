/*
 * Answers ad requests without a network: a rewarded request plays a SalonClip, whose two callbacks
 * become the RewardReceived and Hidden notices, and an interstitial is refused with a failure
 * notice.
 */
namespace VevazAzovaz.Sdk;

/// <summary>The desktop has no ad network. Who asks for a clip sees one of the salon's own, which advertises nothing.</summary>
public sealed class LocalAds : IAds
{
    private static readonly AdInfo Clip = new("salon", nameof(SalonClip));

    public event Action<AdNotice>? Noticed;

    public bool Has(AdKind kind) => kind == AdKind.Rewarded;

    public Task<bool> Connect(string userID) => Task.FromResult(true);

    /// <summary>
    /// The answer is raised before this method returns, so a listener has to subscribe before it
    /// calls Load.
    /// </summary>
    public void Load(AdKind kind, string unit = "") => Tell(Has(kind) ? AdMoment.Loaded : AdMoment.LoadFailed, kind, unit);

    public bool IsReady(AdKind kind, string unit = "") => Has(kind);

    public void Show(AdRequest request)
    {
        if (!Has(request.Kind))
        {
            Tell(AdMoment.DisplayFailed, request.Kind, request.Unit);
            return;
        }
        // Raised before the clip starts, so that it precedes the notices of the reward and the
        // closing.
        Tell(AdMoment.Displayed, request.Kind, request.Unit);
        SalonClip.Play(
            request,
            earned: () => Tell(AdMoment.RewardReceived, request.Kind, request.Unit),
            closed: () => Tell(AdMoment.Hidden, request.Kind, request.Unit)
        );
    }

    /// <summary>
    /// The two failure moments carry a Failure and no Ad; the others carry the shared Clip, whose
    /// revenue is 0.
    /// </summary>
    private void Tell(AdMoment moment, AdKind kind, string unit) =>
        Noticed?.Invoke(
            moment is AdMoment.LoadFailed or AdMoment.DisplayFailed
                ? new(moment, kind, unit, Failure: new("NoFill", "There are no ads of this kind"))
                : new(moment, kind, unit, Clip)
        );
}
