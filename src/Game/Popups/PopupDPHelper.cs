namespace VevazAzovaz.Popups;

/// <summary>Opens the few kinds of popup that need nothing but their feature.</summary>
internal static class PopupDPHelper
{
    private static readonly Dictionary<PopupType, (Action? Open, Action? Enqueue)> Kinds = new()
    {
        [PopupType.OrlansSafe] = (
            () => PopupManager.Open<OrlanSafeMainPopup>(popup => popup.Initialize(), byItself: true),
            () => PopupManager.OpenLater<OrlanSafeMainPopup>(popup => popup.Initialize())
        ),
        [PopupType.OrlansSafeInfo] = (() => PopupManager.Open<OrlanSafeInfoPopup>(popup => popup.Initialize()), null),
        [PopupType.Calendar] = (null, () => PopupManager.OpenLater<CalendarPopup>(popup => popup.Initialize())),
        [PopupType.EndlessTreasure] = (null, () =>
            PopupManager.OpenLater<EndlessTreasureUIController>(popup => popup.Initialize(), EndlessTreasureOfferHandler.Current?.PopupView)
        ),
    };

    /// <summary>These need an occasion of their own, and would fail without it.</summary>
    private static bool IsRejected(PopupType popupType) =>
        popupType
            is PopupType.BoardEventTutorial
                or PopupType.BoosterPopup
                or PopupType.CardCollectionInfo
                or PopupType.CardCollectionProbability
                or PopupType.DailyChallenge
                or PopupType.DailyChallengePickChestConceptReward
                or PopupType.DailyChallengeWeekInfo
                or PopupType.ArchiveTask
                or PopupType.InventoryInfo
                or (>= PopupType.RecurringEventTeaser and <= PopupType.RecurringEventMiniBoardProgressionCongrats)
                or PopupType.SeasonPassPurchaseSuccess
                or PopupType.SeasonPass
                or PopupType.TermsPrivacy
                or PopupType.Inbox
                or PopupType.InboxMail
                or PopupType.Shop
                or >= PopupType.QuitPopup
                or < PopupType.None;

    /// <exception cref="ArgumentOutOfRangeException">The kind cannot be opened by itself.</exception>
    public static void OpenPopup(PopupType popupType) => Find(popupType).Open?.Invoke();

    /// <inheritdoc cref="OpenPopup"/>
    public static void EnqueuePopup(PopupType popupType) => Find(popupType).Enqueue?.Invoke();

    public static void ShowAutoPopups() => PopupManager.InvokePopups();

    private static (Action? Open, Action? Enqueue) Find(PopupType popupType)
    {
        if (IsRejected(popupType))
            throw new ArgumentOutOfRangeException(nameof(popupType), popupType, null);
        // Jokers and the star store are only opened from the album.
        var isOfAlbum =
            popupType is >= PopupType.CardCollectionAlmostFinished and <= PopupType.CardCollectionTeaser
            && popupType is not (PopupType.CardCollectionJokerCard or PopupType.CardCollectionStarStore);
        if (!isOfAlbum || CardCollectionHandlerManager.Current?.ActiveCardCollectionHandler is not { } album)
            return Kinds.GetValueOrDefault(popupType);
        return (() => PopupManager.ShowCardCollection(album, popupType), () => PopupManager.EnqueueCardCollection(album, popupType));
    }
}
