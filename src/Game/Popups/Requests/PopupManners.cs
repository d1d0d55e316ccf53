namespace VevazAzovaz.Popups;

/// <summary>
/// What may open by itself when the player comes home: two popups at most, one of them an offer, none over a lesson or right after a
/// purchase, and none twice in a sitting. Whatever is held back keeps waiting in the queue for the next time.
/// </summary>
public sealed class PopupManners
{
    public const int PopupsPerVisit = 2;
    public const long PurchasePeaceMs = 10 * 1000;
    public const long SittingBreakMs = 30 * 60 * 1000;

    private readonly HashSet<PopupType> _seenThisSitting = [];
    private int _openedThisVisit;
    private bool _hasOfferedThisVisit;
    private long _lastPurchase = long.MinValue / 2;

    public bool Allow(PopupRequest request) =>
        !request.ComesByItself
        || (
            _openedThisVisit < PopupsPerVisit
            && !(_hasOfferedThisVisit && IsOffer(request))
            && Math.Abs(DateUtils.CurrentMillisecond() - _lastPurchase) >= PurchasePeaceMs
            && !TutorialController.Instance.IsActiveTutorialExists()
            && !_seenThisSitting.Contains(request.RequestedPopupType)
        );

    /// <summary>What is for sale lets everything else go first.</summary>
    public static bool IsOffer(PopupRequest request) =>
        request.RequestedPopupType
            is PopupType.StarterPack
                or PopupType.SpecialOffer
                or PopupType.SpecialAddressableOffer
                or PopupType.FeatureAddressableOffer
                or PopupType.SegmentedDailyBundle
                or PopupType.EndlessTreasure
                or PopupType.OrlansSafe;

    public void Opened(PopupRequest request)
    {
        if (!request.ComesByItself)
            return;
        _openedThisVisit++;
        _hasOfferedThisVisit |= IsOffer(request);
        // Events know what they have said: the same kind of popup is their start and their farewell.
        if (request.PriorityData.PriorityLayer is not (PriorityLayer.RecurringEvent or PriorityLayer.BoardEvent))
            _seenThisSitting.Add(request.RequestedPopupType);
    }

    public void Purchased() => _lastPurchase = DateUtils.CurrentMillisecond();

    public void EndVisit() => (_openedThisVisit, _hasOfferedThisVisit) = (0, false);

    public void EndSitting()
    {
        EndVisit();
        _seenThisSitting.Clear();
    }
}
