namespace RibbonRoom;

/// <summary>
/// What may open by itself when the player comes home. What she leads to always does. Of the rest two come at a time, in the order of their
/// rank, one of them an offer; while the day's gift waits, one place is its own, and so has an invitation that has waited since yesterday. None
/// comes in a lesson or right after a purchase, and none twice in a sitting.
/// </summary>
public sealed class AutoPopupRules
{
    public const int MaxPopupsPerHomeVisit = 2;
    public const long PauseAfterPurchaseMs = 10 * 1000;
    public const long PlaySessionBreakMs = 30 * 60 * 1000;

    private readonly HashSet<object> _popupKeysSeenThisPlaySession = [];
    private int _popupsOpenedThisVisit;
    private bool _hasOpenedOfferThisVisit;
    private bool _hasOpenedDelayedPopupThisVisit;
    private long _lastPurchaseMs = long.MinValue / 2;

    /// <summary>No lesson is under way or follows what she has just closed, and nothing was bought just now.</summary>
    public bool CanInterruptPlayer =>
        Math.Abs(DateUtils.GetCurrentMilliseconds() - _lastPurchaseMs) >= PauseAfterPurchaseMs
        && TutorialController.Instance is { IsSpeechOrSequenceDue: false } lessons
        && !lessons.HasActiveStep();

    /// <summary>What may open now, of all that is due.</summary>
    public List<PopupRequest> GetAllowedRequests(List<PopupRequest> requests)
    {
        bool canInterruptPlayer = CanInterruptPlayer;
        var candidates = requests.FindAll(request => CanOpenNow(request, canInterruptPlayer));
        // News can wait for tomorrow, and today's gift cannot.
        bool isGiftWaiting = candidates.Exists(request => request.Priority == PopupPriority.Gift);
        int freePlaces = MaxPopupsPerHomeVisit - _popupsOpenedThisVisit - (isGiftWaiting ? 1 : 0);
        return candidates.FindAll(request => HasPlaceInThisVisit(request, freePlaces));
    }

    private bool CanOpenNow(PopupRequest request, bool canInterruptPlayer)
    {
        if (!TutorialController.Instance.CanStartTopic(request.Tutorial))
            return false;
        if (request.IsCausedByPlayer)
            return true;
        return canInterruptPlayer && !_popupKeysSeenThisPlaySession.Contains(request.PopupKey);
    }

    private bool HasPlaceInThisVisit(PopupRequest request, int freePlaces)
    {
        if (request.IsCausedByPlayer || request.Priority == PopupPriority.Gift)
            return true;
        if (request.WasDelayedBefore && !_hasOpenedDelayedPopupThisVisit)
            return true;
        bool isSecondOffer = _hasOpenedOfferThisVisit && request.Priority == PopupPriority.Offer;
        return freePlaces > 0 && !isSecondOffer;
    }

    public void OnPopupOpened(PopupRequest request)
    {
        if (request.IsCausedByPlayer)
            return;
        _popupsOpenedThisVisit++;
        _hasOpenedOfferThisVisit |= request.Priority == PopupPriority.Offer;
        _hasOpenedDelayedPopupThisVisit |= request.WasDelayedBefore;
        _popupKeysSeenThisPlaySession.Add(request.PopupKey);
    }

    /// <summary>For an offer that follows another popup. False if the player has seen it in this sitting.</summary>
    public bool TryMarkPopupSeen(object popupKey) => _popupKeysSeenThisPlaySession.Add(popupKey);

    /// <summary>It is never held back, but takes one of the visit's places.</summary>
    public void OnEventEndPopupOpened() => _popupsOpenedThisVisit++;

    public void OnPurchased() => _lastPurchaseMs = DateUtils.GetCurrentMilliseconds();

    public void EndHomeVisit()
    {
        _popupsOpenedThisVisit = 0;
        _hasOpenedOfferThisVisit = false;
        _hasOpenedDelayedPopupThisVisit = false;
    }

    public void EndPlaySession()
    {
        EndHomeVisit();
        _popupKeysSeenThisPlaySession.Clear();
    }
}
