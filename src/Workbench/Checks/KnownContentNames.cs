/*
 * Decides whether a text in the content refers to something that exists, and words the error if it
 * doesn't. FindReferenceError takes apart the kinds that hold several names, and each name is then
 * looked up in the set of names for its kind. ReadContentNamesOfKind collects that set from files,
 * views, texts, item sets and offer configurations, the first time a kind is asked for. An
 * instance keeps what it has read and never refreshes it, so changed content needs a new instance.
 */
using Newtonsoft.Json.Linq;

namespace Workbench;

/// <summary>All names that content can refer to, and where they are defined.</summary>
internal sealed class KnownContentNames
{
    /// <summary>Names of offer groups. The calendar can contain them in place of an offer's ID.</summary>
    public static readonly string[] OfferGroupNames = ["generic_buyall", "generic_1plus1", "generic_1plus2", "miniboard_rotation"];

    /// <summary>
    /// Filled by GetCachedContentNamesOfKind, one entry per kind. What and Home are words for the
    /// error message: what is sought, and where to look for it.
    /// </summary>
    private readonly Dictionary<ContentReferenceKind, (string What, string Home, HashSet<string> Names)> _namesByReferenceKind = [];

    /// <summary>
    /// Read when the instance is created. The same set can occur in both balance groups; this does
    /// no harm, since the names made from it end up in a HashSet.
    /// </summary>
    private readonly List<BoardItemSetData> _itemSets =
    [
        .. BoardDataLoader.LoadMainBoard().BoardItemDictionary.Values,
        .. BoardDataLoader.LoadMainBoard().BoardItemDictionaryVariant.Values,
        .. Assets
            .ListFiles("events", "items.json")
            .Concat(Assets.ListFiles("challenge", "*-items.json"))
            .SelectMany(file => ItemSetReader.ReadItemSetsAndBoardDictionaryNames(Assets.ReadText(file)))
            .Select(entry => entry.Set),
    ];

    /// <summary>The offer configurations of all profiles.</summary>
    private List<JToken> OfferConfigs =>
        field ??= [.. BalanceChecks.AllConfigs.Where(record => record.Type == typeof(SpecialOffersConfig)).Select(record => record.Json)];

    /// <summary>Returns the error, or null if the text refers to something that exists.</summary>
    public string? FindReferenceError(ContentReferenceKind kind, string text)
    {
        // Color is tested by parsing, as there is no list of colors. Card pictures and styles can
        // hold several names, and only the first error among them is returned. The other kinds
        // hold one name.
        switch (kind)
        {
            case ContentReferenceKind.Color:
                return Color.TryParse(text, out _) ? null : $"{text} is not a color such as #4A1862";
            case ContentReferenceKind.CardPicture:
                // The form is tested before the names, so GetSpriteNames only gets a text whose
                // parts are valid. The pictures in it are then looked up as kind Picture, which is
                // why CardPicture has no list of names.
                var brokenPart = ComposedCardPicture.FindInvalidPart(text);
                return brokenPart == null
                    ? FindErrorOfFirstUnknownName(ContentReferenceKind.Picture, ComposedCardPicture.GetSpriteNames(text))
                    : $"'{brokenPart}' needs a name, a position and a size, such as 11_5 0 -8 60";
            case ContentReferenceKind.Style:
                return FindErrorOfFirstUnknownName(kind, text.Split(' '));
            default:
                return FindUnknownNameError(kind, text);
        }
    }

    /// <summary>
    /// Stops at the first unknown name, so the names after it are not looked up. No names at all
    /// means no error.
    /// </summary>
    private string? FindErrorOfFirstUnknownName(ContentReferenceKind kind, IEnumerable<string> names) =>
        names.Select(name => FindUnknownNameError(kind, name)).FirstOrDefault(error => error != null);

    private string? FindUnknownNameError(ContentReferenceKind kind, string name)
    {
        var known = GetCachedContentNamesOfKind(kind);
        // A picture can be a single group of a drawing, written after "#".
        var searchedName = kind == ContentReferenceKind.Picture ? name.Split('#')[0] : name;
        // The comparison is exact, including upper and lower case. A name that differs only in
        // case is an error, and usually gets a hint.
        if (known.Names.Contains(searchedName))
            return null;
        var similarName = FindSimilarName(name, known.Names);
        var hint = similarName == null ? "" : $"; did you mean {similarName}?";
        return $"there is no {known.What} {name} (see {known.Home}{hint})";
    }

