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
    public HeaderAnimationType ShowRibbon;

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
        var concepts = ReadLooks();
        foreach (var (id, concept) in concepts)
            if (Assets.TextOrNull($"challenge/{concept.CodeName}-items.json") != null)
                concept.ItemSets = BoardDataLoader.ReadItemSets($"challenge/{concept.CodeName}-items.json", id);
        return concepts;
    }

    /// <summary>None for a party that this version of the game does not have.</summary>
    public static DailyChallengeConcept? Find(int id) => ReadAll().GetValueOrDefault(id);

    public static bool IsHere(int id) => ReadLooks().ContainsKey(id);

    public static Dictionary<int, DailyChallengeConcept> Read(string text) =>
        JsonConvert.DeserializeObject<Dictionary<int, DailyChallengeConcept>>(text)!;

    /// <summary>The pictures of the chests on the week's track, which is every party's.</summary>
    public static Dictionary<int, string> ReadWeekChests() => Assets.Json<Dictionary<int, string>>("challenge/week-chests.json");

    /// <summary>Each pack brings a file of its own.</summary>
    private static Dictionary<int, DailyChallengeConcept> ReadLooks() =>
        Assets.List("challenge", "*concepts.json").SelectMany(file => Read(Assets.Text(file))).ToDictionary();

    /// <summary>Gives a popup or an icon the party's colours.</summary>
    public void Dress(DailyChallengeTheme look)
    {
        look.Wall?.Color = Color.Parse(Wall);
        look.Ribbon?.Hue = RibbonHue;
        look.Letters.ForEach(label => label.Outline = Color.Parse(Rim));
        if (look.Scene is { } scene)
        {
            if (Views.Exists(SceneView))
                Views.Create<Picture>(SceneView, scene);
            else
                Views.Create<DailyChallengeScene>(nameof(DailyChallengeScene), scene).Show(this);
        }
        look.Plate?.Sprite = Sprite.Get(Medallion);
    }
}

/// <summary>The parts of a view that take on the party's look.</summary>
public sealed class DailyChallengeTheme : Component
{
    public Picture? Wall;
    public Picture? Ribbon;
    public List<Label> Letters = [];
    public Node? Scene;
    public Picture? Plate;
}

/// <summary>A party's picture with two of its guests, for one that has no view of its own.</summary>
public sealed class DailyChallengeScene : Component
{
    public Picture Drawing = null!;
    public List<Figure> Guests = [];

    public void Show(DailyChallengeConcept party)
    {
        Drawing.Sprite = Sprite.Get(party.Scene);
        foreach (var (index, figure) in Guests.Index())
        {
            figure.Node.SetActive(index < party.Guests.Count);
            if (figure.Node.Active)
                figure.Art = CardPicture.Customers + party.Guests[index];
        }
    }
}
