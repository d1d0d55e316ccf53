// What the player owns.
public sealed partial class DebugOptions
{
    private const string Metrics = "07-Metrics";

    /// <summary>
    /// Null as long as no player exists, so each option below supplies its own fallback number.
    /// </summary>
    private static UserEntity? User => CurrentGame.Player?.User;

    [Option(Metrics, Sort = -10)]
    public int UserEntityEnergyAmount => User?.Energy ?? 0;

    [Option(Metrics, Sort = -9)]
    public int UserEntityGemAmount => User?.Gem ?? 0;

    [Option(Metrics, Sort = -8)]
    public int UserEntityCoinAmount => User?.Coin ?? 0;

    [Option(Metrics, Sort = -7)]
    public int UserEntityXPAmount => User?.LevelXP ?? 0;

    /// <summary>
    /// Falls back to -1 on missing data, which can't be mistaken for a user who needs 0 points.
    /// </summary>
    [Option(Metrics, Sort = -6)]
    public int UserEntityLevelNeedXPAmount =>
        User is { } user ? CurrentGame.Balance.BalanceLevelRewardConfig?.LevelData?.GetCurrentLevelData(user).TotalXP ?? -1 : -1;

    [Option(Metrics)]
    public int AddSeasonPoint { get; set; }

    /// <summary>
    /// Filled in like the amounts, but handed to UnclaimSeasonPhase, which takes a phase back
    /// instead of adding something.
    /// </summary>
    [Option(Metrics)]
    public int UnclaimSeasonPhase { get; set; }

    [Option(Metrics)]
    public int AddGem { get; set; }

    [Option(Metrics)]
    public int AddCoin { get; set; }

    [Option(Metrics)]
    public int AddEnergy { get; set; }

    [Option(Metrics)]
    public int AddXP { get; set; }

    [Option(Metrics)]
    public int BoosterID { get; set; }

    [Option(Metrics)]
    public int BoosterAmount { get; set; }

    /// <summary>
    /// Reads the fields at the press and leaves them filled, so the next press repeats the same
    /// cheats unless they are changed.
    /// </summary>
    [Option(Metrics)]
    public void UpdateUserCurrencies()
    {
        Give(AddXP, PlayerCheats.XPChange);
        Give(AddEnergy, PlayerCheats.EnergyChange);
        Give(AddCoin, PlayerCheats.CoinChange);
        Give(AddGem, PlayerCheats.GemChange);
        Give(AddSeasonPoint, SeasonPassCheats.AddSeasonPoints);
        Give(UnclaimSeasonPhase, SeasonPassCheats.UnclaimSeasonPhase);
        // Give passes on one number, so the lambda takes the ID from it and reads the amount from
        // the field.
        Give(BoosterID, id => PlayerCheats.BoosterChange(id, BoosterAmount));
    }

    /// <summary>What can't be given now keeps nothing else back.</summary>
    private static void Give(int value, Action<int> cheat)
    {
        // A refusal becomes a warning in the log, and Give returns normally, so the caller
        // continues with the next line. If the energy change is refused, coins and gems are still
        // tried.
        try
        {
            // Both 0 and negative entries end here without a warning, so a skipped field leaves no
            // trace in the log.
            if (value > 0)
                cheat(value);
        }
        catch (CheatRefusedException refusal)
        {
            LogManager.LogPanelWarning(refusal.Message);
        }
    }

    [Option("12-ClearBoosters")]
    public void ClearBoosters() => PlayerCheats.ClearBoosters();
}
