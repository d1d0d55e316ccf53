/*
 * Tells whether a name written in content refers to something that exists, and words the complaint
 * if it does not. FaultOf takes a text apart into the names it holds, and Miss looks these up in
 * the set for their kind. Find gathers such a set when a kind is first asked for, and _known keeps
 * it for as long as the instance lives. A file added after that is therefore unknown until a new
 * instance is made.
 */
using Newtonsoft.Json.Linq;

namespace Workbench;

/// <summary>All that content can name, and where it lies.</summary>
internal sealed class KnownNames
{
    /// <summary>What a week of the calendar can name in place of an offer.</summary>
    public static readonly string[] ListsOfOffers = ["generic_buyall", "generic_1plus1", "generic_1plus2", "miniboard_rotation"];

    /// <summary>
    /// These words also serve as the home of their kind in Find, so that a complaint lists the
    /// permitted ones.
    /// </summary>
    private static readonly string[] KindsOfOffers = ["1+0", "1+1", "1+2", "pickone", "pickonebuyall"];

    /// <summary>
    /// Filled by Miss, one kind at a time, since gathering some kinds means walking folders or
    /// reading records. The sets compare names exactly, so a difference in case is a miss.
    /// </summary>
    private readonly Dictionary<Named, (string What, string Home, HashSet<string> Names)> _known = [];

    /// <summary>
    /// Read while the instance is built, even if nobody asks for an item. The kinds Item and
    /// ItemSet both draw on it, so a new source of items must be added here to be known to both.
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
    public string? FaultOf(Named kind, string text)
    {
        // The arms are tried in order: a card picture with a malformed part is reported for that
        // alone, and only a well-formed one has its art looked up, as pictures. A style text may
        // hold several names, divided by single spaces.
        IEnumerable<string?> faults = kind switch
        {
            Named.Color => [Color.TryParse(text, out _) ? null : $"{text} is no colour, such as #4A1862"],
            Named.CardPicture when CardPicture.FindBrokenPart(text) is { } part =>
            [
                $"'{part}' needs a name, a place and a size: 11_5 0 -8 60",
            ],
            Named.CardPicture => CardPicture.ArtIn(text).Select(art => Miss(Named.Picture, art)),
            Named.Style => text.Split(' ').Select(style => Miss(kind, style)),
            _ => [Miss(kind, text)],
        };
        // The sequences are lazy, so the lookups stop at the first fault. A text with several
        // wrong names shows them one by one, as each is put right.
        return faults.FirstOrDefault(fault => fault != null);
    }

    /// <summary>
    /// Gives null for a known name, which FaultOf reads as no fault.
    /// </summary>
    private string? Miss(Named kind, string name)
    {
        if (!_known.TryGetValue(kind, out var known))
        {
            // Find hands back a sequence that has not run yet. Copying it into a set runs it once
            // and drops duplicates.
            var (what, home, names) = Find(kind);
            _known[kind] = known = (what, home, [.. names]);
        }
        // A picture may be one group of a drawing.
        if (known.Names.Contains(kind == Named.Picture ? name.Split('#')[0] : name))
            return null;
        // MaxBy gives null if the kind has no names at all; the empty text then shares nothing
        // with the name, and no hint follows.
        var nearest = known.Names.MaxBy(other => Likeness(name, other)) ?? "";
        // The hint appears only if at least half of the letters agree. For a name of 10 letters, a
        // likeness of 4 gives 8 < 10 and no hint, while 5 gives one.
        var hint = Likeness(name, nearest) * 2 < name.Length ? "" : $"; the nearest is {nearest}";
        return $"there is no {known.What} {name} (see {known.Home}{hint})";
    }

