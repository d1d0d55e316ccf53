namespace RibbonRoom;

/// <summary>The part of an event's content that is installed with the game, such as sprites and names of views.</summary>
public class RecurringEventContentBase
{
    /// <summary>The event's name in reports.</summary>
    public string CodeName = "";

    /// <summary>The table with the event's texts. If empty, the table with the event's id is used.</summary>
    [ContentReference(ContentReferenceKind.TextTable)]
    public string LocalizationTableName = "";

    /// <summary>The tutorial step that, once saved as completed, completes the whole tutorial. 0 if the event has no tutorial.</summary>
    public int MainTutorialIndex;
    public List<int> SequentialTutorialIndexes = [];

    public Sprite? MetaIconSprite;

    /// <summary>The event's own item sets, from its <c>items.json</c>.</summary>
    public InsertionOrderDictionary<int, BoardItemSetData> BoardItemDictionary = [];

    /// <summary>The id of the item set whose items are worth points.</summary>
    public int CurrencySet;

    // Names of views. Events only set those that differ from the common ones.
    [ContentReference(ContentReferenceKind.View)]
    public string HomeIconPrefab = "RecurringEventHomeIcon";

    [ContentReference(ContentReferenceKind.View)]
    public string BoardIconPrefab = "RecurringEventTaskStripIcon";

    [ContentReference(ContentReferenceKind.View)]
    public string InfoPopup = "RecurringEventInfoPopup";

    [ContentReference(ContentReferenceKind.View)]
    public string CurrencyController = "RecurringEventCurrencyFlight";

    /// <summary>The view of the popup in all states that are not in <see cref="PopupPrefabs"/>.</summary>
    [ContentReference(ContentReferenceKind.View)]
    public string MainPopup = "RecurringEventPopup";

    [ContentReference(ContentReferenceKind.View)]
    public Dictionary<RecurringEventState, string> PopupPrefabs = [];

    public RecurringEventTheme Look = new();

    /// <summary>
    /// The event's position among the icons and invitations of events, from 1. Without a position, its icon above the board and its invitation
    /// come first, and its icon on the home screen comes last.
    /// </summary>
    public int DisplayOrder = -1;

    /// <summary>By how many hours all notifications of the event are delayed.</summary>
    public int NotificationDelayHours;

    public string GetPopupViewName(RecurringEventState state) => PopupPrefabs.GetValueOrDefault(state, MainPopup);
}

/// <summary>The event's sprites and figure in the common popups, icons and lists.</summary>
public class RecurringEventTheme
{
    /// <summary>The background of the popup's upper half.</summary>
    public Sprite? Scene;

    /// <summary>
    /// The figure in the common popups, or empty. Besides <see cref="HostSkin"/>, it needs a skin whose name ends with "-teaser" for the
    /// time before the start, and one with "-over" for the time after the end.
    /// </summary>
    [ContentReference(ContentReferenceKind.Figure)]
    public string Host = "";
    public string HostSkin = "";

    /// <summary>The sprite at the end of the progress bar on the task strip.</summary>
    public Sprite? Goal;

    /// <param name="skinSuffix">Added to the end of the skin's name, for example "-teaser".</param>
    public void ShowHost(Figure figure, string skinSuffix = "")
    {
        if (Host == "")
            return;
        figure.Data = FigureData.Get(Host);
        figure.SetSkins(HostSkin + skinSuffix);
        figure.PlayClip("idle", loop: true);
    }
}
