namespace RibbonRoom;

/// <summary>
/// Decides which popups may open automatically on the home screen. Popups that the player has caused can always open. Of all others, at
/// most two can open during one visit to the home screen, and only one of them can be an offer. One popup that was delayed on an earlier
/// day may exceed this limit. No automatic popup opens during a tutorial or right after a purchase, and none opens twice in a play session.
/// </summary>
public sealed class AutoPopupRules
{
    public const int MaxPopupsPerHomeVisit = 2;
    public const long PopupPauseAfterPurchaseMs = 10 * 1000;
    public const long MinMsBetweenPlaySessions = 30 * 60 * 1000;

    private readonly HashSet<object> _seenPopupKeys = [];
    private int _popupCountInHomeVisit;
    private bool _hasOpenedOfferInHomeVisit;
    private bool _hasOpenedDelayedPopupInHomeVisit;
    private long _lastPurchaseTimeMs = long.MinValue / 2;

    /// <summary>True if no tutorial is active or due, and nothing was bought a moment ago.</summary>
    public bool CanInterruptPlayer =>
        Math.Abs(DateUtils.GetCurrentUnixMilliseconds() - _lastPurchaseTimeMs) >= PopupPauseAfterPurchaseMs
        && TutorialController.Instance is { IsCharacterSpeechOrFeatureTutorialDue: false } tutorials
        && !tutorials.HasActiveStep();

    public List<PopupRequest> GetAllowedRequests(List<PopupRequest> requests)
    {
        bool canInterruptPlayer = CanInterruptPlayer;
        var candidates = requests.FindAll(request => CanOpenNow(request, canInterruptPlayer));
        // If the daily gift is due, one of the remaining popups is reserved for it, because the gift is lost tomorrow, while other popups
        // can wait.
        bool isGiftWaiting = candidates.Exists(request => request.Priority == PopupPriority.Gift);
        int freePlaces = MaxPopupsPerHomeVisit - _popupCountInHomeVisit - (isGiftWaiting ? 1 : 0);
        return candidates.FindAll(request => IsWithinPopupLimitsOfHomeVisit(request, freePlaces));
    }

    private bool CanOpenNow(PopupRequest request, bool canInterruptPlayer)
    {
        if (!TutorialController.Instance.CanStartTutorialTopic(request.TutorialAfterPopup))
            return false;
        if (request.IsCausedByPlayer)
            return true;
        return canInterruptPlayer && !_seenPopupKeys.Contains(request.PopupKey);
    }

    private bool IsWithinPopupLimitsOfHomeVisit(PopupRequest request, int remainingPopupCount)
    {
        if (request.IsCausedByPlayer || request.Priority == PopupPriority.Gift)
            return true;
        if (request.WasDelayedFromEarlierDay && !_hasOpenedDelayedPopupInHomeVisit)
            return true;
        bool isSecondOffer = _hasOpenedOfferInHomeVisit && request.Priority == PopupPriority.Offer;
        return remainingPopupCount > 0 && !isSecondOffer;
    }

    public void CountPopupAndMarkSeen(PopupRequest request)
    {
        if (request.IsCausedByPlayer)
            return;
        _popupCountInHomeVisit++;
        _hasOpenedOfferInHomeVisit |= request.Priority == PopupPriority.Offer;
        _hasOpenedDelayedPopupInHomeVisit |= request.WasDelayedFromEarlierDay;
        _seenPopupKeys.Add(request.PopupKey);
    }

    /// <summary>Marks a popup as seen. Returns false if the player has already seen it in this play session.</summary>
    public bool TryMarkPopupSeen(object popupKey) => _seenPopupKeys.Add(popupKey);

    /// <summary>
    /// Counts the end popup of an event. It opens even if the limit is reached, but fewer other popups can open after it.
    /// </summary>
    public void OnEventEndPopupOpened() => _popupCountInHomeVisit++;

    public void OnPurchased() => _lastPurchaseTimeMs = DateUtils.GetCurrentUnixMilliseconds();

    public void ResetPopupLimitsOfHomeVisit()
    {
        _popupCountInHomeVisit = 0;
        _hasOpenedOfferInHomeVisit = false;
        _hasOpenedDelayedPopupInHomeVisit = false;
    }

    public void ResetPopupLimitsOfPlaySession()
    {
        ResetPopupLimitsOfHomeVisit();
        _seenPopupKeys.Clear();
    }
}