    private (string What, string Home, HashSet<string> Names) GetCachedContentNamesOfKind(ContentReferenceKind kind)
    {
        if (!_namesByReferenceKind.TryGetValue(kind, out var known))
        {
            // The names arrive as a lazy sequence, which would read the folders or configurations
            // again at each use. Copying them into a HashSet reads them once, drops duplicates and
            // makes the lookup fast.
            var (what, home, names) = ReadContentNamesOfKind(kind);
            known = (what, home, [.. names]);
            _namesByReferenceKind[kind] = known;
        }
        return known;
    }

    /// <summary>
    /// Names must have the form in which content writes them: customers without their folder, items
    /// as set and level such as 11_5, and numeric IDs as text. A new kind needs a line here, or a
    /// case of its own in FindReferenceError as Color has; otherwise the last line throws.
    /// </summary>
    private (string What, string Home, IEnumerable<string> Names) ReadContentNamesOfKind(ContentReferenceKind kind) =>
        kind switch
        {
            ContentReferenceKind.Picture => ("picture", "art", GetPictureNames()),
            ContentReferenceKind.Customer => (
                "customer",
                "art/figures/customers",
                GetNamesInFolder(ComposedCardPicture.CustomerArtFolder, GetPictureNames())
            ),
            ContentReferenceKind.Figure => ("figure", "content/figures", GetJsonFileNames("figures").Concat(GetPictureNames())),
            ContentReferenceKind.View => ("view", "content/views", ViewFactory.ViewNames),
            ContentReferenceKind.Style => (
                "style",
                "content/views/styles.xml",
                ViewFactory.ViewFiles.GetRootElement("styles").Elements().Select(style => (string)style.Attribute("name")!)
            ),
            ContentReferenceKind.Text => ("text", "content/texts/en", LocalizedTexts.GetAllTexts(LocalizedTexts.EnglishLanguageCode).Keys),
            // "Season" is added, because the texts that all seasons share have no table of their own.
            ContentReferenceKind.TextTable => (
                "table of texts",
                "content/texts/en",
                LocalizedTexts.GetAllTexts(LocalizedTexts.EnglishLanguageCode).Keys.Select(key => key.Split('/')[0]).Append("Season")
            ),
            ContentReferenceKind.Item => (
                "item",
                "content/items",
                _itemSets.SelectMany(set => set.Items).Select(item => $"{item.SetID}_{item.Level}")
            ),
            ContentReferenceKind.ItemFile => ("file of items", "content/items", ContentCheckRunner.ItemDefinitionFiles),
            ContentReferenceKind.ItemSet => ("item set", "content/items", _itemSets.Select(set => $"{set.SetID}")),
            ContentReferenceKind.Sound => (
                "sound",
                "content/sounds",
                SoundDefinitions.Load().SoundRecipesByName.Keys.Concat(SoundDefinitions.EventMusicNames)
            ),
            ContentReferenceKind.Season => ("season", "content/seasons", GetJsonFileNames("seasons").Where(name => name != "common")),
            ContentReferenceKind.Album => ("album", "content/albums", GetJsonFileNames("albums")),
            ContentReferenceKind.BoardWeek => (
                "board week",
                "content/events",
                GetNamesOfEventsWithFile("board.json").Intersect(GetNamesOfEventsWithFile("event.json"))
            ),
            ContentReferenceKind.Event => (
                "event",
                "docs/EVENTS.md",
                FeatureList.AllFeatures.OfType<RecurringEventFeature>().Select(known => $"{known.EventID}")
            ),
            ContentReferenceKind.EventLook => ("event theme", "content/events", GetNamesOfEventsWithFile("event.json")),
            ContentReferenceKind.Party => (
                "daily challenge",
                "content/challenge",
                DailyChallengeContent.ReadAllChallenges().Keys.Select(id => $"{id}")
            ),
            ContentReferenceKind.Offer => (
                "offer",
                "qr_offers",
                ReadNamesFromOfferConfigs("SpecialOffers[*].OfferID").Concat(OfferGroupNames)
            ),
            ContentReferenceKind.OfferKind => ("kind of offer", string.Join(", ", OfferKinds.Names), OfferKinds.Names),
            ContentReferenceKind.Product => ("product", "content/" + ShopCatalogueReader.FileName, GetProductIds()),
            ContentReferenceKind.Pack => ("pack", "packs", ContentPackWriter.PackFolders.Select(pack => Path.GetFileName(pack))),
            _ => throw new ArgumentOutOfRangeException(nameof(kind)),
        };

