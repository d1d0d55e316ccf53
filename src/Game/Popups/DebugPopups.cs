namespace RibbonRoom;

/// <summary>The kinds of popup that testers can open from their panel. They know them by number.</summary>
public enum PopupType
{
    None = 0,
    Calendar = 11,
    CardCollectionAlmostFinished = 12,
    CardCollectionCardPackReward = 13,
    CardCollectionMain = 16,
    CardCollectionStart = 19,
    CardCollectionTeaser = 20,
    EndlessTreasure = 32,
    Safe = 39,
    SafeInfo = 40,
}

/// <summary>Opens the few kinds of popup that need nothing but their feature.</summary>
internal static class DebugPopups
{
    private static readonly Dictionary<PopupType, (Action? Open, Action? Enqueue)> Kinds = new()
    {
        [PopupType.None] = (null, null),
        [PopupType.Safe] = (
            () => PopupManager.Open<SafePopup>(popup => popup.Initialize(), byItself: true),
            () => PopupManager.OpenLater<SafePopup>(popup => popup.Initialize())
        ),
        [PopupType.SafeInfo] = (() => PopupManager.Open<SafeInfoPopup>(popup => popup.Initialize()), null),
        [PopupType.Calendar] = (null, () => PopupManager.OpenLater<CalendarPopup>(popup => popup.Initialize())),
        [PopupType.EndlessTreasure] = (null, () =>
            PopupManager.OpenLater<EndlessTreasureUIController>(popup => popup.Initialize(), EndlessTreasureOfferHandler.Current?.PopupView)
        ),
        [PopupType.CardCollectionAlmostFinished] = OfAlbum<CardCollectionAlmostFinishedPopup>(),
        [PopupType.CardCollectionCardPackReward] = OfAlbum<CardCollectionCardPackRewardPopup>(album =>
            album.CardPackRewardController.IsPackOpen
        ),
        [PopupType.CardCollectionMain] = OfAlbum<CardCollectionMainPopup>(),
        [PopupType.CardCollectionStart] = OfAlbum<CardCollectionStartPopup>(),
        [PopupType.CardCollectionTeaser] = OfAlbum<CardCollectionTeaserPopup>(),
    };

    /// <exception cref="ArgumentOutOfRangeException">The kind cannot be opened by itself.</exception>
    public static void OpenPopup(PopupType popupType) => Find(popupType).Open?.Invoke();

    /// <inheritdoc cref="OpenPopup"/>
    public static void EnqueuePopup(PopupType popupType) => Find(popupType).Enqueue?.Invoke();

    public static void ShowAutoPopups() => PopupManager.LookAgain();

    private static (Action? Open, Action? Enqueue) Find(PopupType popupType) =>
        Kinds.TryGetValue(popupType, out var kind) ? kind : throw new ArgumentOutOfRangeException(nameof(popupType), popupType, null);

    private static (Action, Action) OfAlbum<T>(Predicate<CardCollectionHandler>? hasOccasion = null)
        where T : CardCollectionPopup
    {
        return (
            () => WithAlbum(album => PopupManager.Open<T>(popup => popup.Initialize(album))),
            () => WithAlbum(album => PopupManager.OpenLater<T>(popup => popup.Initialize(album)))
        );

        void WithAlbum(Action<CardCollectionHandler> open)
        {
            if (CardCollectionHandlerManager.Current?.ActiveCardCollectionHandler is not { } album)
                return;
            if (hasOccasion?.Invoke(album) == false)
                throw new CheatRefusedException("No pack is open");
            open(album);
        }
    }
}
