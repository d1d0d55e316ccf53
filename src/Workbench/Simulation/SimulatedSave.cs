using Newtonsoft.Json;

namespace Workbench;

/// <summary>What a player had lived up to when a version of the game came out: every later version must find her as she stood.</summary>
/// <param name="Clock">When she left.</param>
/// <param name="Store">Her save, without what a start can do without.</param>
/// <param name="Standing">As that version showed it.</param>
/// <param name="Numbers">What that version asked for: see <see cref="ChangedBalanceValues"/>.</param>
public sealed record SimulatedSave(
    DateTime Clock,
    Dictionary<string, string> Store,
    Dictionary<string, string> Standing,
    Dictionary<string, string> Numbers
)
{
    private const string PlayerKey = "enc_BoardController";

    private static readonly string[] RequiredEventKinds = ["season", "event", "album", "trade"];

    public static string Folder { get; } = Path.Combine(Assets.Root, "tests", "Startup", "Lives");

    [Command(
        "keep DIR",
        "Keeps the save of a life (\"live --data DIR\") among the tests' data, as that of this version. Season, event, album and trade must be under way."
    )]
    internal static int Keep(CommandArguments arguments)
    {
        var life = CreateFromFolder(arguments.PositionalWords[0]);
        using (var game = life.StartGame())
        {
            // Whatever version has led it until now: the record is this one's from here on.
            game.RunFor(1);
            game.Close();
            life = CreateFromFolder(game.DataFolder);
        }
        using (var game = life.StartGame())
            life = life with { Standing = Workbench.PlayerSummary.Create(game), Numbers = ChangedBalanceValues.ReadWatchedValues() };
        var missingKind = RequiredEventKinds.FirstOrDefault(kind => !life.Standing.Keys.Any(line => line.StartsWith(kind)));
        if (missingKind != null)
        {
            Console.Error.WriteLine($"Let her live on: no {missingKind} is under way");
            return 1;
        }
        var file = Path.Combine(Directory.CreateDirectory(Folder).FullName, $"{App.Version}.json");
        File.WriteAllText(file, JsonConvert.SerializeObject(life, Formatting.Indented) + "\n");
        Console.WriteLine($"{file}  {new FileInfo(file).Length >> 10} kB");
        return 0;
    }

    /// <summary>From the first release on.</summary>
    public static IEnumerable<string> Versions =>
        Directory.GetFiles(Folder, "*.json").Select(file => Path.GetFileNameWithoutExtension(file)).OrderBy(Version.Parse);

    public static SimulatedSave Read(string version) =>
        JsonConvert.DeserializeObject<SimulatedSave>(File.ReadAllText(Path.Combine(Folder, version + ".json")))!;

    /// <summary>The present version starts on it a moment later.</summary>
    /// <param name="prepare">Before it starts: a window that is not drawn holds up the first popup.</param>
    public HeadlessGame StartGame(Action<HeadlessGame>? prepare = null)
    {
        var game = new HeadlessGame();
        HeadlessEngine.SetPaymentStoreOpen(true);
        Settings.Overrides[FeatureList.OnlyFeaturesSetting] = "";
        Device.VirtualUtcNow = Clock.AddSeconds(1);
        foreach (var (key, value) in Store)
            Engine.Store.SetString(key, value);
        Engine.Store.Flush();
        game.SimulateCrash();
        prepare?.Invoke(game);
        return game.Start();
    }

    private static SimulatedSave CreateFromFolder(string folder)
    {
        var save = JsonConvert.DeserializeObject<Dictionary<string, string>>(
            File.ReadAllText(Path.Combine(folder, Engine.Store.FileName))
        )!;
        return new(
            DateTime.UnixEpoch.AddMilliseconds(long.Parse(save[AbsenceTimes.KeyLastKnownGameTime])),
            save.Where(value => value.Key == PlayerKey || value.Value.Length < 30).ToDictionary(),
            [],
            []
        );
    }
}
