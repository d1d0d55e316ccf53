/*
 * Provides a tiny feature with its own views, texts, items and spawner, so that tests can watch
 * how the game deals with a feature. WriteContent must run first, because Initialize and
 * AddSpawnerConfigs read the files that it writes. Tests steer the feature through its settable
 * properties and read back what it has recorded, such as taps, clicks and finished tutorials. The
 * icon and popup classes at the end are named in the written views.
 */
namespace Tests.FeaturesTests;

/// <summary>A small test feature that uses every interface between features and the game.</summary>
public sealed class PebblesTestFeature
    : FeatureHandlerBase,
        IFeatureWithIcons,
        ISpawnerTapHandler,
        IFeatureWithItemSets,
        IFeatureWithTutorial
{
    /// <summary>
    /// Must agree with the SetID in items/pebbles.json and with the 9001_ prefixes in
    /// defaults/pebbles.json, which are written out as text below.
    /// </summary>
    public const int ItemSetId = 9001;
    private InsertionOrderDictionary<int, BoardItemSetData> _itemSetsById = [];

    /// <summary>
    /// Takes the ID of an existing feature, so whatever looks up HatTrick finds this one.
    /// </summary>
    public PebblesTestFeature() => ID = FeatureIDs.HatTrick;

    /// <summary>
    /// Empty at first, so no icon is shown until a test adds a position.
    /// </summary>
    public HashSet<FeatureIconPosition> IconPositions { get; } = [];

    public List<SpawnerTap> SpawnerTaps { get; } = [];

    public int TaskStripIconClickCount { get; set; }

    public Action? ActionOnIconRequest { get; set; }

    public int AdditionalHomeIconCount { get; set; }

    public override bool IsActive => true;

    public List<int> ItemSetIdsOfSpawnersWithCountedTaps { get; } = [10];

    public TutorialStepId TutorialId { get; init; } = TutorialStepId.HatTrick;

    public List<int> TutorialStepNumbers { get; init; } = [1001, 1002, 1003];

    public int FinishedTutorialCount { get; private set; }

    public static void WriteContent(ContentFolderCopy content)
    {
        // Makes the classes of this assembly known to the views, since the files below name them
        // in their class attributes.
        ViewFactory.RegisterClassesForViews(typeof(PebblesTestFeature).Assembly);
        // The file name is "Pebbles" plus the position, just as GetIconViewName builds it; both
        // must change together.
        content.WriteFile("views/PebblesTaskStrip.xml", """<node use="StripIcon" class="PebblesStripIcon"/>""");
        content.WriteFile("views/PebblesAboveHomeButton.xml", """<picture class="BoardFeatureIcon" sprite="medallion-teal" size="150"/>""");
        content.WriteFile("views/PebblesHomeLeft.xml", """<node use="HomeIcon" class="PebblesHomeIcon"/>""");
        content.WriteFile("views/PebblesHomeRight.xml", """<node use="HomeIcon" class="BaseHomeIcon"/>""");
        content.WriteFile(
            "views/PebblesHomeBottom.xml",
            """<node use="HomeBottomIcon" class="BaseHomeIcon"><with path="Icon" sprite="gift"/></node>"""
        );
        // The ids Prize and PlayButton match the fields of PebblesPopup.
        content.WriteFile(
            "views/PebblesPopup.xml",
            """
            <popup class="PebblesPopup" use="CardPopup" size="1005 1130" text="Pebbles">
              <picture id="Prize" sprite="gift" pos="0 160" size="300"/>
              <button id="PlayButton" use="GreenButton" text="Play" anchor="bottom" pos="0 120" size="500 160" click="OnCloseClicked"/>
            </popup>
            """
        );
        content.WriteFile("texts/en/pebbles.json", """{ "Feature_7/TutorialStep1002": "Pebbles! Round ones, mostly." }""");
        // The plain entry with Count 2 makes levels 1 and 2, so the spawner is level 3. That is
        // why the defaults configure 9001_3 and let it yield 9001_2.
        content.WriteFile(
            "items/pebbles.json",
            """
            [{ "SetID": 9001, "Name": "Pebbles", "Levels": [
              { "Kind": "Plain", "Count": 2, "Picture": "items/11_1" }, { "Kind": "Spawner", "Picture": "items/10_4" }
            ] }]
            """
        );
        content.WriteFile(
            "defaults/pebbles.json",
            """
            { "SpawnerConfigs": [{ "SetIDLevel": "9001_3", "UsesEnergy": true, "SmallCapacity": 10, "BigCapacity": 60, "ChargeTime": 180, "GemSkipAmount": 4,
              "SpawnerStartState": 2, "SpawnerSkippedState": 2, "SpawnedItems": [{ "SetIDLevel": "9001_2", "Probability": 1 }] }] }
            """
        );
    }

    public override void Initialize()
    {
        _itemSetsById = BoardDataLoader.ReadItemSets("items/pebbles.json", ID);
        IsAvailable = true;
    }

    public InsertionOrderDictionary<int, BoardItemSetData> GetItemSetsById() => _itemSetsById;

    public void AddSpawnerConfigs(ItemConfigRegistry spawners) =>
        spawners.AddItemConfigs(Assets.ReadJson<SpawnersConfig>("defaults/pebbles.json"));

    public List<int> GetTutorialStepNumbers() => TutorialStepNumbers;

    public override void OnTutorialFinished() => FinishedTutorialCount++;

    /// <summary>
    /// The action runs before the lookup and for every position, so a test can change IconPositions
    /// during the request and still affect this answer.
    /// </summary>
    public string? GetIconViewName(FeatureIconPosition position)
    {
        ActionOnIconRequest?.Invoke();
        return IconPositions.Contains(position) ? $"Pebbles{position}" : null;
    }

    /// <summary>
    /// With a count of 2, numbers 1 and 2 get an icon at HomeLeft and 3 gets null, which ends the
    /// row.
    /// </summary>
    public string? GetAdditionalIconViewName(FeatureIconPosition position, int iconNumber) =>
        position == FeatureIconPosition.HomeLeft && iconNumber <= AdditionalHomeIconCount ? $"Pebbles{position}" : null;

    public void OnSpawnerTapped(SpawnerTap tap) => SpawnerTaps.Add(tap);
}

public sealed class PebblesStripIcon : FeatureTaskStripIcon
{
    protected override void OnClicked() => ((PebblesTestFeature)Feature!).TaskStripIconClickCount++;
}

public sealed class PebblesHomeIcon : BaseHomeIcon
{
    protected override void OnCreate()
    {
        // The base comes first, because Button is used right after it and must be set by then.
        base.OnCreate();
        Button!.Clicked += () => PopupManager.Open<PebblesPopup>();
    }
}

public sealed class PebblesPopup : BasePopup, IPopupWithTutorial
{
    public Node Prize = null!;
    public Button PlayButton = null!;

    public override string GetNameForAnalytics() => "pebbles";

    /// <summary>
    /// Other features get null. FeaturePurpose points at the prize, and any other step at the play
    /// button.
    /// </summary>
    public Node? FindNodeForTutorialStep(IFeatureWithTutorial feature, TutorialStepId step) =>
        feature is not PebblesTestFeature ? null
        : step == TutorialStepId.FeaturePurpose ? Prize
        : PlayButton.Node;
}
