/*
 * Tells whether a text in the content names something that exists, and words the error if it does
 * not. FaultOf splits the text into names according to its kind, Miss looks them up, and Find
 * lists the valid names of a kind together with the wording for the message. Miss keeps the list
 * of a kind in _known from its first use on, and the item sets are read when an instance is
 * created. An instance therefore describes the content of that time, so create a new one after
 * switching the content folder or the packs.
 */
using Newtonsoft.Json.Linq;

namespace Workbench;

/// <summary>All that content can name, and where it lies.</summary>
internal sealed class ContentNames
{
    /// <summary>What a week of the calendar can name in place of an offer.</summary>
    public static readonly string[] ListsOfOffers = ["generic_buyall", "generic_1plus1", "generic_1plus2", "miniboard_rotation"];

    /// <summary>
    /// Find uses this both as the accepted names and, joined by commas, as the place that the error
    /// points to.
    /// </summary>
    private static readonly string[] KindsOfOffers = ["1+0", "1+1", "1+2", "pickone", "pickonebuyall"];

    /// <summary>
    /// Miss adds the entry of a kind at its first lookup and does not refresh it. What and Home go
    /// into the error text.
    /// </summary>
    private readonly Dictionary<ContentReferenceKind, (string What, string Home, HashSet<string> Names)> _known = [];

    /// <summary>
    /// Read at once and not on demand, because the names of items and of item sets both come from
    /// it. A set that occurs in several sources does no harm, as Miss puts the names into a hash
    /// set.
    /// </summary>
    private readonly List<BoardItemSetData> _sets =
    [
        .. BoardDataLoader.LoadMainBoard().BoardItemDictionary.Values,
        .. BoardDataLoader.LoadMainBoard().BoardItemDictionaryVariant.Values,
        .. Assets
            .List("events", "items.json")
            .Concat(Assets.List("challenge", "*-items.json"))
            .SelectMany(file => ItemSetReader.ReadSets(Assets.Text(file)))
            .Select(entry => entry.Set),
    ];

    /// <summary>The records of offers, of all profiles.</summary>
    private List<JToken> Offers =>
        field ??= [.. BalanceChecks.Records.Where(record => record.Type == typeof(SpecialOffersConfig)).Select(record => record.Json)];

    /// <summary>What is wrong with a text that names something, if anything.</summary>
    public string? FaultOf(ContentReferenceKind kind, string text)
    {
        // The arm with the condition must stay above the other one for card pictures, so that a
        // malformed part is reported before any art is looked up. A style text such as "bold wide"
        // is two names, looked up one by one.
        IEnumerable<string?> faults = kind switch
        {
            ContentReferenceKind.Color => [Color.TryParse(text, out _) ? null : $"{text} is no colour, such as #4A1862"],
            ContentReferenceKind.CardPicture when CardPicture.FindBrokenPart(text) is { } part =>
            [
                $"'{part}' needs a name, a place and a size: 11_5 0 -8 60",
            ],
            ContentReferenceKind.CardPicture => CardPicture.ArtIn(text).Select(art => Miss(ContentReferenceKind.Picture, art)),
            ContentReferenceKind.Style => text.Split(' ').Select(style => Miss(kind, style)),
            _ => [Miss(kind, text)],
        };
        // The sequences with several names are lazy, so the lookup stops at the first fault. A
        // text with two wrong names shows the second one only once the first is right.
        return faults.FirstOrDefault(fault => fault != null);
    }

    private string? Miss(ContentReferenceKind kind, string name)
    {
        if (!_known.TryGetValue(kind, out var known))
        {
            var (what, home, names) = Find(kind);
            // Spreading the names into the set runs the queries that Find only prepares, so the
            // folders are searched once per kind.
            _known[kind] = known = (what, home, [.. names]);
        }
        // A picture may be one group of a drawing.
        if (known.Names.Contains(kind == ContentReferenceKind.Picture ? name.Split('#')[0] : name))
            return null;
        // The hint appears if at least half of the letters agree. For "tabel" and "table", the
        // common start gives 3 and the common end 0, and 3 * 2 is not below 5, so "table" is
        // suggested. Without any names, MaxBy returns null, and the empty text that replaces it
        // shares no letters.
        var nearest = known.Names.MaxBy(other => Likeness(name, other)) ?? "";
        var hint = Likeness(name, nearest) * 2 < name.Length ? "" : $"; the nearest is {nearest}";
        return $"there is no {known.What} {name} (see {known.Home}{hint})";
    }

