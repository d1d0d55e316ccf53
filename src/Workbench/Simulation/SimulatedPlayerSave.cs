using Newtonsoft.Json;

namespace Workbench;

/// <summary>A save of a simulated player from an earlier release. Every later version must load it without any loss.</summary>
/// <param name="Standing">The <see cref="PlayerSummary"/> that was created in that release.</param>
/// <param name="Numbers">The balance values of that release: see <see cref="ChangedBalanceValueFinder"/>.</param>
public sealed record SimulatedPlayerSave(
    DateTime Clock,
    Dictionary<string, string> Store,
    Dictionary<string, string> Standing,
    Dictionary<string, string> Numbers
)
{
    private static readonly string[] EventKindsRequiredInSave = ["season", "event", "album", "trade"];

    public static string SavesFolder { get; } = Path.Combine(Assets.RootFolder, "tests", "Startup", "Lives");

    [Command(
        "keep DIR",
        "Adds a simulated save to the test data, as the save of the current version. The player must be in a season, an event and an album, and be able to trade in items.",
        "DIR  The data folder of \"live --data DIR\""
    )]
    internal static int Keep(CommandArguments arguments)
    {
        var save = AddPlayerSummaryAndBalanceValues(ConvertToCurrentVersion(CreateFromFolder(arguments.PositionalArguments[0])));
        var missingKind = EventKindsRequiredInSave.FirstOrDefault(kind => !save.Standing.Keys.Any(line => line.StartsWith(kind)));
        if (missingKind != null)
        {
            Console.Error.WriteLine($"Not added: the save has no active {missingKind}. Simulate more days with \"live\", and try again");
            return 1;
        }
        var file = Path.Combine(Directory.CreateDirectory(SavesFolder).FullName, $"{App.Version}.json");
        File.WriteAllText(file, JsonConvert.SerializeObject(save, Formatting.Indented) + "\n");
        Console.WriteLine($"{file}  {new FileInfo(file).Length >> 10} kB");
        return 0;
    }

    private static SimulatedPlayerSave AddPlayerSummaryAndBalanceValues(SimulatedPlayerSave save)
    {
        using var game = save.StartGameWithSave();
        return save with { Standing = PlayerSummary.DescribePlayer(game), Numbers = ChangedBalanceValueFinder.CreateValueSnapshot() };
    }

    /// <summary>Loads the save and plays on for a second, because the game then writes it in its current format.</summary>
    private static SimulatedPlayerSave ConvertToCurrentVersion(SimulatedPlayerSave save)
    {
        using var game = save.StartGameWithSave();
        game.RunFor(1);
        game.Close();
        return CreateFromFolder(game.DataFolder);
    }

    /// <summary>All releases with a stored save, the oldest first.</summary>
    public static IEnumerable<string> VersionsWithStoredSave =>
        Directory.GetFiles(SavesFolder, "*.json").Select(file => Path.GetFileNameWithoutExtension(file)).OrderBy(Version.Parse);

    public static SimulatedPlayerSave Read(string version) =>
        JsonConvert.DeserializeObject<SimulatedPlayerSave>(File.ReadAllText(Path.Combine(SavesFolder, version + ".json")))!;

    /// <summary>Starts the current version of the game with this save, one second after the time at which the player closed it.</summary>
    /// <param name="prepare">
    /// Called before the game starts. A window must be opened here, because the first popup waits until it has been drawn.
    /// </param>
    public HeadlessGame StartGameWithSave(Action<HeadlessGame>? prepare = null)
    {
        var game = new HeadlessGame();
        HeadlessGame.SetPaymentStoreEnabled(true);
        AppSettings.SettingOverridesByName[FeatureList.EnabledFeaturesSettingName] = "";
        Device.VirtualUtcNow = Clock.AddSeconds(1);
        foreach (var (key, value) in Store)
            KeyValueStore.SetString(key, value);
        KeyValueStore.Flush();
        game.SimulateProcessRestart();
        prepare?.Invoke(game);
        return game.Start();
    }

    private static SimulatedPlayerSave CreateFromFolder(string folder)
    {
        var values = JsonConvert.DeserializeObject<Dictionary<string, string>>(
            File.ReadAllText(Path.Combine(folder, KeyValueStore.FileName))
        )!;
        return new(
            Clock: DateTime.UnixEpoch.AddMilliseconds(long.Parse(values[LastSessionTimes.LastKnownGameTimeKey])),
            Store: values.Where(IsPlainValueOrPlayerSave).ToDictionary(),
            Standing: [],
            Numbers: []
        );

        static bool IsPlainValueOrPlayerSave(KeyValuePair<string, string> value)
        {
            const int MaxPlainValueLength = 29;
            return value.Value.Length <= MaxPlainValueLength || value.Key == SaveCorrupter.PlayerSaveEntryName;
        }
    }
}
