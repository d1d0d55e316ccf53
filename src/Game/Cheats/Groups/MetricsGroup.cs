// What the player owns.
public sealed partial class DPOptions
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
            Raise(new DpDebuggerEvent.XPChange(AddXP));
        if (AddEnergy > 0)
            Raise(new DpDebuggerEvent.EnergyChange(AddEnergy));
        if (AddCoin > 0)
            Raise(new DpDebuggerEvent.CoinChange(AddCoin));
        if (AddGem > 0)
            Raise(new DpDebuggerEvent.GemChange(AddGem));
        if (AddSeasonPoint > 0)
            Raise(new DpDebuggerEvent.SeasonPointChange(AddSeasonPoint));
        if (UnclaimSeasonPhase > 0)
            Raise(new DpDebuggerEvent.UnclaimSeasonPhase(UnclaimSeasonPhase));
        if (BoosterID > 0)
            Raise(new DpDebuggerEvent.BoosterChange(BoosterID, BoosterAmount));
    }

    [Option("12-ClearBoosters")]
    public void ClearBoosters() => Raise(new DpDebuggerEvent.ClearBoosters());
}

public static partial class DpDebuggerEvent
{
    public record struct XPChange(int Amount) : IEvent;

    public record struct EnergyChange(int Amount) : IEvent;

    public record struct EnergyReset : IEvent;

    public record struct CoinChange(int Amount) : IEvent;

    public record struct CoinReset : IEvent;

    public record struct GemChange(int Amount) : IEvent;

    public record struct GemReset : IEvent;

    public record struct BoosterChange(int ID, int Amount) : IEvent;

    public record struct ClearBoosters : IEvent;
}

public sealed partial class DpDebuggerController
    : IEventReceiver<DpDebuggerEvent.XPChange>,
        IEventReceiver<DpDebuggerEvent.EnergyChange>,
        IEventReceiver<DpDebuggerEvent.EnergyReset>,
        IEventReceiver<DpDebuggerEvent.CoinChange>,
        IEventReceiver<DpDebuggerEvent.CoinReset>,
        IEventReceiver<DpDebuggerEvent.GemChange>,
        IEventReceiver<DpDebuggerEvent.GemReset>,
        IEventReceiver<DpDebuggerEvent.BoosterChange>,
        IEventReceiver<DpDebuggerEvent.ClearBoosters>
{
    public void OnEvent(DpDebuggerEvent.XPChange e) => PlayerCheats.XPChange(e.Amount);

    public void OnEvent(DpDebuggerEvent.EnergyChange e) => PlayerCheats.EnergyChange(e.Amount);

    public void OnEvent(DpDebuggerEvent.EnergyReset e) => PlayerCheats.EnergyReset();

    public void OnEvent(DpDebuggerEvent.CoinChange e) => PlayerCheats.CoinChange(e.Amount);

    public void OnEvent(DpDebuggerEvent.CoinReset e) => PlayerCheats.CoinReset();

    public void OnEvent(DpDebuggerEvent.GemChange e) => PlayerCheats.GemChange(e.Amount);

    public void OnEvent(DpDebuggerEvent.GemReset e) => PlayerCheats.GemReset();

    public void OnEvent(DpDebuggerEvent.BoosterChange e) => PlayerCheats.BoosterChange(e.ID, e.Amount);

    public void OnEvent(DpDebuggerEvent.ClearBoosters e) => PlayerCheats.ClearBoosters();
}
