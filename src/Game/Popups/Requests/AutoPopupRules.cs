namespace RibbonRoom;

/// <summary>
/// Decides which popups may open automatically on the home screen. Popups that the player has caused can always open. The others follow
/// these rules:
/// <list type="bullet">
/// <item>At most two open during one visit to the home screen, and only one of them can be an offer. Discovery boxes and icon tutorials
/// count, too. One popup that was delayed on an earlier day may exceed this limit. After a discovery box, so may invitations to events that
/// end within a day.</item>
/// <item>The daily gift and the tutorial of the shop always find a place.</item>
/// <item>No offer opens after the player has opened something on the home screen.</item>
/// <item>After a discovery box, these wait for the next visit, each at most once: offers, icon tutorials, and invitations that lead to a
/// tutorial.</item>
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

    /// <summary>The keys of the popups that had to wait because of the last discovery box, and because of the boxes before it.</summary>
    private HashSet<object> _popupKeysDelayedByLastDiscoveryBox = [],
        _popupKeysDelayedByEarlierDiscoveryBoxes = [];

    private long _lastPurchaseTimeMs = long.MinValue / 2;

    /// <summary>True if no tutorial is active or due, and nothing was bought a moment ago.</summary>
    public bool CanInterruptPlayer =>
        Math.Abs(DateUtils.GetCurrentUnixMilliseconds() - _lastPurchaseTimeMs) >= PopupPauseAfterPurchaseMs
        && Tutorials.ActiveStep == null
        && !Tutorials.IsCharacterSpeechOrFeatureTutorialDue;

    private bool CanOfferOpen => !_hasOpenedOfferInHomeVisit && !_hasPlayerOpenedSomethingInHomeVisit;

    public List<PopupRequest> GetAllowedRequests(List<PopupRequest> requests)
    {
        bool canInterruptPlayer = CanInterruptPlayer;
        var candidates = requests.FindAll(request => CanOpenNow(request, canInterruptPlayer));
        // One of the popups that may still open is reserved for the daily gift, which is lost tomorrow, and one for the tutorial of the
        // shop, which exists only at level 3. Other popups can wait.
        bool isGiftWaiting = candidates.Exists(request => request.Priority == PopupPriority.Gift);
        bool isShopTutorialWaiting = Tutorials.NextTutorialStepOnHomeScreen == TutorialStepId.ShopButton;
        int reservedPopupCount = (isGiftWaiting ? 1 : 0) + (isShopTutorialWaiting ? 1 : 0);
        int remainingPopupCount = MaxPopupsPerHomeVisit - _popupCountInHomeVisit - reservedPopupCount;
        return candidates.FindAll(request => IsWithinPopupLimitsOfHomeVisit(request, remainingPopupCount));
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
        if (_hasOpenedDiscoveryBoxInHomeVisit && MustWaitAfterDiscoveryBox(request))
            return false;
        if (request.WasDelayedFromEarlierDay && !_hasOpenedDelayedPopupInHomeVisit)
            return true;
        // The player may not return before the event ends.
        if (_hasOpenedDiscoveryBoxInHomeVisit && request.IsEventEndingSoon)
            return true;
        return remainingPopupCount > 0;
    }

    private bool MustWaitAfterDiscoveryBox(PopupRequest request)
    {
        // The box of a new level and a feature that this level unlocks are due together, even if an event began on an earlier day.
        var hasAlreadyWaited =
            (request.WasDelayedFromEarlierDay && !request.IsFeatureUnlockedByCurrentLevel)
            || _popupKeysDelayedByEarlierDiscoveryBoxes.Contains(request.PopupKey);
        return (request.Priority == PopupPriority.Offer || request.TutorialAfterPopup != TutorialStepId.None)
            && !request.IsEventEndingSoon
            && !hasAlreadyWaited;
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

    public bool WasPopupSeen(object popupKey) => _seenPopupKeys.Contains(popupKey);

    /// <summary>Marks a popup as seen. Returns false if the player has already seen it in this play session.</summary>
    public bool TryMarkPopupSeen(object popupKey) => _seenPopupKeys.Add(popupKey);

    /// <summary>
    /// Counts a popup or tutorial that no <see cref="PopupRequest"/> has opened. It opens even if the limit is reached, but fewer other
    /// popups can open after it.
    /// </summary>
    public void CountPopupOpenedWithoutRequest() => _popupCountInHomeVisit++;

    public void OnDiscoveryBoxOpened(List<PopupRequest> dueRequests)
    {
        _hasOpenedDiscoveryBoxInHomeVisit = true;
        _popupCountInHomeVisit++;
        // Each popup waits only once. Otherwise, a player who gets a box at nearly every visit would hardly ever see it.
        _popupKeysDelayedByEarlierDiscoveryBoxes.UnionWith(_popupKeysDelayedByLastDiscoveryBox);
        _popupKeysDelayedByLastDiscoveryBox = [.. dueRequests.Where(MustWaitAfterDiscoveryBox).Select(request => request.PopupKey)];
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
