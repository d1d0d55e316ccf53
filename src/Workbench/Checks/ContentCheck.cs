using System.Reflection;

namespace Workbench;

/// <summary>
/// Makes a static method that returns <c>IEnumerable&lt;string&gt;</c> a content check. It runs on a new <see cref="HeadlessEngine"/>.
/// </summary>
[AttributeUsage(AttributeTargets.Method)]
internal sealed class ContentCheckAttribute : Attribute
{
    /// <summary>
    /// True if the check also runs for each pack without the others. Its errors must then start with the path of the file.
    /// </summary>
    public bool RunsForEachPack { get; init; }

    /// <summary>True if the check compares several configurations, and so must run again for each profile.</summary>
    public bool RunsForEachProfile { get; init; }
}

internal static partial class ContentCheck
{
    [Command("content [--folder DIR]", "Checks all content: every name, id, sum and reference.")]
    public static int Run(CommandArguments arguments)
    {
        var folder = arguments.GetText("--folder");
        var missedEventSearch = new MissedEventSearch(folder);
        var errors = FindAllErrors(folder);
        errors.ForEach(Console.WriteLine);
        if (!Font.AreGameFontsInstalled)
            Console.WriteLine("Without the game's fonts neither letters nor the length of speeches were checked.");
        Console.WriteLine($"{errors.Count} faults");
        if (errors.Count > 0)
            return 1;
        var release = SimulatedSave.Versions.Last();
        var changes = ChangedBalanceValues.FindChangesSince(SimulatedSave.Read(release), folder);
        if (changes.Count > 0)
            Console.WriteLine($"Changed since {release}, with players in the middle:\n  {string.Join("\n  ", changes)}");
        var missedEvents = missedEventSearch.MissedEvents;
        if (missedEvents.Length > 0)
            Console.WriteLine($"Planned, and players miss it (within a year, times in UTC):\n  {string.Join("\n  ", missedEvents)}");
        return 0;
    }

    /// <param name="folder">A copy of <c>content/</c> to check instead.</param>
    public static List<string> FindAllErrors(string? folder = null)
    {
        var originalFolder = Assets.ContentFolder;
        Assets.ContentFolder = folder ?? originalFolder;
        // Unreadable files would make other checks fail.
        var errors = FindFileErrors();
        if (errors.Count == 0)
        {
            var checks = Commands.GetMethodsWithAttribute<ContentCheckAttribute>();
            errors.AddRange(checks.SelectMany(check => Run(check.Method, ProjectPacks.Folders)));
        }
        if (errors.Count == 0)
            errors.AddRange(FindReferencesToOtherPacks(ProjectPacks.Folders).Concat(FindConflictsInProfiles()));
        Assets.ContentFolder = originalFolder;
        return [.. errors.Distinct()];
    }

    private static List<string> Run(MethodInfo check, IEnumerable<string> packs)
    {
        using var bench = new HeadlessEngine();
        Packs.ActivateFolders(packs);
        return FindErrors(check);
    }

    private static List<string> FindErrors(MethodInfo check)
    {
        try
        {
            return [.. check.CreateDelegate<Func<IEnumerable<string>>>()()];
        }
        catch (Exception failure)
        {
            return [$"{check.DeclaringType!.Name}.{check.Name}: {failure.Message}"];
        }
    }

    /// <summary>Finds references to content in other packs, because a player may not have these packs.</summary>
    public static IEnumerable<string> FindReferencesToOtherPacks(IEnumerable<string> packs) =>
        from companions in ProjectPacks.GroupByCompanions(packs)
        from check in Commands.GetMethodsWithAttribute<ContentCheckAttribute>()
        where check.Mark.RunsForEachPack
        from fault in Run(check.Method, companions)
        // The list of outfits names the items of all characters, and each character's pack contains its own.
        where fault.StartsWith("packs/", StringComparison.Ordinal) && !fault.Contains("/content/makeover/")
        select $"{fault.Split(" (see ")[0].Replace("there is no ", "")} lies in another pack";

    [ContentCheck]
    private static IEnumerable<string> FindViewErrors() => Views.Names.SelectMany(Views.FindErrors);

    [ContentCheck(RunsForEachPack = true)]
    private static IEnumerable<string> FindFigureErrors() =>
        Assets
            .ListFiles("figures", "*.json")
            .SelectMany(file =>
                FigureData.FindErrors(file["figures/".Length..^".json".Length]).Select(fault => $"{GetProjectPath(file)}: {fault}")
            );
}
