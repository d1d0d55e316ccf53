namespace RibbonRoom;

/// <summary>What a party brings besides its tasks: its look, its own items and its name in reports.</summary>
public sealed class DailyChallengeConcept
{
    /// <summary>Its name in reports, and that of its views and pictures.</summary>
    public string CodeName = "";

    /// <summary>The picture that stands for the party on its icon.</summary>
    [ContentReference(ContentReferenceKind.Picture)]
    public string Emblem = "";

    /// <summary>The pictures of its chests by their numbers.</summary>
    [ContentReference(ContentReferenceKind.Picture)]
    public Dictionary<int, string> SpecialChestSprites = [];

    /// <summary>What lies behind the tasks.</summary>
    public string Wall = "";

    /// <summary>On which its emblem and the tasks' pictures lie.</summary>
    [ContentReference(ContentReferenceKind.Picture)]
    public string Medallion = "";

    /// <summary>How far the ribbon's rose is turned on the colour wheel.</summary>
    public float RibbonHue;

    /// <summary>What the big reward comes out of.</summary>
    [ContentReference(ContentReferenceKind.Figure)]
    public string ShowFigure = "gift-box";

    /// <summary>The ribbon over what it pays.</summary>
    public RibbonColor ShowRibbon;

    /// <summary>The outline of the letters on it and on the wall.</summary>
    public string Rim = "";

    /// <summary>The lesson that comes with it. Parties of one kind share it, so that nothing is said twice.</summary>
    public int MainTutorialIndex;
    public List<int> SequentialTutorialIndexes = [];

    /// <summary>Known to the game only on the party's day.</summary>
    [JsonIgnore]
    public SerializableDictionary<int, BoardItemSetData> ItemSets { get; private set; } = [];

    /// <summary>Who stands in the scene of a party that has no view of its own.</summary>
    [ContentReference(ContentReferenceKind.Customer)]
    public List<string> Guests = [];

    /// <summary>The view with the party's scene. One that comes in a pack has only the picture.</summary>
    public string SceneView => $"Challenge{char.ToUpperInvariant(CodeName[0])}{CodeName[1..]}";

    public string Scene => $"challenge/{CodeName}";

    public static Dictionary<int, DailyChallengeConcept> ReadAll()
    {
        var concepts = ReadAllWithoutItems();
        foreach (var (id, concept) in concepts)
        {
            var itemsFile = $"challenge/{concept.CodeName}-items.json";
            var hasItems = Assets.ReadTextOrNull(itemsFile) != null;
            if (hasItems)
                concept.ItemSets = BoardDataLoader.ReadItemSets(itemsFile, id);
        }
        return concepts;
    }

    /// <summary>None for a party that this version of the game does not have.</summary>
    public static DailyChallengeConcept? Find(int id) => ReadAll().GetValueOrDefault(id);

    public static bool IsAvailable(int id) => ReadAllWithoutItems().ContainsKey(id);

    public static Dictionary<int, DailyChallengeConcept> Parse(string json) =>
        JsonConvert.DeserializeObject<Dictionary<int, DailyChallengeConcept>>(json)!;

    /// <summary>The pictures of the chests on the week's track, which is every party's.</summary>
    public static Dictionary<int, string> ReadWeekChestPictures() => Assets.ReadJson<Dictionary<int, string>>("challenge/week-chests.json");

    /// <summary>Each pack brings a file of its own.</summary>
    private static Dictionary<int, DailyChallengeConcept> ReadAllWithoutItems() =>
        Assets.ListFiles("challenge", "*concepts.json").SelectMany(file => Parse(Assets.ReadText(file))).ToDictionary();

    /// <summary>Gives a popup or an icon the party's colours.</summary>
    public void ApplyTheme(DailyChallengeTheme theme)
    {
        theme.Wall?.Color = Color.Parse(Wall);
        theme.Ribbon?.Hue = RibbonHue;
        theme.OutlinedLabels.ForEach(label => label.Outline = Color.Parse(Rim));
        if (theme.SceneParent is { } scene)
        {
            if (Views.Exists(SceneView))
                Views.Create<Picture>(SceneView, scene);
            else
                Views.Create<DailyChallengeScene>(nameof(DailyChallengeScene), scene).Show(this);
        }
        theme.EmblemBackground?.Sprite = Sprite.Get(Medallion);
    }
}

/// <summary>The parts of a view that take on the party's look.</summary>
public sealed class DailyChallengeTheme : Component
{
    public Picture? Wall;
    public Picture? Ribbon;
    public List<Label> OutlinedLabels = [];
    public Node? SceneParent;
    public Picture? EmblemBackground;
}

/// <summary>A party's picture with two of its guests, for one that has no view of its own.</summary>
public sealed class DailyChallengeScene : Component
{
    public Picture ScenePicture = null!;
    public List<Figure> GuestFigures = [];

    public void Show(DailyChallengeConcept concept)
    {
        ScenePicture.Sprite = Sprite.Get(concept.Scene);
        foreach (var (index, figure) in GuestFigures.Index())
        {
            figure.Node.SetActive(index < concept.Guests.Count);
            if (figure.Node.Active)
                figure.Art = CardPicture.CustomerArtFolder + concept.Guests[index];
        }
    }
}
