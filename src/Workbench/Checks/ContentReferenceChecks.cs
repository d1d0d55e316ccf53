/*
 * Walks through JSON side by side with the .NET type that it is read into, and reports names of
 * missing content, unknown members and numbers that do not fit. Both checks and
 * FindErrorsInRemoteConfig lead to FindReferenceErrors, which calls itself for lists, dictionaries
 * and members until it reaches single values. On the way down it passes the kind of content that
 * texts refer to, until a member declares its own. The types of members are cached in a static
 * dictionary, which holds nothing about the content and so stays valid when the content folder or
 * the packs change.
 */
using System.IO.Enumeration;
using System.Text.RegularExpressions;
using Newtonsoft.Json.Linq;
using Newtonsoft.Json.Serialization;

namespace Workbench;

/// <summary>Finds members with a <see cref="ContentReferenceAttribute"/> that refer to something that does not exist.</summary>
internal static class ContentReferenceChecks
{
    /// <summary>
    /// The types of all content files. The first matching row is used. Files without a type are checked by the code that reads them.
    /// </summary>
    private static readonly (string Files, Type? Type, ContentReferenceKind? Kind)[] ContentFileTypes =
    [
        ("albums/*", typeof(CardAlbumContent), null),
        ("board/* events/*/board.json", typeof(BoardWeekBoardData), null),
        ("challenge/*concepts.json", typeof(Dictionary<int, DailyChallengeContent>), null),
        ("challenge/first-week.json", typeof(List<DailyChallengeRewardData>), null),
        ("challenge/week-chests.json", typeof(Dictionary<int, string>), ContentReferenceKind.Picture),
        ("daily/*", typeof(ItemCollectionData), null),
        ("events/???00/event.json", typeof(BoardWeekThemeData), null),
        ("events/*/event.json", typeof(RecurringEventContentBase), null),
        ("events/shared.json", typeof(SharedRecurringEventLocalConfig), null),
        ("makeover/*", typeof(MakeoverDataBuilder), null),
        ("rewards/animation.json", typeof(RewardAnimationConfig), null),
        ("rewards/board-particles.json", typeof(BoardParticleData), ContentReferenceKind.View),
        ("rewards/level-up-chances.json", typeof(LevelUpChestChances), null),
        ("rewards/shows.json", typeof(Dictionary<string, RewardPresentationUIData>), null),
        ("rewards/sprites.json", typeof(RewardSpriteOverrides), null),
        ("seasons/*", typeof(SeasonTheme), null),
        ("service/*", typeof(RemoteConfigDefinition), null),
        ("shop/*", typeof(IAPPackagesConfig), null),
        ("startup/game.json", typeof(GameConfig), null),
        ("tasks/customers.json", typeof(CustomerFigureData), null),
        ("tasks/generation.json", typeof(TaskGenerationBalanceValues), null),
        ("tasks/plan.json", typeof(DesignedTaskListBuilder), null),
        ("tasks/story.json", typeof(StoryData), null),
        ("tasks/timed.json", typeof(TimeLimitedTaskData), null),
        ("tutorial/*", typeof(List<TutorialStepConfig>), null),
        ("challenge/week-lesson.json defaults/* figures/* items/chains.json loops/* settings.json sounds/* startup/*", null, null),
        ("events/*/tune.json tasks/strip-order.json texts/*", null, null),
        ("items/* challenge/*-items.json events/*/items.json", typeof(List<BoardItemSetData>), null),
    ];

    /// <summary>Pairs of members that together refer to an item.</summary>
    private static readonly (string Set, string Level)[] ItemSetAndLevelMemberNames =
    [
        ("SetID", "Level"),
        ("SetID", "LevelID"),
        ("SetID", "MaxLevel"),
        ("SetID", "SpawnerLevel"),
        ("Id", "Level"),
        ("ItemSet", "LevelText"),
        ("ItemSetID", "LevelText"),
        ("SpawnerSetID", "SpawnerLevelID"),
    ];

    /// <summary>
    /// Shared because a resolver keeps the contracts it has built, and the walk asks for one at
    /// each value.
    /// </summary>
    private static readonly DefaultContractResolver ContractResolver = new();

