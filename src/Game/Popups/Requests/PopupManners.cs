namespace VevazAzovaz.Popups;

/// <summary>
/// What may open by itself when the player comes home: two popups at most, one of them an offer, none over a lesson or right after a
/// purchase, and none twice in a sitting. Whatever is held back keeps waiting in the queue for the next time, so news goes before what
/// comes every day: who comes home once a day would never hear of it.
/// </summary>
public sealed class PopupManners
{
    public const int PopupsPerVisit = 2;
    public const int LastTurn = 3;
    public const long PurchasePeaceMs = 10 * 1000;
    public const long SittingBreakMs = 30 * 60 * 1000;

    private readonly HashSet<object> _seenThisSitting = [];
    private int _openedThisVisit;
    private bool _hasOfferedThisVisit;
    private long _lastPurchase = long.MinValue / 2;

    /// <summary>What leads to a lesson comes when that lesson may begin.</summary>
    public bool Allow(PopupRequest request) => TutorialController.Instance.MayBegin(request.Lesson) && IsPolite(request);

    /// <summary>No lesson is under way, and nothing was bought just now.</summary>
    public bool IsCalm =>
        Math.Abs(DateUtils.CurrentMillisecond() - _lastPurchase) >= PurchasePeaceMs
        && !TutorialController.Instance.IsActiveTutorialExists();

    private bool IsPolite(PopupRequest request) =>
        !request.ComesByItself
        || (
            IsCalm
            && _openedThisVisit < PopupsPerVisit
            && !(_hasOfferedThisVisit && IsOffer(request))
            && !_seenThisSitting.Contains(request.Identity)
        );

    /// <summary>Whose turn it is, the smallest first. Within a turn requests keep their own order.</summary>
    public int TurnOf(PopupRequest request) =>
        // A gift that was paid for is no offer any more.
        request.ComesByItself && IsOffer(request)
            ? LastTurn
        : IsDaily(request) ? 1
        // A lesson leads away from home, so the day's gift is taken first.
        : request.LeadsToLesson && _openedThisVisit == 0 ? 2
        : 0;

    /// <summary>What is for sale lets everything else go first.</summary>
    private static bool IsOffer(PopupRequest request) =>
        request.IsOffer
        || request.RequestedPopupType
            is PopupType.StarterPack
                or PopupType.SpecialOffer
                or PopupType.SpecialAddressableOffer
                or PopupType.FeatureAddressableOffer
                or PopupType.SegmentedDailyBundle
                or PopupType.EndlessTreasure
                or PopupType.OrlansSafe;

    /// <summary>It will come again tomorrow, and has an icon meanwhile.</summary>
    private static bool IsDaily(PopupRequest request) =>
        request is { ComesByItself: true, RequestedPopupType: PopupType.Calendar or PopupType.DailyChallenge };

    public void Opened(PopupRequest request)
    {
        if (!request.ComesByItself)
            return;
        _openedThisVisit++;
        _hasOfferedThisVisit |= IsOffer(request);
        // Events know what they have said: the same kind of popup is their start and their farewell.
        if (request.PriorityData.PriorityLayer is not (PriorityLayer.RecurringEvent or PriorityLayer.BoardEvent))
            _seenThisSitting.Add(request.Identity);
    }

    /// <summary>It is never held back, but takes one of the visit's places.</summary>
    public void SaidGoodbye() => _openedThisVisit++;

    public void Purchased() => _lastPurchase = DateUtils.CurrentMillisecond();

    public void EndVisit() => (_openedThisVisit, _hasOfferedThisVisit) = (0, false);

    public void EndSitting()
    {
        EndVisit();
        _seenThisSitting.Clear();
    }
}
