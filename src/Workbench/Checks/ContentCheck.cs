using System.Reflection;

namespace Workbench;

/// <summary>Marks a static <c>IEnumerable&lt;string&gt; Faults()</c> as one of the content checks. It runs on a fresh <see cref="HeadlessEngine"/>.</summary>
[AttributeUsage(AttributeTargets.Method)]
internal sealed class ContentCheckAttribute : Attribute
{
    /// <summary>Whether it also looks at each pack without the others. It then begins a fault with the file's place.</summary>
    public bool EachPack { get; init; }

    /// <summary>Whether it looks at what must fit together, and so once more at the records in force for each profile.</summary>
    public bool EachProfile { get; init; }
}

internal static partial class ContentCheck
{
    [Command("content [--folder DIR]", "Checks all content: every name, id, sum and reference.")]
    public static int Run(Arguments arguments)
    {
        var look = new LookBeside(arguments.Text("--folder"));
        var faults = Faults(arguments.Text("--folder"));
        faults.ForEach(Console.WriteLine);
        if (!Font.AreFetched)
            Console.WriteLine("Without the game's fonts neither letters nor the length of speeches were checked.");
        Console.WriteLine($"{faults.Count} faults");
        if (faults.Count > 0)
            return 1;
        var release = SimulatedSave.Versions.Last();
        if (ChangedBalanceValues.Since(SimulatedSave.Read(release), arguments.Text("--folder")) is { Count: > 0 } changes)
            Console.WriteLine($"Changed since {release}, with players in the middle:\n  {string.Join("\n  ", changes)}");
        if (look.Lines is { Length: > 0 } missed)
            Console.WriteLine($"Planned, and players miss it (within a year, times in UTC):\n  {string.Join("\n  ", missed)}");
        return 0;
    }

    /// <param name="folder">A copy of <c>content/</c> to check instead.</param>
    public static List<string> Faults(string? folder = null)
    {
        var own = Assets.ContentFolder;
        Assets.ContentFolder = folder ?? own;
        // What cannot be read would only make the checks stumble.
        var faults = FileFaults();
        if (faults.Count == 0)
            faults.AddRange(Commands.Marked<ContentCheckAttribute>().SelectMany(check => Run(check.Method, PackFolder.All)));
        if (faults.Count == 0)
            faults.AddRange(BorrowedThings(PackFolder.All).Concat(MisfitsOfProfiles()));
        Assets.ContentFolder = own;
        return [.. faults.Distinct()];
    }

    private static List<string> Run(MethodInfo check, IEnumerable<string> packs)
    {
        using var bench = new HeadlessEngine();
        Packs.Try(packs);
        return FaultsOf(check);
    }

    private static List<string> FaultsOf(MethodInfo check)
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

    /// <summary>What packs, all sound side by side, have only from each other: a player may be without the other one.</summary>
    public static IEnumerable<string> BorrowedThings(IEnumerable<string> packs) =>
        from companions in PackFolder.Companions(packs)
        from check in Commands.Marked<ContentCheckAttribute>()
        where check.Mark.EachPack
        from fault in Run(check.Method, companions)
        // The wardrobe names the things of all friends, and each brings her own.
        where fault.StartsWith("packs/", StringComparison.Ordinal) && !fault.Contains("/content/makeover/")
        select $"{fault.Split(" (see ")[0].Replace("there is no ", "")} lies in another pack";

    [ContentCheck]
    private static IEnumerable<string> ViewFaults() => Views.Names.SelectMany(Views.Check);

    [ContentCheck(EachPack = true)]
    private static IEnumerable<string> FigureFaults() =>
        Assets
            .List("figures", "*.json")
            .SelectMany(file => FigureData.Faults(file["figures/".Length..^".json".Length]).Select(fault => $"{PlaceOf(file)}: {fault}"));
}
