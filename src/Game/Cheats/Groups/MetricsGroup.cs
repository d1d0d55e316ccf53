// What the player owns.
public sealed partial class DebugOptions
{
    private const string Metrics = "07-Metrics";

    private static UserEntity? User => Live.Player?.User;

    [Option(Metrics, Sort = -10)]
    public int UserEntityEnergyAmount => User?.Energy ?? 0;

    [Option(Metrics, Sort = -9)]
    public int UserEntityGemAmount => User?.Gem ?? 0;

    [Option(Metrics, Sort = -8)]
    public int UserEntityCoinAmount => User?.Coin ?? 0;

    [Option(Metrics, Sort = -7)]
    public int UserEntityXPAmount => User?.LevelXP ?? 0;

    [Option(Metrics, Sort = -6)]
    public int UserEntityLevelNeedXPAmount =>
        User is { } user ? Live.Balance.BalanceLevelRewardConfig?.LevelData?.GetCurrentLevelData(user).TotalXP ?? -1 : -1;

    [Option(Metrics)]
    public int AddSeasonPoint { get; set; }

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

    [Option(Metrics)]
    public void UpdateUserCurrencies()
    {
        if (AddXP > 0)
            PlayerCheats.XPChange(AddXP);
        if (AddEnergy > 0)
            PlayerCheats.EnergyChange(AddEnergy);
        if (AddCoin > 0)
            PlayerCheats.CoinChange(AddCoin);
        if (AddGem > 0)
            PlayerCheats.GemChange(AddGem);
        if (AddSeasonPoint > 0)
            SeasonPassCheats.AddSeasonPoints(AddSeasonPoint);
        if (UnclaimSeasonPhase > 0)
            SeasonPassCheats.UnclaimSeasonPhase(UnclaimSeasonPhase);
        if (BoosterID > 0)
            PlayerCheats.BoosterChange(BoosterID, BoosterAmount);
    }

    [Option("12-ClearBoosters")]
    public void ClearBoosters() => PlayerCheats.ClearBoosters();
}
