namespace RibbonRoom;

/// <summary>
/// What may open by itself when the player comes home. What she leads to always does. Of the rest two come at a time, in the order of their
/// rank, one of them an offer; while the day's gift waits, one place is its own, and so has an invitation that has waited since yesterday. None
/// comes in a lesson or right after a purchase, and none twice in a sitting.
/// </summary>
public sealed class AutoPopupRules
{
    public const int PopupsPerVisit = 2;
    public const long PurchasePeaceMs = 10 * 1000;
    public const long SittingBreakMs = 30 * 60 * 1000;

    private readonly HashSet<object> _seenThisSitting = [];
    private int _openedThisVisit;
    private bool _hasOfferedThisVisit;
    private bool _hasCaughtUpThisVisit;
    private long _lastPurchase = long.MinValue / 2;

    /// <summary>No lesson is under way or follows what she has just closed, and nothing was bought just now.</summary>
    public bool IsCalm =>
        Math.Abs(DateUtils.CurrentMillisecond() - _lastPurchase) >= PurchasePeaceMs
        && TutorialController.Instance is { IsAboutToSpeak: false } lessons
        && !lessons.IsActiveTutorialExists();

    /// <summary>What may open now, of all that is due.</summary>
    public List<PopupRequest> Admit(List<PopupRequest> due)
    {
        var (isCalm, lessons) = (IsCalm, TutorialController.Instance);
        var welcome = due.FindAll(request =>
            lessons.MayBegin(request.Lesson) && (request.IsHers || (isCalm && !_seenThisSitting.Contains(request.Key)))
        );
        // News can wait for tomorrow, and today's gift cannot.
        int places = PopupsPerVisit - _openedThisVisit - (welcome.Exists(request => request.Rank == PopupPriority.Gift) ? 1 : 0);
        return welcome.FindAll(request =>
            request.IsHers
            || request.Rank == PopupPriority.Gift
            || (request.IsLate && !_hasCaughtUpThisVisit)
            || (places > 0 && !(_hasOfferedThisVisit && request.Rank == PopupPriority.Offer))
        );
    }

    public void Opened(PopupRequest request)
    {
        if (request.IsHers)
            return;
        _openedThisVisit++;
        _hasOfferedThisVisit |= request.Rank == PopupPriority.Offer;
        _hasCaughtUpThisVisit |= request.IsLate;
        _seenThisSitting.Add(request.Key);
    }

    /// <summary>For an offer that follows another popup. False if the player has seen it in this sitting.</summary>
    public bool NoteSeen(object key) => _seenThisSitting.Add(key);

    /// <summary>It is never held back, but takes one of the visit's places.</summary>
    public void SaidGoodbye() => _openedThisVisit++;

    public void Purchased() => _lastPurchase = DateUtils.CurrentMillisecond();

    public void EndVisit() => (_openedThisVisit, _hasOfferedThisVisit, _hasCaughtUpThisVisit) = (0, false, false);

    public void EndSitting()
    {
        EndVisit();
        _seenThisSitting.Clear();
    }
}
