/*
 * Maps a popup type to one action that opens it now and another that queues it for later.
 * OpenPopup and EnqueuePopup both go through Find, which throws for the types that IsRejected
 * names and looks up the others in Kinds. A type that is not rejected but has no entry, or whose
 * entry lacks the wanted action, is ignored without an error. Album popups also need an active
 * card collection.
 */
namespace VevazAzovaz.Popups;

/// <summary>Opens the few kinds of popup that need nothing but their feature.</summary>
internal static class PopupDPHelper
{
    /// <summary>
    /// Null marks a way that a type does not support: Calendar can only be queued, and
    /// OrlansSafeInfo can only be opened at once. The entries are lambdas, so state such as
    /// EndlessTreasureOfferHandler.Current is read when the popup is requested, not when the table
    /// is built.
    /// </summary>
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
        [PopupType.CardCollectionAlmostFinished] = OfAlbum<CardCollectionAlmostFinishedPopup>(),
        [PopupType.CardCollectionCardPackReward] = OfAlbum<CardCollectionCardPackRewardPopup>(),
        [PopupType.CardCollectionMain] = OfAlbum<CardCollectionMainPopup>(),
        [PopupType.CardCollectionStart] = OfAlbum<CardCollectionStartPopup>(),
        [PopupType.CardCollectionTeaser] = OfAlbum<CardCollectionTeaserPopup>(),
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
        // The rejection comes before the lookup, so adding an entry to Kinds is not enough for a
        // type that IsRejected still covers.
        if (IsRejected(popupType))
            throw new ArgumentOutOfRangeException(nameof(popupType), popupType, null);
        // A missing key gives the default pair (null, null), which the callers' null-conditional
        // Invoke turns into doing nothing.
        return Kinds.GetValueOrDefault(popupType);
    }

    /// <summary>
    /// Builds the pair of actions for one album popup. The constraint to CardCollectionPopup is
    /// what lets the same lambdas call Initialize with the album for each type.
    /// </summary>
    private static (Action, Action) OfAlbum<T>()
        where T : CardCollectionPopup
    {
        return (
            () => WithAlbum(album => PopupManager.Open<T>(popup => popup.Initialize(album))),
            () => WithAlbum(album => PopupManager.OpenLater<T>(popup => popup.Initialize(album)))
        );

        static void WithAlbum(Action<CardCollectionHandler> open)
        {
            // The album is looked up at each request, and without an active one nothing is opened
            // or queued. A queued popup keeps the album found at the time of queuing, because its
            // initializer captures it.
            if (CardCollectionHandlerManager.Current?.ActiveCardCollectionHandler is { } album)
                open(album);
        }
    }
}