    /// <summary>
    /// Caches the type of each member. The first entries are members that exist only in the files, and not in the classes.
    /// </summary>
    private static readonly Dictionary<(Type, string), (Type Type, ContentReferenceKind? Kind)?> MemberTypesByOwnerAndName = new()
    {
        [(typeof(BoardItemData), "Count")] = (typeof(int), null),
        [(typeof(BoardItemData), "Kind")] = (typeof(string), null),
        [(typeof(BoardItemSetData), "Dictionary")] = (typeof(string), null),
        [(typeof(BoardItemSetData), "JellyPrices")] = (typeof(List<int>), null),
        [(typeof(BoardItemSetData), "Levels")] = (typeof(List<BoardItemData>), null),
        [(typeof(BoardItemSetData), "Prices")] = (typeof(List<int>), null),
        [(typeof(BoardWeekBoardData), "ItemFiles")] = (typeof(List<string>), ContentReferenceKind.ItemFile),
        [(typeof(ShopPackage), "Kind")] = (typeof(string), null),
        [(typeof(ShopPackage), "Product")] = (typeof(string), null),
    };

    /// <summary>
    /// The path comes first in the errors because FindReferencesToOtherContentPacks runs this check
    /// again with fewer packs and keeps only errors that start with "packs/".
    /// </summary>
    [ContentCheck(RunsForEachContentPack = true)]
    private static IEnumerable<string> FindBrokenReferencesInFiles()
    {
        // Created in the body and not in a static field, because the runner activates the packs to
        // check just before it runs this method.
        var contentNames = new KnownContentNames();
        foreach (var file in Assets.ListFiles("", "*.json"))
        {
            var place = ContentCheckRunner.GetPathInProject(file);
            var rowIndex = Array.FindIndex(ContentFileTypes, row =>
                row.Files.Split(' ').Any(pattern => FileSystemName.MatchesSimpleExpression(pattern, file))
            );
            // FindIndex returns -1 if no pattern fits, so a new sort of content file needs a row
            // in the table before it passes.
            if (rowIndex < 0)
            {
                yield return $"{place}: the game does not read this file: check its name and folder";
                continue;
            }
            var (_, type, kind) = ContentFileTypes[rowIndex];
            if (type == null)
                continue;
            // The kind of the row applies from the top of the file: in challenge/week-chests.json,
            // the texts in the dictionary are names of pictures. Malformed JSON throws here, and
            // the runner then reports that exception in place of all errors of this check.
            foreach (var error in FindReferenceErrors(JToken.Parse(Assets.ReadText(file)), type, kind, contentNames))
                yield return $"{place}: {error}";
        }
    }

    [ContentCheck]
    private static IEnumerable<string> FindBrokenReferencesInConfigs()
    {
        var known = new KnownContentNames();
        // The same error is reported only for the first configuration.
        var seen = new HashSet<string>();
        // A clone has no parent, so the paths in its errors start at the record itself and not at
        // the file around it. This makes the same mistake read the same in several configurations,
        // which the set of seen errors relies on. The set compares errors without their place.
        foreach (var (place, json, type, _) in BalanceChecks.AllConfigs)
        foreach (var fault in FindReferenceErrors(json.DeepClone(), type, kind: null, known).Where(seen.Add))
            yield return $"content/{place}.json: {fault}";
    }

    /// <summary>Finds misspelt members in the value of a remote config, and names of items and other content that do not exist.</summary>
    public static IEnumerable<string> FindErrorsInRemoteConfig(RemoteFeature feature, JToken json) =>
        FindReferenceErrors(json.DeepClone(), feature.BuiltInValue.GetType(), kind: null, new KnownContentNames());

