// Options for currencies, points and boosters.
public sealed partial class DebugOptions
{
    private const string MetricsMenuGroup = "07-Metrics";

    /// <summary>
    /// Looked up at each read, so the options follow a change of player. It is null while there is
    /// no player, and the amounts below then show 0.
    /// </summary>
    private static UserEntity? User => CurrentGame.Player?.User;

    [Option(MetricsMenuGroup, SortOrder = -10)]
    public int UserEntityEnergyAmount => User?.Energy ?? 0;

    [Option(MetricsMenuGroup, SortOrder = -9)]
    public int UserEntityGemAmount => User?.Gem ?? 0;

    [Option(MetricsMenuGroup, SortOrder = -8)]
    public int UserEntityCoinAmount => User?.Coin ?? 0;

    [Option(MetricsMenuGroup, SortOrder = -7)]
    public int UserEntityXPAmount => User?.LevelXP ?? 0;

    /// <summary>
    /// Shows -1 if the user, the level configuration or its level data is missing. That keeps
    /// "unknown" apart from a real total, whereas the amounts above show 0 in that case.
    /// </summary>
    [Option(MetricsMenuGroup, SortOrder = -6)]
    public int UserEntityLevelNeedXPAmount =>
        User is { } user ? CurrentGame.Balance.LevelRewardsConfig?.LevelData?.GetCurrentLevelRow(user).TotalXP ?? -1 : -1;

    [Option(MetricsMenuGroup)]
    public int AddSeasonPoint { get; set; }

    [Option(MetricsMenuGroup)]
    public int UnclaimSeasonPhase { get; set; }

    [Option(MetricsMenuGroup)]
    public int AddGem { get; set; }

    [Option(MetricsMenuGroup)]
    public int AddCoin { get; set; }

    [Option(MetricsMenuGroup)]
    public int AddEnergy { get; set; }

    [Option(MetricsMenuGroup)]
    public int AddXP { get; set; }

    /// <summary>
    /// Selects the booster and also decides whether the booster cheat runs at all: with 0 or less,
    /// BoosterAmount is ignored.
    /// </summary>
    [Option(MetricsMenuGroup)]
    public int BoosterID { get; set; }

    [Option(MetricsMenuGroup)]
    public int BoosterAmount { get; set; }

    /// <summary>
    /// One press handles every filled field. The fields keep their numbers afterwards, so a second
    /// press runs the same cheats again.
    /// </summary>
    [Option(MetricsMenuGroup)]
    public void UpdateUserCurrencies()
    {
        RunCheatIfNumberPositive(AddXP, PlayerCheats.XPChange);
        RunCheatIfNumberPositive(AddEnergy, PlayerCheats.EnergyChange);
        RunCheatIfNumberPositive(AddCoin, PlayerCheats.CoinChange);
        RunCheatIfNumberPositive(AddGem, PlayerCheats.GemChange);
        RunCheatIfNumberPositive(AddSeasonPoint, SeasonPassCheats.AddSeasonPoints);
        RunCheatIfNumberPositive(UnclaimSeasonPhase, SeasonPassCheats.UnclaimSeasonPhase);
        // BoosterChange needs two numbers, so the lambda adds the amount. Only the ID is tested
        // for being positive; the amount is passed on as entered.
        RunCheatIfNumberPositive(BoosterID, id => PlayerCheats.BoosterChange(id, BoosterAmount));
    }

    /// <summary>Runs the cheat if the value is positive. If the cheat is refused, the cheats after it still run.</summary>
    private static void RunCheatIfNumberPositive(int enteredNumber, Action<int> cheat)
    {
        // The try block surrounds a single cheat, not the whole list. With AddXP 50 and AddCoin
        // 20, a refused XP change logs a warning and the coins are still added. Other exceptions
        // are not caught here and end the run.
        try
        {
            // Zero is an untouched field, so it is skipped. Negative numbers are skipped too, so
            // these fields can't be used to take something away.
            if (enteredNumber > 0)
                cheat(enteredNumber);
        }
        catch (CheatRefusedException refusal)
        {
            LogManager.LogDebugPanelWarning(refusal.Message);
        }
    }

    [Option("12-ClearBoosters")]
    public void ClearBoosters() => PlayerCheats.ClearBoosters();
}
