namespace RibbonRoom;

/// <summary>Logs how the rivals' moves are calculated. Does nothing for players.</summary>
public sealed class RaceTesterLog : IFeatureStateCountdown
{
    private const int MaxEntriesPerRacer = 200;

    private static readonly PerGame<RaceTesterLog> CurrentInstance = new(static () => new());

    private readonly List<RaceLogEntry> _entries = [];

    /// <summary>An entry about one racer. The player has id 0.</summary>
    public sealed record RaceLogEntry(int RacerId, DateTime LoggedAt, string Text);

    public static RaceTesterLog Instance => CurrentInstance.Value;

    /// <summary>True if new entries are also written to the main log.</summary>
    public bool IsCopiedToMainLog { get; set; }

    /// <summary>The entries, oldest first.</summary>
    public IReadOnlyList<RaceLogEntry> LogEntries => _entries;

    public long GetSecondsUntilFeatureStateChanges() =>
        CurrentGame.Features?.GetHandler<PoolRaceHandler>()?.Race?.MsUntilBotsMove / 1000 ?? 0;

    /// <summary>Deletes all entries, because the race is over.</summary>
    internal static void ClearLog() => CurrentInstance.Value = new();

    /// <param name="lines">
    /// Creates the lines of the entry. Called only for testers, to save time for players: after a long absence, hundreds of moves are
    /// calculated at once.
    /// </param>
    internal static void AddLogEntry(int racerId, string entryTitle, Func<IEnumerable<string>> lines)
    {
        if (!Installation.IsTester())
            return;
        var log = $"{(racerId == 0 ? "User:  " : $"Bot ID: {racerId} ")}{entryTitle}\n{string.Join('\n', lines())}\n";
        if (Instance._entries.Count(entry => entry.RacerId == racerId) > MaxEntriesPerRacer)
            Instance._entries.RemoveAll(entry => entry.RacerId == racerId);
        Instance._entries.Add(new(racerId, DateUtils.GetLocalNow(), log));
        if (Instance.IsCopiedToMainLog)
            LogManager.Log((racerId == 0 ? "Race: " : "Pool Race: ") + log);
    }

    internal static IEnumerable<string> FormatCoinLogs(IEnumerable<RaceCoinGainEntity> coins) =>
        coins.Select(coin => $"Coin Log Time: {coin.LogTime} Amount: {coin.CountAmount}");
}