    /// <summary>
    /// What and Home only word the complaint; Names decides. A board week needs both board.json and
    /// event.json in its folder, the look of an event only the latter. A new member of Named needs
    /// an arm here, or the first lookup of that kind throws.
    /// </summary>
    private (string What, string Home, IEnumerable<string> Names) Find(Named kind) =>
        kind switch
        {
            Named.Picture => ("picture", "art", Pictures()),
            Named.Customer => ("customer", "art/figures/customers", Below(CardPicture.Customers, Pictures())),
            Named.Figure => ("figure", "content/figures", Files("figures").Concat(Pictures())),
            Named.View => ("view", "content/views", Views.Names),
            Named.Style => (
                "style",
                "content/views/styles.xml",
                Views.Files.Root("styles").Elements().Select(style => (string)style.Attribute("name")!)
            ),
            Named.Text => ("text", "content/texts/en", Texts.Table(Texts.English).Keys),
            // The words that all seasons share stand in no table.
            Named.TextTable => (
                "table of texts",
                "content/texts/en",
                Texts.Table(Texts.English).Keys.Select(key => key.Split('/')[0]).Append("Season")
            ),
            Named.Item => ("item", "content/items", _sets.SelectMany(set => set.Items).Select(item => $"{item.SetID}_{item.Level}")),
            Named.ItemFile => ("file of items", "content/items", ContentCheck.ItemFiles),
            Named.ItemSet => ("item set", "content/items", _sets.Select(set => $"{set.SetID}")),
            Named.Sound => ("sound", "content/sounds", SoundBook.Load().Recipes.Keys.Concat(SoundBook.EventTunes)),
            Named.Season => ("season", "content/seasons", Files("seasons").Where(name => name != "common")),
            Named.Album => ("album", "content/albums", Files("albums")),
            Named.BoardWeek => ("board week", "content/events", Events("board.json").Intersect(Events("event.json"))),
            Named.Event => ("event", "docs/EVENTS.md", FeatureList.All.OfType<RecurringEventFeature>().Select(known => $"{known.EventID}")),
            Named.EventLook => ("look of an event", "content/events", Events("event.json")),
            Named.Party => ("party", "content/challenge", DailyChallengeConcept.ReadAll().Keys.Select(id => $"{id}")),
            Named.Offer => ("offer", "qr_offers", InOffers("SpecialOffers[*].OfferID").Concat(ListsOfOffers)),
            Named.OfferKind => ("kind of offer", string.Join(", ", KindsOfOffers), KindsOfOffers),
            Named.Product => ("product", "content/" + CatalogueReader.File, Products()),
            Named.Pack => ("pack", "packs", PackFolder.All.Select(pack => Path.GetFileName(pack))),
            _ => throw new ArgumentOutOfRangeException(nameof(kind)),
        };

    /// <summary>Letters that two names share at the beginning and at the end.</summary>
    private static int Likeness(string name, string other) =>
        Math.Min(Shared(name, other) + Shared(name.Reverse(), other.Reverse()), Math.Min(name.Length, other.Length));

    /// <summary>
    /// Counts equal letters up to the first difference or the end of the shorter name. Likeness
    /// calls it forwards and backwards: chest_gren and chest_green share 9 and 2 letters, and the
    /// sum of 11 is capped at 10, the shorter length, because the middle was counted twice.
    /// </summary>
    private static int Shared(IEnumerable<char> name, IEnumerable<char> other) =>
        name.Zip(other).TakeWhile(letters => letters.First == letters.Second).Count();

    /// <summary>
    /// Cuts off the folder with its slash and the ending: seasons/common.json becomes common.
    /// </summary>
    private static IEnumerable<string> Files(string folder) =>
        Assets.List(folder, "*.json").Select(file => file[(folder.Length + 1)..^".json".Length]);

    /// <summary>
    /// The name of an event is the folder below events: events/spring/board.json gives spring.
    /// </summary>
    private static IEnumerable<string> Events(string file) => Assets.List("events", file).Select(path => path.Split('/')[1]);

    /// <summary>
    /// Cuts off exactly the given text, so a slash that should go as well must be part of it.
    /// </summary>
    private static IEnumerable<string> Below(string folder, IEnumerable<string> names) =>
        names.Where(name => name.StartsWith(folder, StringComparison.Ordinal)).Select(name => name[folder.Length..]);

    /// <summary>
    /// Names are relative to the art folder, with forward slashes and no ending, so that they match
    /// on any system. Files from packs are added in the same form. The file ui/shop/coin.svg can be
    /// named as shop/coin or ui/shop/coin. Drawings that lie directly in the art folder are not
    /// listed, only those in its subfolders.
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
    /// Runs the JSON path on the record of each profile, so a name counts as known if any one
    /// profile has it.
    /// </summary>
    private IEnumerable<string> InOffers(string path) => Offers.SelectMany(record => record.SelectTokens(path)).Select(name => $"{name}");
}