    /// <param name="kind">What the texts in this value refer to; null if unknown.</param>
    private static IEnumerable<string> FindReferenceErrors(
        JToken json,
        Type type,
        ContentReferenceKind? kind,
        KnownContentNames contentNames
    )
    {
        // The contract tells how the JSON library would read the type: as a list, a dictionary or
        // an object with members. Both the shape of the JSON and the contract decide which case
        // applies.
        var contract = ContractResolver.ResolveContract(type);
        switch (json)
        {
            case JValue value:
                // Removes the nullable wrapper, so that an int? or a nullable enum gets the same
                // checks as the plain type.
                var error = FindReferenceError(value, Nullable.GetUnderlyingType(type) ?? type, kind, contentNames);
                return error == null ? [] : [$"{value.Path}: {error}"];
            case JArray list:
                // If the type is not a list, or does not tell the type of its entries, the entries
                // are checked against the type itself.
                var entryType = (contract as JsonArrayContract)?.CollectionItemType ?? type;
                return list.SelectMany(entry => FindReferenceErrors(entry, entryType, kind, contentNames));
            // Only the values are followed, with the kind of the dictionary. The keys are not
            // looked up.
            case JObject record when contract is JsonDictionaryContract dictionary:
                return record
                    .PropertyValues()
                    .SelectMany(entry => FindReferenceErrors(entry, dictionary.DictionaryValueType!, kind, contentNames));
            // Members are checked one by one first. Items that are split into a set and a level
            // need the whole record, so they follow in a second step.
            case JObject record when contract is JsonObjectContract:
                return record
                    .Properties()
                    .SelectMany(member => FindMemberErrors(member, type, kind, contentNames))
                    .Concat(FindUnknownItems(record, type, contentNames));
            // Here the JSON is an object, but its type has neither members nor entries to compare
            // with, so nothing is reported.
            default:
                return [];
        }
    }

    /// <summary>
    /// The error gets the path of the record, because the item is put together from two members.
    /// </summary>
    private static IEnumerable<string> FindUnknownItems(JObject record, Type type, KnownContentNames contentNames) =>
        GetReferencedItems(type, record)
            .Select(item => contentNames.FindReferenceError(ContentReferenceKind.Item, item))
            .OfType<string>()
            .Select(error => $"{record.Path}: {error}");

    /// <summary>
    /// A kind declared on the member wins over the one from above. Without either, kind stays null,
    /// and only texts that look like an item are looked up.
    /// </summary>
    private static IEnumerable<string> FindMemberErrors(
        JProperty member,
        Type owner,
        ContentReferenceKind? kind,
        KnownContentNames contentNames
    ) =>
        FindMemberTypeAndReferenceKind(owner, member.Name) is { } known
            ? FindReferenceErrors(member.Value, known.Type, known.Kind ?? kind, contentNames)
            : [$"{member.Path}: there is no such member: {DescribeMembersWithSimilarName(owner, member.Name)}"];

    private static string DescribeMembersWithSimilarName(Type owner, string name)
    {
        // Suggestions come from the same types that the failed lookup searched, so a suggested
        // member is one that would be accepted.
        var names = GetTypesThatMayDeclareMember(owner)
            .SelectMany(type => GetJsonProperties(type).Select(property => property.PropertyName!));
        return KnownContentNames.FindSimilarName(name, names) is { } similarName ? $"did you mean {similarName}?" : "check its spelling";
    }

    private static string? FindReferenceError(JValue value, Type type, ContentReferenceKind? kind, KnownContentNames contentNames)
    {
        // A JSON null passes. The text "12" passes as well, but 3.5 does not, nor does 3000000000,
        // which exceeds the range of an int.
        if (type == typeof(int) && value.Value != null && !int.TryParse($"{value}", out _))
            return $"{value} must be a whole number";
        // The JSON reader accepts any number for an enum, so numbers without a member are reported here. Another check reports unknown
        // names.
        if (type.IsEnum && Enum.TryParse(type, $"{value}", ignoreCase: true, out var member) && !Enum.IsDefined(type, member))
        {
            // Lists each value with its number and its name, as content may use either. A
            // combination of enum members without a name of its own also ends up here.
            var members = Enum.GetValues(type).Cast<object>().Select(defined => $"{defined:D} {defined}");
            return $"{value} is not allowed here. Possible values: {string.Join(", ", members)}";
        }
        return GetReferenceKind(value, kind) is { } referenceKind ? contentNames.FindReferenceError(referenceKind, $"{value}") : null;
    }

    private static ContentReferenceKind? GetReferenceKind(JValue value, ContentReferenceKind? declaredKind)
    {
        // An empty text or a 0 counts as no reference. The JSON library reads whole numbers as
        // long, hence 0L here and the test for long below.
        if (value.Value is "" or 0L)
            return null;
        if (value.Value is string text)
        {
            // A text such as "12_3" is treated as set 12, level 3 even if nothing declares it. A
            // declared kind takes precedence.
            var looksLikeItem = Regex.IsMatch(text, @"^\d+_\d+$");
            return declaredKind ?? (looksLikeItem ? ContentReferenceKind.Item : null);
        }
        // Numbers are names only for these kinds. A kind passed down from above also reaches
        // amounts and other numbers beside the names, which must not be looked up as, say, a view.
        var hasNumericIds =
            declaredKind
            is ContentReferenceKind.ItemSet
                or ContentReferenceKind.BoardWeek
                or ContentReferenceKind.Event
                or ContentReferenceKind.Party;
        return value.Value is long && hasNumericIds ? declaredKind : null;
    }

