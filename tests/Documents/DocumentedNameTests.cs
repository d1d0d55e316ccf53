/*
 * Searches the Markdown documents of the project for commands, members, attributes, paths and
 * words that have no counterpart in the code or among the files. The test joins the code and all
 * file paths into one text, splits it into a set of words, and hands both to FindErrorsInDocument
 * for each document. Code spans go through all checks in FindErrors, lines of code blocks only
 * through FindUnknownCommandsAndMembers. Errors are yielded lazily and joined into one report, so
 * a single run lists all of them. A new kind of placeholder belongs in PlaceholderPattern or
 * NamesWithoutCounterpart.
 */
using System.Reflection;
using System.Text.RegularExpressions;

namespace Tests.DocumentsTests;

/// <summary>The compiler does not read the documents, so this test finds names in them that no longer exist.</summary>
public sealed partial class DocumentedNameTests
{
    private const BindingFlags AllMembers = BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.Instance | BindingFlags.Static;

    /// <summary>Names in examples, and names of files that only exist later.</summary>
    private static readonly string[] NamesWithoutCounterpart =
    [
        "GiftPopup",
        "key_gift_title",
        "night_market",
        "NightMarketFeature",
        "moon.json",
        "LikeThis",
        "qr_season_pass_config.json",
        "default_level_reward_config_newspawner.json",
        "TestResults/1",
        "trx",
    ];

    /// <summary>
    /// Generic types are stored without their arity, so List`1 would be found as "List". Types that
    /// share a name stay together under it, and an unknown name yields an empty sequence instead of
    /// an exception.
    /// </summary>
    private static readonly ILookup<string, Type> TypesByName = new[]
    {
        typeof(Node).Assembly,
        typeof(EventBus).Assembly,
        typeof(CurrentGame).Assembly,
        typeof(GameRoot).Assembly,
        typeof(HeadlessGame).Assembly,
        typeof(DocumentedNameTests).Assembly,
        typeof(JsonPropertyAttribute).Assembly,
    }
        .SelectMany(assembly => assembly.GetTypes())
        .ToLookup(type => type.Name.Split('`')[0]);

    /// <summary>
    /// Static classes are abstract and sealed to reflection, which is how they are found here. This
    /// field must stay below TypesByName, because static initializers run in the order of the text.
    /// </summary>
    private static readonly HashSet<string> ExtensionMemberNames =
    [
        .. from type in TypesByName.SelectMany(types => types)
        where type is { IsAbstract: true, IsSealed: true }
        from method in type.GetMethods(AllMembers)
        select method.Name.Replace("get_", ""),
    ];

    /// <summary>
    /// Paths start with a slash and use slashes on every system. The search for "/" + name
    /// therefore matches only from the beginning of a folder or file name. Of the root folder, only
    /// the files directly in it are added.
    /// </summary>
    private static readonly string[] ProjectFiles =
    [
        .. new[] { ".ci", "art", "content", "docs", "packs", "src", "tests" }
            .SelectMany(folder => Directory.EnumerateFiles(GetPath(folder), "*", SearchOption.AllDirectories))
            .Concat(Directory.EnumerateFiles(Assets.RootFolder))
            .Select(file => "/" + Path.GetRelativePath(Assets.RootFolder, file).Replace('\\', '/'))
            .Where(file => !file.Contains("/node_modules/") && !file.Contains("/TestResults/")),
    ];

    private static IEnumerable<string> Documents => ProjectFiles.Where(file => file.EndsWith(".md"));

    [Fact]
    public void DocumentsNameOnlyWhatExists()
    {
        // The documents' own text is left out, or each name would confirm itself. All paths are
        // added, so names of pictures and other files that are not read count as existing too.
        var text = string.Join('\n', ProjectFiles.Where(IsReadByCompilerOrGame).Select(ReadWithoutComments).Concat(ProjectFiles));
        var words = WordPattern.Matches(text).Select(match => match.Value).ToHashSet();
        var errors = Documents.SelectMany(document => FindErrorsInDocument(document, text, words));
        var report = string.Join('\n', errors);
        Assert.True(report == "", report);
    }

    private static IEnumerable<string> FindErrorsInDocument(string document, string projectText, HashSet<string> projectWords)
    {
        var isCodeBlock = false;
        foreach (var (index, line) in File.ReadLines(GetPath(document)).Index())
        {
            if (line.StartsWith("```"))
                isCodeBlock = !isCodeBlock;
            // Blocks of code declare names of their own, so only commands and members of existing classes are checked there.
            var errors = isCodeBlock
                ? FindUnknownCommandsAndMembers(line, ignoresUnknownClasses: true)
                : CodeSpanPattern.Matches(line).SelectMany(span => FindErrors(span.Groups[1].Value, projectText, projectWords));
            foreach (var error in errors)
                yield return $"{document[1..]}:{index + 1}: {error}";
        }
    }

