namespace RibbonRoom;

/// <summary>Writes down how the rivals reckon, for the testers' pages. For players it does nothing.</summary>
public sealed class RaceTesterLog : ITesterPageProvider
{
    private const int MostMemories = 200;

    private static RaceTesterLog? _instance;

    private readonly List<RaceMemory> _memories = [];

    /// <summary>What a racer did and when; the player is 0.</summary>
    public sealed record RaceMemory(int RacerId, DateTime DateTime, string Log);

    public static RaceTesterLog Instance => _instance ??= new();

    /// <summary>Copies the memories to the log.</summary>
    public bool IsLogEnable { get; set; }

    /// <summary>Oldest first.</summary>
    public IReadOnlyList<RaceMemory> Memories => _memories;

    public long GetRemainingTime() => CurrentGame.Features?.GetHandler<PoolRaceHandler>()?.Race?.RemainingUpdateTime / 1000 ?? 0;

    /// <summary>The race is over for good.</summary>
    internal static void Destroy() => _instance = null;

    /// <param name="lines">Only put into words for testers: after a long absence the rivals reckon hundreds of times at once.</param>
    internal static void Note(int racer, string what, Func<IEnumerable<string>> lines)
    {
        if (!ConfigClient.IsTester())
            return;
        var log = $"{(racer == 0 ? "User:  " : $"Bot ID: {racer} ")}{what}\n{string.Join('\n', lines())}\n";
        if (Instance._memories.Count(memory => memory.RacerId == racer) > MostMemories)
            Instance._memories.RemoveAll(memory => memory.RacerId == racer);
        Instance._memories.Add(new(racer, DateUtils.GetDateTimeNow(), log));
        if (Instance.IsLogEnable)
            LogManager.Log((racer == 0 ? "Race: " : "Pool Race: ") + log);
    }

    internal static IEnumerable<string> Describe(IEnumerable<RaceCoinGainLog> coins) =>
        coins.Select(coin => $"Coin Log Time: {coin.LogTime} Amount: {coin.CountAmount}");
}