    /// <summary>Returns the name that was probably meant, or null if all are very different.</summary>
    public static string? FindSimilarName(string name, IEnumerable<string> knownNames)
    {
        // The most matching letters win, and among equals the name closest in length. With no
        // known names MaxBy gives null, and the empty text then takes its place.
        var nearest = knownNames.MaxBy(other => (CountMatchingLetters(name, other), -Math.Abs(other.Length - name.Length))) ?? "";
        // At least half of the letters must match. For generic_1plus3, the name generic_1plus1
        // shares 13 of 14 letters, and 26 is not less than 14, so it is suggested.
        return CountMatchingLetters(name, nearest) * 2 < name.Length ? null : nearest;
    }

    /// <summary>Counts the letters that both names share at the start and at the end.</summary>
    private static int CountMatchingLetters(string name, string other) =>
        Math.Min(
            GetCommonPrefixLength(name, other) + GetCommonPrefixLength(name.Reverse(), other.Reverse()),
            Math.Min(name.Length, other.Length)
        );

    /// <summary>
    /// Zip ends with the shorter name, so different lengths are fine. Called with both names
    /// reversed, this gives the length of the common ending. For two equal names of 4 letters the
    /// start and the end give 4 each, which is why the caller limits the sum to the length of the
    /// shorter name.
    /// </summary>
    private static int GetCommonPrefixLength(IEnumerable<char> name, IEnumerable<char> other) =>
        name.Zip(other).TakeWhile(letters => letters.First == letters.Second).Count();

    /// <summary>
    /// Cuts off the folder with its slash and the extension: figures/cat.json becomes cat. A path
    /// in a subfolder would keep that part of its name.
    /// </summary>
    private static IEnumerable<string> GetJsonFileNames(string folder) =>
        Assets.ListFiles(folder, "*.json").Select(file => file[(folder.Length + 1)..^".json".Length]);

    /// <summary>
    /// The name of an event is the folder below events: events/picnic/board.json gives picnic.
    /// </summary>
    private static IEnumerable<string> GetNamesOfEventsWithFile(string file) =>
        Assets.ListFiles("events", file).Select(path => path.Split('/')[1]);

    /// <summary>
    /// Keeps the names that start with the folder and removes it from them. The folder must
    /// therefore end with a slash if the results are not to begin with one.
    /// </summary>
    private static IEnumerable<string> GetNamesInFolder(string folder, IEnumerable<string> names) =>
        names.Where(name => name.StartsWith(folder, StringComparison.Ordinal)).Select(name => name[folder.Length..]);

    /// <summary>
    /// Lists the drawings in the subfolders of the art folder, and those of the active content
    /// packs. Files directly in the art folder are not included. Names use forward slashes on each
    /// platform, so that they match the content. The extension is cut off by length, so the files
    /// of the packs must end in .svg too.
    /// </summary>
    private static IEnumerable<string> GetPictureNames() =>
        Directory
            .EnumerateDirectories(Assets.ArtFolder)
            .Where(folder => Path.GetFileName(folder) != "node_modules")
            .SelectMany(folder => Directory.EnumerateFiles(folder, "*.svg", SearchOption.AllDirectories))
            .Select(file => Path.GetRelativePath(Assets.ArtFolder, file).Replace('\\', '/'))
            .Concat(ContentPacks.ListActiveFiles(ContentPacks.ArtFolderPrefix).Select(file => file[ContentPacks.ArtFolderPrefix.Length..]))
            .Select(file => file[..^".svg".Length])
            // Pictures in <c>art/ui</c> can also be named without the folder.
            .SelectMany(name => name.StartsWith("ui/", StringComparison.Ordinal) ? [name["ui/".Length..], name] : (string[])[name]);

    /// <summary>Free packages are not in the catalogue. Designers choose their IDs.</summary>
    private IEnumerable<string> GetProductIds() =>
        ShopCatalogueReader
            .ParseCatalogue(Assets.ReadText(ShopCatalogueReader.FileName))
            .Packages.Select(package => package.SerializedAndroidPackageID ?? "")
            .Concat(ReadNamesFromOfferConfigs("$..Packages[?(@.IsFree == true)].SerializedPackageID"));

    /// <summary>
    /// Searches the offers of all profiles, so a name counts as known if one profile has it. A
    /// configuration without the path adds nothing. Numbers become text, as the names are compared
    /// as text.
    /// </summary>
    private IEnumerable<string> ReadNamesFromOfferConfigs(string jsonPath) =>
        OfferConfigs.SelectMany(record => record.SelectTokens(jsonPath)).Select(name => $"{name}");
}
