/// <summary>The popups that testers can open from the debug panel.</summary>
public enum DebugPopupType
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

public sealed partial class DebugOptions
{
    private const string PopupsMenuGroup = "62 - Popups";

    /// <summary>
    /// Each entry holds one action that opens the popup at once and one that queues it until
    /// nothing else is open. A null action means that this way is not offered for the type, and the
    /// button then does nothing: Calendar has no Open, SafeInfo has no Enqueue. A type without any
    /// entry makes GetPopupActions throw, so a new member of DebugPopupType needs an entry here,
    /// even if both actions are null.
    /// </summary>
    private static readonly IReadOnlyDictionary<DebugPopupType, (Action? Open, Action? Enqueue)> PopupActionsByType = new Dictionary<
        DebugPopupType,
        (Action? Open, Action? Enqueue)
    >
    {
        // GenericPopupType starts as None, the zero value. This entry makes both buttons do
        // nothing until a tester selects a popup, where a missing key would throw.
        [DebugPopupType.None] = (null, null),
        [DebugPopupType.Safe] = (
            () => PopupManager.Open<GemSafePopup>(popup => popup.Initialize(), isAutomatic: true),
            () => PopupManager.OpenWhenIdle<GemSafePopup>(popup => popup.Initialize())
        ),
        [DebugPopupType.SafeInfo] = (() => PopupManager.Open<GemSafeInfoPopup>(popup => popup.Initialize()), null),
        [DebugPopupType.Calendar] = (null, () => PopupManager.OpenWhenIdle<CalendarPopup>(popup => popup.Initialize())),
        [DebugPopupType.EndlessTreasure] = (null, () =>
            PopupManager.OpenWhenIdle<EndlessTreasurePopup>(popup => popup.Initialize(), EndlessTreasureHandler.Current?.PopupViewName)
        ),
        [DebugPopupType.CardCollectionAlmostFinished] = CreateAlbumPopupActions<CardAlbumAlmostFinishedPopup>(),
        [DebugPopupType.CardCollectionCardPackReward] = CreateAlbumPopupActions<CardPackOpeningPopup>(album =>
            album.CardPackHandler.IsPackOpen
        ),
        [DebugPopupType.CardCollectionMain] = CreateAlbumPopupActions<CardAlbumMainPopup>(),
        [DebugPopupType.CardCollectionStart] = CreateAlbumPopupActions<CardAlbumStartPopup>(),
        [DebugPopupType.CardCollectionTeaser] = CreateAlbumPopupActions<CardAlbumTeaserPopup>(),
    };

    [Option(PopupsMenuGroup)]
    public DebugPopupType GenericPopupType { get; set; }

    [Option(PopupsMenuGroup)]
    public void OpenGenericPopup() => OpenPopup(GenericPopupType);

    [Option(PopupsMenuGroup)]
    public void EnqueueGenericPopup() => GetPopupActions(GenericPopupType).Enqueue?.Invoke();

    [Option(PopupsMenuGroup)]
    public void ShowAutoPopupsGenericPopup() => PopupManager.RequestCheckForDuePopups();

    /// <exception cref="ArgumentOutOfRangeException">The popup cannot be opened without further data.</exception>
    private static void OpenPopup(DebugPopupType popupType) => GetPopupActions(popupType).Open?.Invoke();

    /// <summary>
    /// Keeps two cases apart: a known type with a null action is returned as it is and ignored by
    /// the callers' null check, while an unknown type throws.
    /// </summary>
    private static (Action? Open, Action? Enqueue) GetPopupActions(DebugPopupType popupType) =>
        PopupActionsByType.TryGetValue(popupType, out var kind)
            ? kind
            : throw new ArgumentOutOfRangeException(nameof(popupType), popupType, null);

    /// <summary>
    /// Builds both actions for a popup that needs an album. The album is looked up when an action
    /// runs, not when the table is built, so the entries stay correct if the current album changes.
    /// </summary>
    private static (Action Open, Action Enqueue) CreateAlbumPopupActions<T>(Predicate<CardAlbum>? canOpen = null)
        where T : CardAlbumPopupBase
    {
        return (
            () => WithAlbum(album => PopupManager.Open<T>(popup => popup.Initialize(album))),
            () => WithAlbum(album => PopupManager.OpenWhenIdle<T>(popup => popup.Initialize(album)))
        );

        void WithAlbum(Action<CardAlbum> open)
        {
            // Without a manager or a current album, the action ends silently.
            if (CardAlbumManager.Current?.CurrentAlbum is not { } album)
                return;
            // Without a canOpen condition, the comparison is null == false, which is false, so the
            // popup is not refused.
            if (canOpen?.Invoke(album) == false)
                throw new CheatRefusedException("No pack is open");
            open(album);
        }
    }
}
