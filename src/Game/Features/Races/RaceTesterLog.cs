namespace RibbonRoom;

/// <summary>Writes down how the rivals reckon, for the testers' pages. For players it does nothing.</summary>
public sealed class RaceTesterLog : ITesterPageProvider
{
    private const int MaxEntriesPerRacer = 200;

    private static RaceTesterLog? _instance;

    private readonly List<RaceLogEntry> _entries = [];

    /// <summary>What a racer did and when; the player is 0.</summary>
    public sealed record RaceLogEntry(int RacerId, DateTime LoggedAt, string Text);

    public static RaceTesterLog Instance => _instance ??= new();

    /// <summary>Copies the memories to the log.</summary>
    public bool IsCopiedToMainLog { get; set; }

    /// <summary>Oldest first.</summary>
    public IReadOnlyList<RaceLogEntry> Entries => _entries;

    public long GetSecondsUntilUpdate() => CurrentGame.Features?.GetHandler<PoolRaceHandler>()?.Race?.MsUntilBotsMove / 1000 ?? 0;

    /// <summary>The race is over for good.</summary>
    internal static void ClearLog() => _instance = null;

    /// <param name="lines">Only put into words for testers: after a long absence the rivals reckon hundreds of times at once.</param>
    internal static void AddEntry(int racerId, string title, Func<IEnumerable<string>> lines)
    {
        if (!ConfigClient.IsTester())
            return;
        var log = $"{(racerId == 0 ? "User:  " : $"Bot ID: {racerId} ")}{title}\n{string.Join('\n', lines())}\n";
        if (Instance._entries.Count(entry => entry.RacerId == racerId) > MaxEntriesPerRacer)
            Instance._entries.RemoveAll(entry => entry.RacerId == racerId);
        Instance._entries.Add(new(racerId, DateUtils.GetLocalNow(), log));
        if (Instance.IsCopiedToMainLog)
            LogManager.Log((racerId == 0 ? "Race: " : "Pool Race: ") + log);
    }

    internal static IEnumerable<string> FormatCoinLogs(IEnumerable<RaceCoinGainLog> coins) =>
        coins.Select(coin => $"Coin Log Time: {coin.LogTime} Amount: {coin.CountAmount}");
}
