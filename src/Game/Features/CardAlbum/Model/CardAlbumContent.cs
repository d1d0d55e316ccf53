namespace VevazAzovaz.TimedFeatures;

/// <summary>What an album looks like. Its numbers are remote; this comes with the game, in <c>content/albums</c>.</summary>
public sealed class CardAlbumContent
{
    private const string Usual = "gossip";

    /// <summary>The table that words the album's texts: "Gossip/key_category_1".</summary>
    public string TextTable { get; set; } = "";

    /// <summary>The lesson that comes with it. Albums that share one explain themselves once.</summary>
    public int MainTutorialIndex { get; set; }

    public List<int> SequentialTutorialIndexes { get; set; } = [];

    /// <summary>In the order of the configured pages.</summary>
    public List<CardAlbumPage> Pages { get; set; } = [];

    /// <param name="label">Comes from the service, and must not lead out of the folder.</param>
    public static CardAlbumContent Load(string label)
    {
        string name = label.All(letter => char.IsAsciiLetterOrDigit(letter) || letter == '_') ? label : "";
        return Assets.Json<CardAlbumContent>(Assets.Exists($"albums/{name}.json") ? $"albums/{name}.json" : $"albums/{Usual}.json");
    }

    public static CardAlbumContent Read(string text) => JsonConvert.DeserializeObject<CardAlbumContent>(text)!;

    public CardAlbumPage PageOf(int categoryID) => Pages[Math.Clamp(categoryID, 1, Pages.Count) - 1];
}

/// <summary>The look of one page.</summary>
public sealed class CardAlbumPage
{
    /// <summary>The scene behind its pictures.</summary>
    public string Backdrop { get; set; } = "";

    /// <summary>Of its ribbon and name plates.</summary>
    public string Color { get; set; } = "#FFFFFF";

    /// <summary>Composed as <see cref="CardPicture"/> tells.</summary>
    public string Picture { get; set; } = "";
    public List<string> Cards { get; set; } = [];
}
