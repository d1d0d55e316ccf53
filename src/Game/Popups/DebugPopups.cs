/*
 * Maps each popup type of the debug panel to two actions, one that opens the popup at once and one
 * that queues it until PopupManager is idle. OpenPopup and QueuePopup look up the pair and run
 * their half, and a half that is null does nothing. The card album popups share
 * CreateAlbumActions, which looks up the current album when the action runs and not when the table
 * is built.
 */
namespace RibbonRoom;

/// <summary>The popups that testers can open from the debug panel.</summary>
public enum PopupType
{
    /// <summary>
    /// The numbers are explicit and have gaps, so a member's value does not depend on its place in
    /// the list.
    /// </summary>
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

/// <summary>Opens popups from the debug panel. They need no further data to open.</summary>
internal static class DebugPopups
{
    /// <summary>
    /// A null action means that the type is known but cannot be opened in this way: SafeInfo opens
    /// but does not queue, and Calendar queues but does not open. A type without an entry throws
    /// instead, so a new member needs an entry here.
    /// </summary>
    private static readonly Dictionary<PopupType, (Action? Open, Action? Enqueue)> ActionsByPopupType = new()
    {
        [PopupType.None] = (null, null),
        [PopupType.Safe] = (
            () => PopupManager.Open<SafePopup>(popup => popup.Initialize(), isAutomatic: true),
            () => PopupManager.OpenWhenIdle<SafePopup>(popup => popup.Initialize())
        ),
        [PopupType.SafeInfo] = (() => PopupManager.Open<SafeInfoPopup>(popup => popup.Initialize()), null),
        [PopupType.Calendar] = (null, () => PopupManager.OpenWhenIdle<CalendarPopup>(popup => popup.Initialize())),
        [PopupType.EndlessTreasure] = (null, () =>
            PopupManager.OpenWhenIdle<EndlessTreasurePopup>(popup => popup.Initialize(), EndlessTreasureHandler.Current?.PopupViewName)
        ),
        [PopupType.CardCollectionAlmostFinished] = CreateAlbumActions<CardAlbumAlmostFinishedPopup>(),
        [PopupType.CardCollectionCardPackReward] = CreateAlbumActions<CardPackOpeningPopup>(album => album.PackHandler.IsPackOpen),
        [PopupType.CardCollectionMain] = CreateAlbumActions<CardAlbumMainPopup>(),
        [PopupType.CardCollectionStart] = CreateAlbumActions<CardAlbumStartPopup>(),
        [PopupType.CardCollectionTeaser] = CreateAlbumActions<CardAlbumTeaserPopup>(),
    };

    /// <exception cref="ArgumentOutOfRangeException">The popup cannot be opened without further data.</exception>
    public static void OpenPopup(PopupType popupType) => GetOpenAndQueueActions(popupType).Open?.Invoke();

    /// <inheritdoc cref="OpenPopup"/>
    public static void QueuePopup(PopupType popupType) => GetOpenAndQueueActions(popupType).Enqueue?.Invoke();

    public static void RequestCheckForDuePopups() => PopupManager.RequestCheckForDuePopups();

    private static (Action? Open, Action? Enqueue) GetOpenAndQueueActions(PopupType popupType) =>
        ActionsByPopupType.TryGetValue(popupType, out var kind)
            ? kind
            : throw new ArgumentOutOfRangeException(nameof(popupType), popupType, null);

    /// <summary>
    /// Both actions keep canOpen and check it at the moment of the request. A queued popup is not
    /// checked again when it opens later, and it gets the album that was current when it was
    /// queued.
    /// </summary>
    private static (Action Open, Action Enqueue) CreateAlbumActions<T>(Predicate<CardAlbumHandler>? canOpen = null)
        where T : CardAlbumPopup
    {
        return (
            () => WithAlbum(album => PopupManager.Open<T>(popup => popup.Initialize(album))),
            () => WithAlbum(album => PopupManager.OpenWhenIdle<T>(popup => popup.Initialize(album)))
        );

        void WithAlbum(Action<CardAlbumHandler> open)
        {
            // Without a current album, the request is dropped silently.
            if (CardAlbumManager.Current?.CurrentAlbum is not { } album)
                return;
            // Without a condition, the comparison is null == false, which is not true, so the
            // popup opens.
            if (canOpen?.Invoke(album) == false)
                throw new CheatRefusedException("No pack is open");
            open(album);
        }
    }
}