    /// <summary>
    /// A pair counts only if the type has both members and the record gives at least one. With
    /// SetID 12 and Level 3 the result is "12_3"; with SetID alone it is "12_0". Upper and lower
    /// case are ignored, as in the member lookup.
    /// </summary>
    private static IEnumerable<string> GetReferencedItems(Type type, JObject record) =>
        from pair in ItemSetAndLevelMemberNames
        where FindMemberTypeAndReferenceKind(type, pair.Set) != null && FindMemberTypeAndReferenceKind(type, pair.Level) != null
        let set = record.GetValue(pair.Set, StringComparison.OrdinalIgnoreCase)
        let level = record.GetValue(pair.Level, StringComparison.OrdinalIgnoreCase)
        // A missing member counts as 0, so that the reference is reported as an error.
        where set != null || level != null
        select $"{set ?? 0}_{level ?? 0}";

    /// <summary>
    /// Returns null for a member that does not exist. The members that exist only in files are
    /// found by exact owner and spelling, because they are keys of the cache and no class declares
    /// them.
    /// </summary>
    private static (Type Type, ContentReferenceKind? Kind)? FindMemberTypeAndReferenceKind(Type type, string name)
    {
        if (MemberTypesByOwnerAndName.TryGetValue((type, name), out var member))
            return member;
        // Prefers the exact spelling, then ignores case. If several subclasses have the member,
        // the first one found decides its type.
        var property = GetTypesThatMayDeclareMember(type)
            .Select(owner => GetJsonProperties(owner).GetClosestMatchProperty(name))
            .FirstOrDefault(property => property != null);
        member = property == null ? null : (property.PropertyType!, GetDeclaredReferenceKind(property));
        // A null is stored too, so an unknown member is searched for once and not at each
        // occurrence.
        MemberTypesByOwnerAndName[(type, name)] = member;
        return member;
    }

    /// <summary>
    /// Returns the types that may declare a member of a JSON object of the given type. For event files, items, packages and boosters, these
    /// are all subclasses.
    /// </summary>
    private static IEnumerable<Type> GetTypesThatMayDeclareMember(Type type)
    {
        // The base type itself is among the results, because a type is assignable to itself. The
        // JSON is not matched to one subclass, so a member that any of them declares is accepted.
        var hasSubclasses = type.IsAbstract || type == typeof(RecurringEventContentBase);
        return hasSubclasses
            ? GameBoot.GameAssemblies.SelectMany(assembly => assembly.GetTypes()).Where(subclass => subclass.IsAssignableTo(type))
            : [type];
    }

    /// <summary>
    /// The cast needs a type that is read as an object with members. A list or dictionary type
    /// would throw here.
    /// </summary>
    private static JsonPropertyCollection GetJsonProperties(Type type) =>
        ((JsonObjectContract)ContractResolver.ResolveContract(type)).Properties;

    /// <summary>
    /// The type of the member decides first, then the end of its name, and last the attribute.
    /// Sprites and colours therefore need no attribute.
    /// </summary>
    private static ContentReferenceKind? GetDeclaredReferenceKind(JsonProperty member)
    {
        if (member.PropertyType == typeof(Sprite) || member.PropertyType == typeof(List<Sprite>))
            return ContentReferenceKind.Picture;
        if (member.PropertyType == typeof(Color))
            return ContentReferenceKind.Color;
        if (member.PropertyName!.EndsWith("SetIDLevel"))
            return ContentReferenceKind.Item;
        // Null here does not mean that the member is unchecked: FindMemberErrors then uses the
        // kind from above.
        var attributes = member.AttributeProvider!.GetAttributes(typeof(ContentReferenceAttribute), true);
        return attributes.OfType<ContentReferenceAttribute>().FirstOrDefault()?.Kind;
    }
}