    private static IEnumerable<string> FindErrors(string span, string projectText, HashSet<string> projectWords)
    {
        foreach (var error in FindUnknownCommandsAndMembers(span, ignoresUnknownClasses: false))
            yield return error;
        foreach (Match attribute in AttributePattern.Matches(span))
            if (!TypesByName.Contains(attribute.Groups[1].Value + "Attribute") && !IsPlaceholder(attribute.Value))
                yield return $"there is no attribute {attribute.Groups[1]}";
        // A document may leave out the leading folders: "Echo.cs" is found in "/tests/Echo.cs". A
        // slash at the end is cut off before the search.
        foreach (Match path in PathPattern.Matches(span))
            if (!ProjectFiles.Any(file => file.Contains("/" + path.Value.TrimEnd('/'))) && !IsPlaceholder(path.Value))
                yield return $"there is no file or folder {path}";
        foreach (Match word in WordPattern.Matches(span))
        {
            // Documents write "task_…" for all names that begin like this, and "Char70" for names with any number.
            var name = word.Value.TrimEnd([.. "0123456789"]).Replace(ConfigKeys.FeatureKeyPrefix, "");
            // Such fragments are searched for anywhere in the text, while other names must be
            // whole words: "task_" is enough for "task_…", but "Char70" needs the word "Char70" or
            // "Char".
            var isPartOfName = name.Contains('_') || span.Contains('…');
            var exists = isPartOfName ? projectText.Contains(name) : projectWords.Contains(word.Value) || projectWords.Contains(name);
            if (!exists && !IsPlaceholder(word.Value))
                yield return $"the project does not contain {word}";
        }
    }

    private static IEnumerable<string> FindUnknownCommandsAndMembers(string code, bool ignoresUnknownClasses)
    {
        foreach (Match command in CommandPattern.Matches(code))
            if (!IsCommand(command.Groups[1].Value))
                yield return $"./dev has no command {command.Groups[1]}";
        foreach (Match member in MemberPattern.Matches(code))
        {
            var (owner, name) = (member.Groups[1].Value, member.Groups[2].Value);
            var isIgnored = IsPlaceholder(member.Value) || (ignoresUnknownClasses && !TypesByName.Contains(owner));
            if (!isIgnored && !HasMember(owner, name))
                yield return $"there is no {member}";
        }
    }

    /// <summary>Documents write XPopup, x_config or PATH for a name that the reader chooses.</summary>
    private static bool IsPlaceholder(string name) => PlaceholderPattern.IsMatch(name) || NamesWithoutCounterpart.Any(name.EndsWith);

    private static bool IsCommand(string name) =>
        DevCommandLine.GetMethodsWithAttribute<CommandAttribute>().Any(command => command.Mark.Name == name);

    /// <summary>
    /// A pair of names passes in four ways: as a member of the type or its base types, as a known
    /// type with a method of any static class, as a type in a namespace that ends with the first
    /// name, or as a complete namespace such as Tests.DiariesTests.
    /// </summary>
    private static bool HasMember(string ownerName, string memberName) =>
        TypesByName[ownerName].SelectMany(GetBaseTypes).Any(type => type.GetMember(memberName, AllMembers).Length > 0)
        || (TypesByName.Contains(ownerName) && ExtensionMemberNames.Contains(memberName))
        || TypesByName[memberName].Any(type => type.Namespace?.EndsWith(ownerName) == true)
        || TypesByName.Any(types => types.Any(type => type.Namespace == $"{ownerName}.{memberName}"));

    /// <summary>
    /// The base types are visited one by one, because reflection on a derived type leaves out the
    /// private and the static members that its base types declare.
    /// </summary>
    private static IEnumerable<Type> GetBaseTypes(Type? type)
    {
        for (; type != null; type = type.BaseType)
            yield return type;
    }

    private static bool IsReadByCompilerOrGame(string file) =>
        Path.GetExtension(file) is ".cs" or ".json" or ".xml" or ".csproj" or ".props" or ".targets" or ".play" or "";

    private static string ReadWithoutComments(string file) => CommentPattern.Replace(File.ReadAllText(GetPath(file)), "");

    /// <summary>
    /// The leading slash must go, because Path.Combine drops the root folder if the second path is
    /// rooted.
    /// </summary>
    private static string GetPath(string file) => Path.Combine(Assets.RootFolder, file.TrimStart('/'));

    [GeneratedRegex("`([^`]+)`")]
    private static partial Regex CodeSpanPattern { get; }

    [GeneratedRegex(@"\./dev (?:-n )?(\w+)")]
    private static partial Regex CommandPattern { get; }

    [GeneratedRegex(@"(?<!\w)\[([A-Z]\w+)\b")]
    private static partial Regex AttributePattern { get; }

    /// <summary>
    /// Matches a path below a known folder, or a file name with one of four extensions. A path that
    /// runs into a wildcard, an ellipsis or an opening bracket, such as src/&lt;name&gt;, is not
    /// checked.
    /// </summary>
    [GeneratedRegex(@"(?<![\w./<>…*-])(?:(?:src|tests|content|docs|art|packs)/[\w./-]*|\w[\w./-]*\.(?:cs|json|xml|md))(?![\w*…\[<{])")]
    private static partial Regex PathPattern { get; }

    /// <summary>
    /// The last part keeps file names such as SnapshotTests.Buttons.cs from being read as members.
    /// In a chain of names, only the first pair is checked.
    /// </summary>
    [GeneratedRegex(@"(?<![\w.""/])([A-Z]\w+)\.([A-Z]\w+)(?![\w.]*\.cs)")]
    private static partial Regex MemberPattern { get; }

    [GeneratedRegex(@"(?<![\w\\])[A-Za-z]\w+")]
    private static partial Regex WordPattern { get; }

    [GeneratedRegex(@"\bX[A-Z][a-z]|\bx_|_x_|(?<![A-Za-z])[A-Z]{2,}(?![A-Za-z])")]
    private static partial Regex PlaceholderPattern { get; }

    /// <summary>
    /// The two slashes after a colon are kept, so that a web address does not cut off the rest of
    /// its line.
    /// </summary>
    [GeneratedRegex("(?<!:)//.*")]
    private static partial Regex CommentPattern { get; }
}