    /// <summary>
    /// Home is printed after "see" in the error. Colours and card pictures have no row because
    /// FaultOf handles them itself; any other kind without a row ends in the exception. A board
    /// week counts only if its folder has both a board.json and an event.json.
    /// </summary>
    private (string What, string Home, IEnumerable<string> Names) Find(ContentReferenceKind kind) =>
        kind switch
        {
            ContentReferenceKind.Picture => ("picture", "art", Pictures()),
            ContentReferenceKind.Customer => ("customer", "art/figures/customers", Below(CardPicture.Customers, Pictures())),
            ContentReferenceKind.Figure => ("figure", "content/figures", Files("figures").Concat(Pictures())),
            ContentReferenceKind.View => ("view", "content/views", Views.Names),
            ContentReferenceKind.Style => (
                "style",
                "content/views/styles.xml",
                Views.Files.Root("styles").Elements().Select(style => (string)style.Attribute("name")!)
            ),
            ContentReferenceKind.Text => ("text", "content/texts/en", LocalizedTexts.Table(LocalizedTexts.English).Keys),
            // The words that all seasons share stand in no table.
            ContentReferenceKind.TextTable => (
                "table of texts",
                "content/texts/en",
                LocalizedTexts.Table(LocalizedTexts.English).Keys.Select(key => key.Split('/')[0]).Append("Season")
            ),
            ContentReferenceKind.Item => ("item", "content/items", _sets.SelectMany(set => set.Items).Select(item => $"{item.SetID}_{item.Level}")),
            ContentReferenceKind.ItemFile => ("file of items", "content/items", ContentCheck.ItemFiles),
            ContentReferenceKind.ItemSet => ("item set", "content/items", _sets.Select(set => $"{set.SetID}")),
            ContentReferenceKind.Sound => ("sound", "content/sounds", SoundBook.Load().Recipes.Keys.Concat(SoundBook.EventTunes)),
            ContentReferenceKind.Season => ("season", "content/seasons", Files("seasons").Where(name => name != "common")),
            ContentReferenceKind.Album => ("album", "content/albums", Files("albums")),
            ContentReferenceKind.BoardWeek => ("board week", "content/events", Events("board.json").Intersect(Events("event.json"))),
            ContentReferenceKind.Event => ("event", "docs/EVENTS.md", FeatureList.All.OfType<RecurringEventFeature>().Select(known => $"{known.EventID}")),
            ContentReferenceKind.EventLook => ("look of an event", "content/events", Events("event.json")),
            ContentReferenceKind.Party => ("party", "content/challenge", DailyChallengeConcept.ReadAll().Keys.Select(id => $"{id}")),
            ContentReferenceKind.Offer => ("offer", "qr_offers", InOffers("SpecialOffers[*].OfferID").Concat(ListsOfOffers)),
            ContentReferenceKind.OfferKind => ("kind of offer", string.Join(", ", KindsOfOffers), KindsOfOffers),
            ContentReferenceKind.Product => ("product", "content/" + CatalogueReader.File, Products()),
            ContentReferenceKind.Pack => ("pack", "packs", PackFolder.All.Select(pack => Path.GetFileName(pack))),
            _ => throw new ArgumentOutOfRangeException(nameof(kind)),
        };

    /// <summary>Letters that two names share at the beginning and at the end.</summary>
    private static int Likeness(string name, string other) =>
        Math.Min(Shared(name, other) + Shared(name.Reverse(), other.Reverse()), Math.Min(name.Length, other.Length));

    /// <summary>
    /// Zip ends with the shorter name. Likeness calls this again with both names reversed to count
    /// the common end, and caps the sum because start and end can overlap: "aa" and "aaa" share 2
    /// and 2, which counts as 2.
    /// </summary>
    private static int Shared(IEnumerable<char> name, IEnumerable<char> other) =>
        name.Zip(other).TakeWhile(letters => letters.First == letters.Second).Count();

    /// <summary>
    /// Cuts off the folder, its slash and the extension: albums/spring.json becomes "spring".
    /// </summary>
    private static IEnumerable<string> Files(string folder) =>
        Assets.List(folder, "*.json").Select(file => file[(folder.Length + 1)..^".json".Length]);

    /// <summary>
    /// The second part of the path is the name, so events/fair/board.json gives "fair".
    /// </summary>
    private static IEnumerable<string> Events(string file) => Assets.List("events", file).Select(path => path.Split('/')[1]);

    /// <summary>
    /// Removes the folder from the names, so that content can give the short name alone.
    /// </summary>
    private static IEnumerable<string> Below(string folder, IEnumerable<string> names) =>
        names.Where(name => name.StartsWith(folder, StringComparison.Ordinal)).Select(name => name[folder.Length..]);

    /// <summary>
    /// Names are paths relative to the art folder, with forward slashes on all platforms and
    /// without the extension. The search starts in the subfolders, so a drawing directly in the art
    /// folder is not listed. The drawing ui/star.svg is known as both "star" and "ui/star".
    /// </summary>
    private static IEnumerable<string> Pictures() =>
        Directory
            .EnumerateDirectories(Assets.ArtFolder)
            .Where(folder => Path.GetFileName(folder) != "node_modules")
            .SelectMany(folder => Directory.EnumerateFiles(folder, "*.svg", SearchOption.AllDirectories))
            .Select(file => Path.GetRelativePath(Assets.ArtFolder, file).Replace('\\', '/'))
            .Concat(Packs.FilesBelow(Packs.ArtPrefix).Select(file => file[Packs.ArtPrefix.Length..]))
            .Select(file => file[..^".svg".Length])
            // These have a short name as well.
            .SelectMany(name => name.StartsWith("ui/", StringComparison.Ordinal) ? [name["ui/".Length..], name] : (string[])[name]);

    /// <summary>A gift is in no catalogue: whoever plans it invents its name.</summary>
    private IEnumerable<string> Products() =>
        CatalogueReader
            .Read(Assets.Text(CatalogueReader.File))
            .Packages.Select(package => package.SerializedAndroidPackageID ?? "")
            .Concat(InOffers("$..Packages[?(@.IsFree == true)].SerializedPackageID"));

    /// <summary>
    /// Numbers become texts here, so that they can be compared with the names in content. A record
    /// without a match adds nothing.
    /// </summary>
    private IEnumerable<string> InOffers(string path) => Offers.SelectMany(record => record.SelectTokens(path)).Select(name => $"{name}");
}
