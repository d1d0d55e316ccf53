namespace RibbonRoom;

/// <summary>
/// Decides which popups may open automatically on the home screen. Popups that the player has caused can always open. The others follow
/// these rules:
/// <list type="bullet">
/// <item>At most two open during one visit to the home screen, and only one of them can be an offer. Discovery boxes and tutorials of icons
/// count, too. One popup that was delayed on an earlier day may exceed this limit.</item>
/// <item>No offer opens after a discovery box, after the player has opened something on the home screen, or while an icon's tutorial is
/// due.</item>
/// <item>After a discovery box, the tutorials of icons wait for the next visit. So does an invitation that a tutorial follows, but only
/// once.</item>
/// <item>No popup opens during a tutorial or right after a purchase, and none opens twice in a play session.</item>
/// </list>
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
    private bool _hasOpenedDiscoveryBoxInHomeVisit;
    private bool _hasPlayerOpenedSomethingInHomeVisit;

    /// <summary>The invitations that must wait for the next visit, because a tutorial would follow them.</summary>
    private HashSet<object> _invitationKeysDelayedByDiscoveryBox = [];

    private long _lastPurchaseTimeMs = long.MinValue / 2;

    /// <summary>True if no tutorial is active or due, and nothing was bought a moment ago.</summary>
    public bool CanInterruptPlayer =>
        Math.Abs(DateUtils.GetCurrentUnixMilliseconds() - _lastPurchaseTimeMs) >= PopupPauseAfterPurchaseMs
        && Tutorials.ActiveStep == null
        && !Tutorials.IsCharacterSpeechOrFeatureTutorialDue;

    /// <summary>False if the visit to the home screen already has a discovery box to explain.</summary>
    public bool CanIconTutorialStart => !_hasOpenedDiscoveryBoxInHomeVisit;

    private bool CanOfferOpen =>
        !_hasOpenedOfferInHomeVisit
        && !_hasOpenedDiscoveryBoxInHomeVisit
        && !_hasPlayerOpenedSomethingInHomeVisit
        && Tutorials.NextFeatureTutorialStepOnHomeScreen == TutorialStepId.None;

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
        if (!Tutorials.CanTopicStart(request.TutorialAfterPopup))
            return false;
        if (request.IsCausedByPlayer)
            return true;
        return canInterruptPlayer && !_seenPopupKeys.Contains(request.PopupKey);
    }

    private bool IsWithinPopupLimitsOfHomeVisit(PopupRequest request, int remainingPopupCount)
    {
        if (request.IsCausedByPlayer || request.Priority == PopupPriority.Gift)
            return true;
        if (request.Priority == PopupPriority.Offer && !CanOfferOpen)
            return false;
        if (request.IsIconTutorial && !CanIconTutorialStart)
            return false;
        if (_hasOpenedDiscoveryBoxInHomeVisit && _invitationKeysDelayedByDiscoveryBox.Contains(request.PopupKey))
            return false;
        if (request.WasDelayedFromEarlierDay && !_hasOpenedDelayedPopupInHomeVisit)
            return true;
        return remainingPopupCount > 0;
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

    /// <summary>Counts the tutorial of an icon that no <see cref="PopupRequest"/> has started.</summary>
    public void OnIconTutorialStarted() => _popupCountInHomeVisit++;

    public void OnDiscoveryBoxOpened(List<PopupRequest> dueRequests)
    {
        _hasOpenedDiscoveryBoxInHomeVisit = true;
        _popupCountInHomeVisit++;
        // An invitation that has already waited does not wait again, because the next visit may bring another box.
        _invitationKeysDelayedByDiscoveryBox =
        [
            .. dueRequests
                .Where(request => request.TutorialAfterPopup != TutorialStepId.None)
                .Select(request => request.PopupKey)
                .Except(_invitationKeysDelayedByDiscoveryBox),
        ];
    }

    /// <summary>Call this when the player clicks a button of the home screen itself, and not of a popup.</summary>
    public void OnHomeScreenButtonClicked() => _hasPlayerOpenedSomethingInHomeVisit = true;

    public void OnPurchased() => _lastPurchaseTimeMs = DateUtils.GetCurrentUnixMilliseconds();

    public void ResetPopupLimitsOfHomeVisit()
    {
        _popupCountInHomeVisit = 0;
        _hasOpenedOfferInHomeVisit = false;
        _hasOpenedDelayedPopupInHomeVisit = false;
        _hasOpenedDiscoveryBoxInHomeVisit = false;
        _hasPlayerOpenedSomethingInHomeVisit = false;
    }

    public void ResetPopupLimitsOfPlaySession()
    {
        ResetPopupLimitsOfHomeVisit();
        _seenPopupKeys.Clear();
    }
}
