using System.Reflection;

namespace Workbench;

/// <summary>
/// Makes a static method that returns <c>IEnumerable&lt;string&gt;</c> a content check. It runs on a new <see cref="HeadlessEngine"/>.
/// </summary>
[AttributeUsage(AttributeTargets.Method)]
internal sealed class ContentCheckAttribute : Attribute
{
    /// <summary>True if the check also runs for each pack on its own. Its errors must then start with the path of the file.</summary>
    public bool RunsForEachContentPack { get; init; }

    /// <summary>True if the check also runs for each configuration profile, because it compares several configurations.</summary>
    public bool RunsForEachConfigProfile { get; init; }
}

internal static partial class ContentCheckRunner
{
    [Command(
        "content [--folder DIR]",
        "Checks all content for errors, such as unknown names, wrong sums and missing values.",
        "--folder DIR  Checks this copy of the folder \"content\" instead"
    )]
    public static int Run(CommandArguments arguments)
    {
        var folder = arguments.FindOptionValue("--folder");
        var backgroundEventSearch = new MissedEventSearchProcess(folder);
        var errors = FindAllErrors(folder);
        PrintErrors(errors);
        if (errors.Count > 0)
            return 1;
        PrintChangedBalanceValues(folder);
        PrintEventsPlayersWillMiss(backgroundEventSearch.EventsPlayersWillMiss);
        return 0;
    }

    private static void PrintErrors(List<string> errors)
    {
        errors.ForEach(Console.WriteLine);
        if (!Font.AreGameFontsInstalled)
            Console.WriteLine(
                "Not checked: missing characters, and the length of tutorial texts. Both need the game's fonts, which a build downloads with npm."
            );
        Console.WriteLine(errors.Count == 0 ? "No errors" : $"{errors.Count} errors");
    }

    private static void PrintChangedBalanceValues(string? folder)
    {
        var release = SimulatedPlayerSave.VersionsWithStoredSave.Last();
        var changes = ChangedBalanceValueFinder.FindChangesSince(SimulatedPlayerSave.Read(release), folder);
        if (changes.Count > 0)
            Console.WriteLine(
                $"Changed since {release}, with an effect on players who are partway through:\n  {string.Join("\n  ", changes)}"
            );
    }

    private static void PrintEventsPlayersWillMiss(string[] missedEvents)
    {
        if (missedEvents.Length > 0)
            Console.WriteLine(
                $"Scheduled, but players will not get it (within a year, times in UTC):\n  {string.Join("\n  ", missedEvents)}"
            );
    }

    /// <param name="folder">A copy of <c>content/</c> to check; null for the project's own folder.</param>
    public static List<string> FindAllErrors(string? folder = null)
    {
        var originalFolder = Assets.ContentFolder;
        Assets.ContentFolder = folder ?? originalFolder;
        var errors = FindErrorsInContentFolder();
        Assets.ContentFolder = originalFolder;
        return [.. errors.Distinct()];
    }

    private static List<string> FindErrorsInContentFolder()
    {
        // Unreadable files would make other checks fail.
        var fileErrors = FindFileErrors();
        if (fileErrors.Count > 0)
            return fileErrors;
        var packs = ContentPackWriter.PackFolders;
        var checks = DevCommandLine.GetMethodsWithAttribute<ContentCheckAttribute>();
        var contentErrors = checks.SelectMany(check => Run(check.Method, packs)).ToList();
        if (contentErrors.Count > 0)
            return contentErrors;
        return [.. FindReferencesToOtherContentPacks(packs), .. FindConflictingValuesInConfigProfiles()];
    }

    private static List<string> Run(MethodInfo check, IEnumerable<string> packs)
    {
        using var game = new HeadlessGame();
        ContentPacks.ActivateLocalPackFolders(packs);
        return FindErrorsIncludingExceptions(check);
    }

    private static List<string> FindErrorsIncludingExceptions(MethodInfo check)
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

    public static IEnumerable<string> FindReferencesToOtherContentPacks(IEnumerable<string> packs) =>
        from companions in ContentPackWriter.GroupPacksDeliveredTogether(packs)
        from check in DevCommandLine.GetMethodsWithAttribute<ContentCheckAttribute>()
        where check.Mark.RunsForEachContentPack
        from fault in Run(check.Method, companions)
        // Errors in the list of outfits are ignored, because the list covers the characters of all packs and may name items in any pack.
        where fault.StartsWith("packs/", StringComparison.Ordinal) && !fault.Contains("/content/makeover/")
        select $"{fault.Split(" (see ")[0].Replace("there is no ", "")} is in another pack, which players may not have";

    [ContentCheck]
    private static IEnumerable<string> FindViewErrors() => ViewFactory.ViewNames.SelectMany(ViewFactory.FindErrors);

    [ContentCheck(RunsForEachContentPack = true)]
    private static IEnumerable<string> FindFigureErrors() =>
        Assets
            .ListFiles("figures", "*.json")
            .SelectMany(file =>
                FigureData.FindErrors(file["figures/".Length..^".json".Length]).Select(fault => $"{GetPathInProject(file)}: {fault}")
            );
}
