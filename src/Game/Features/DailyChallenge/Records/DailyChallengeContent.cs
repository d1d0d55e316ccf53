namespace RibbonRoom;

/// <summary>
/// The theme of a day's challenge, also called its concept: everything except the tasks, such as its appearance, its own items and its
/// tutorial.
/// </summary>
public sealed class DailyChallengeContent
{
    /// <summary>The challenge's name in reports and in the names of its views and pictures.</summary>
    public string CodeName = "";

    /// <summary>The picture on the icon of the challenge.</summary>
    [ContentReference(ContentReferenceKind.Picture)]
    public string Emblem = "";

    /// <summary>The pictures of the challenge's own chests, by the id of the chest.</summary>
    [ContentReference(ContentReferenceKind.Picture)]
    public Dictionary<int, string> SpecialChestSprites = [];

    /// <summary>The color behind the tasks.</summary>
    public string Wall = "";

    /// <summary>The picture behind the emblem and behind the pictures of the tasks.</summary>
    [ContentReference(ContentReferenceKind.Picture)]
    public string Medallion = "";

    /// <summary>The hue rotation of the ribbon, whose default color is rose.</summary>
    public float RibbonHue;

    /// <summary>The figure from which the big reward appears.</summary>
    [ContentReference(ContentReferenceKind.Figure)]
    public string ShowFigure = "gift-box";

    /// <summary>The color of the ribbon above granted rewards.</summary>
    public RibbonColor ShowRibbon;

    /// <summary>The outline color of texts on the ribbon and the background.</summary>
    public string Rim = "";

    /// <summary>The first step of the tutorial. Challenges of the same type share a tutorial.</summary>
    public int MainTutorialIndex;
    public List<int> SequentialTutorialIndexes = [];

    /// <summary>The challenge's own items, which exist only on its day.</summary>
    [JsonIgnore]
    public InsertionOrderDictionary<int, BoardItemSetData> ItemSets { get; private set; } = [];

    /// <summary>The customers in the challenge's scene. Used only if there is no view for the scene.</summary>
    [ContentReference(ContentReferenceKind.Customer)]
    public List<string> Guests = [];

    /// <summary>The name of the view with the challenge's scene. Challenges from content packs have no such view, only a picture.</summary>
    public string SceneView => $"Challenge{char.ToUpperInvariant(CodeName[0])}{CodeName[1..]}";

    public string Scene => $"challenge/{CodeName}";

    public static Dictionary<int, DailyChallengeContent> ReadAllChallenges()
    {
        var challenges = ReadChallengesLeavingOutItemSets();
        foreach (var (id, challenge) in challenges)
        {
            var itemsFile = $"challenge/{challenge.CodeName}-items.json";
            var hasItems = Assets.ReadTextOrNull(itemsFile) != null;
            if (hasItems)
                challenge.ItemSets = BoardDataLoader.ReadItemSets(itemsFile, id);
        }
        return challenges;
    }

    /// <summary>Returns the ids of the challenge's own item sets. The list is empty if its content is missing.</summary>
    public static List<int> GetItemSetIds(int conceptId) => [.. FindChallenge(conceptId)?.ItemSets?.Keys.AsEnumerable() ?? []];

    /// <summary>Returns null if the challenge is not installed.</summary>
    public static DailyChallengeContent? FindChallenge(int challengeId) => ReadAllChallenges().GetValueOrDefault(challengeId);

    public static bool IsChallengeInstalled(int challengeId) => ReadChallengesLeavingOutItemSets().ContainsKey(challengeId);

    public static Dictionary<int, DailyChallengeContent> ParseChallenges(string json) =>
        JsonConvert.DeserializeObject<Dictionary<int, DailyChallengeContent>>(json)!;

    /// <summary>Returns the pictures of the chests on the track of the week.</summary>
    public static Dictionary<int, string> ReadWeekChestPictures() => Assets.ReadJson<Dictionary<int, string>>("challenge/week-chests.json");

    /// <summary>Each content pack has its own file with the themes of its challenges, called concepts.</summary>
    private static Dictionary<int, DailyChallengeContent> ReadChallengesLeavingOutItemSets() =>
        Assets.ListFiles("challenge", "*concepts.json").SelectMany(file => Assets.Parse(file, ParseChallenges)).ToDictionary();

    /// <summary>Applies the colors and pictures of the challenge to a popup or an icon.</summary>
    public void ApplyTheme(DailyChallengeThemedViewParts themedParts)
    {
        themedParts.Wall?.Color = Color.Parse(Wall);
        themedParts.Ribbon?.Hue = RibbonHue;
        themedParts.OutlinedLabels.ForEach(label => label.Outline = Color.Parse(Rim));
        if (themedParts.SceneParent is { } scene)
        {
            if (ViewFactory.Exists(SceneView))
                ViewFactory.Create<Picture>(SceneView, scene);
            else
                ViewFactory.Create<DailyChallengeScene>(nameof(DailyChallengeScene), scene).ShowPictureAndGuests(this);
        }
        themedParts.EmblemBackground?.Sprite = Sprite.Get(Medallion);
    }
}

/// <summary>The parts of a view that look different in each challenge.</summary>
public sealed class DailyChallengeThemedViewParts : Component
{
    public Picture? Wall;
    public Picture? Ribbon;
    public List<Label> OutlinedLabels = [];
    public Node? SceneParent;
    public Picture? EmblemBackground;
}

/// <summary>Shows a challenge's scene if there is no view for it: a picture with up to two customers.</summary>
public sealed class DailyChallengeScene : Component
{
    public Picture ScenePicture = null!;
    public List<Figure> GuestFigures = [];

    public void ShowPictureAndGuests(DailyChallengeContent challenge)
    {
        ScenePicture.Sprite = Sprite.Get(challenge.Scene);
        foreach (var (index, figure) in GuestFigures.Index())
        {
            figure.Node.SetActive(index < challenge.Guests.Count);
            if (figure.Node.Active)
                figure.Art = ComposedCardPicture.CustomerArtFolder + challenge.Guests[index];
        }
    }
}
