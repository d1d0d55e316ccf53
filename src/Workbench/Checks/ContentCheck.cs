using Newtonsoft.Json.Linq;

namespace Workbench;

/// <summary>Marks a static <c>IEnumerable&lt;string&gt; Faults()</c> as one of the content checks. It runs on a fresh <see cref="Bench"/>.</summary>
[AttributeUsage(AttributeTargets.Method)]
internal sealed class ContentCheckAttribute : Attribute;

internal static class ContentCheck
{
    [Command("content [--folder DIR]", "Checks all content: every name, id, sum and reference.")]
    public static int Run(Arguments arguments)
    {
        var look = new LookBeside(arguments.Text("--folder"));
        var faults = Faults(arguments.Text("--folder"));
        faults.ForEach(Console.WriteLine);
        Console.WriteLine($"{faults.Count} faults");
        if (faults.Count > 0)
            return 1;
        var release = LivedRecord.Versions.Last();
        if (ChangedNumbers.Since(LivedRecord.Read(release), arguments.Text("--folder")) is { Count: > 0 } changes)
            Console.WriteLine($"Changed since {release}, with players in the middle:\n  {string.Join("\n  ", changes)}");
        if (look.Lines is { Length: > 0 } missed)
            Console.WriteLine($"Planned within a year, and players miss it (times in UTC):\n  {string.Join("\n  ", missed)}");
        return 0;
    }

    /// <param name="folder">A copy of <c>content/</c> to check instead.</param>
    public static List<string> Faults(string? folder = null)
    {
        var own = Assets.ContentFolder;
        Assets.ContentFolder = folder ?? own;
        // One file that cannot be read, or stands there twice, would only make the checks stumble.
        var faults = FaultsIn("", file => JToken.Parse(Assets.Text(file))).Concat(PackFolder.Doubles(PackFolder.All)).ToList();
        // So would a record that begins with one which does not exist.
        if (faults.Count == 0)
            faults.AddRange(FaultsIn("service", file => ConfigPack.Read(file)));
        foreach (var (check, _) in faults.Count > 0 ? [] : Commands.Marked<ContentCheckAttribute>())
        {
            try
            {
                using var bench = new Bench();
                Packs.Try(PackFolder.All);
                faults.AddRange(check.CreateDelegate<Func<IEnumerable<string>>>()());
            }
            catch (Exception failure)
            {
                faults.Add($"{check.DeclaringType!.Name}.{check.Name}: {failure.Message}");
            }
        }
        Assets.ContentFolder = own;
        return [.. faults.Distinct()];
    }

    private static IEnumerable<string> FaultsIn(string folder, Func<string, object> read) =>
        Assets.List(folder, "*.json").Select(file => FaultIn(file, read)).OfType<string>();

    private static string? FaultIn(string file, Func<string, object> read)
    {
        try
        {
            read(file);
            return null;
        }
        catch (JsonException failure)
        {
            return $"content/{file}: {failure.Message}";
        }
    }

    /// <summary>What the service's usual profile forces for a feature, as the game reads it.</summary>
    /// <param name="key">As in <see cref="Features"/>, without the prefix.</param>
    public static IEnumerable<T> Configured<T>(string key) =>
        new ConfigPack(ConfigPack.DefaultProfile).Features.TryGetValue(ConfigKeys.Prefix + key, out var feature)
            ? feature
                .Record.SelectTokens("Rules[*].Force")
                .Select(value => Features.Complete(ConfigKeys.Prefix + key, value).ToObject<T>()!)
            : [];

    [ContentCheck]
    private static IEnumerable<string> ViewFaults() => Views.Names.SelectMany(Views.Check);

    [ContentCheck]
    private static IEnumerable<string> FigureFaults() =>
        Assets
            .List("figures", "*.json")
            .SelectMany(file => FigureData.Faults(file["figures/".Length..^".json".Length]).Select(fault => $"content/{file}: {fault}"));
}
