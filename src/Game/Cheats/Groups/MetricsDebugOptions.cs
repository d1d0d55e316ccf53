// Options for currencies, points and boosters.
public sealed partial class DebugOptions
{
    private const string MetricsGroup = "07-Metrics";

    /// <summary>
    /// Not cached, because the player can be missing at one read and present at the next. Readers
    /// must allow for null.
    /// </summary>
    private static UserEntity? User => CurrentGame.Player?.User;

    /// <summary>
    /// A shown 0 can mean either no energy or no user yet; the same holds for the three amounts
    /// below.
    /// </summary>
    [Option(MetricsGroup, SortOrder = -10)]
    public int UserEntityEnergyAmount => User?.Energy ?? 0;

    [Option(MetricsGroup, SortOrder = -9)]
    public int UserEntityGemAmount => User?.Gem ?? 0;

    [Option(MetricsGroup, SortOrder = -8)]
    public int UserEntityCoinAmount => User?.Coin ?? 0;

    [Option(MetricsGroup, SortOrder = -7)]
    public int UserEntityXPAmount => User?.LevelXP ?? 0;

    /// <summary>
    /// The first -1 stands for missing configuration or level data, the second for a missing user.
    /// The balance is only read when there is a user.
    /// </summary>
    [Option(MetricsGroup, SortOrder = -6)]
    public int UserEntityLevelNeedXPAmount =>
        User is { } user ? CurrentGame.Balance.BalanceLevelRewardConfig?.LevelData?.GetCurrentLevelData(user).TotalXP ?? -1 : -1;

    [Option(MetricsGroup)]
    public int AddSeasonPoint { get; set; }

    [Option(MetricsGroup)]
    public int UnclaimSeasonPhase { get; set; }

    [Option(MetricsGroup)]
    public int AddGem { get; set; }

    [Option(MetricsGroup)]
    public int AddCoin { get; set; }

    [Option(MetricsGroup)]
    public int AddEnergy { get; set; }

    [Option(MetricsGroup)]
    public int AddXP { get; set; }

    [Option(MetricsGroup)]
    public int BoosterID { get; set; }

    /// <summary>
    /// Has no effect alone: it is read only when BoosterID is positive.
    /// </summary>
    [Option(MetricsGroup)]
    public int BoosterAmount { get; set; }

    /// <summary>
    /// Runs the cheats one after another, in the order written. Nothing is reset at the end: with
    /// AddGem at 10, two presses ask for 10 gems twice.
    /// </summary>
    [Option(MetricsGroup)]
    public void UpdateUserCurrencies()
    {
        RunCheatIfPositive(AddXP, PlayerCheats.XPChange);
        RunCheatIfPositive(AddEnergy, PlayerCheats.EnergyChange);
        RunCheatIfPositive(AddCoin, PlayerCheats.CoinChange);
        RunCheatIfPositive(AddGem, PlayerCheats.GemChange);
        RunCheatIfPositive(AddSeasonPoint, SeasonPassCheats.AddSeasonPoints);
        RunCheatIfPositive(UnclaimSeasonPhase, SeasonPassCheats.UnclaimSeasonPhase);
        // The amount is not checked here, so 0 or a negative number also reaches BoosterChange.
        RunCheatIfPositive(BoosterID, id => PlayerCheats.BoosterChange(id, BoosterAmount));
    }

    /// <summary>If a cheat is not possible now, the cheats after it still run.</summary>
    private static void RunCheatIfPositive(int value, Action<int> cheat)
    {
        // Catching here, around one cheat, lets the caller go on to the next. Only a refusal is
        // caught; any other exception leaves UpdateUserCurrencies and skips the remaining cheats.
        try
        {
            // Fields begin at 0, so this test is what keeps an unfilled field from running its
            // cheat. An entry of -5 is skipped in the same way.
            if (value > 0)
                cheat(value);
        }
        catch (CheatRefusedException refusal)
        {
            LogManager.LogDebugPanelWarning(refusal.Message);
        }
    }

    [Option("12-ClearBoosters")]
    public void ClearBoosters() => PlayerCheats.ClearBoosters();
}
