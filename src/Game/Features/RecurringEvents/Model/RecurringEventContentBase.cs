namespace RibbonRoom;

/// <summary>What an event is made of: pictures by name, and the views of its faces. An event's own class adds what only it has.</summary>
public class RecurringEventContentBase
{
    /// <summary>Stands for the event in reports.</summary>
    public string CodeName = "";

    /// <summary>Empty for the table with the event's number.</summary>
    [ContentReference(ContentReferenceKind.TextTable)]
    public string LocalizationTableName = "";

    /// <summary>The lesson that stands for the whole of the event's lessons; 0 for none.</summary>
    public int MainTutorialIndex;
    public List<int> SequentialTutorialIndexes = [];

    public Sprite? MetaIconSprite;

    /// <summary>The event's own item sets, from its <c>items.json</c>.</summary>
    public SerializableDictionary<int, BoardItemSetData> BoardItemDictionary = [];

    /// <summary>The set whose items are worth points.</summary>
    public int CurrencySet;

    // The views. An event names those that differ from the common ones.
    [ContentReference(ContentReferenceKind.View)]
    public string HomeIconPrefab = "RecurringEventHomeIcon";

    [ContentReference(ContentReferenceKind.View)]
    public string BoardIconPrefab = "RecurringEventIcon";

    [ContentReference(ContentReferenceKind.View)]
    public string InfoPopup = "RecurringEventInfoPopup";

    [ContentReference(ContentReferenceKind.View)]
    public string CurrencyController = "RecurringEventCurrencyFlight";

    /// <summary>One view serves all states, unless one is named for a state.</summary>
    [ContentReference(ContentReferenceKind.View)]
    public string MainPopup = "RecurringEventPopup";

    [ContentReference(ContentReferenceKind.View)]
    public Dictionary<EventState, string> PopupPrefabs = [];

    public RecurringEventTheme Look = new();
}

/// <summary>The event's pictures in the common popups, icons and lists.</summary>
public class RecurringEventTheme
{
    /// <summary>A scene behind the popup's upper half.</summary>
    public Sprite? Scene;

    /// <summary>
    /// The figure that hosts the popups; none where only a view of the event's own has one. Its skin has two more beside it: "-teaser" before
    /// the start, "-over" when time has run out.
    /// </summary>
    [ContentReference(ContentReferenceKind.Figure)]
    public string Host = "";
    public string HostSkin = "";

    /// <summary>The picture that the strip icon fills up to.</summary>
    public Sprite? Goal;

    /// <param name="skinSuffix">What the name of the skin ends with then.</param>
    public void ShowHost(Figure figure, string skinSuffix = "")
    {
        if (Host == "")
            return;
        figure.Data = FigureData.Get(Host);
        figure.SetSkins(HostSkin + skinSuffix);
        figure.PlayClip("idle", loop: true);
    }
}
