// Parts of the record begin anew. Features add their own.
public sealed partial class DPOptions
{
    private const string Resets = "03-Reset";

    [Option(Resets)]
    public void ResetGem() => Raise(new DpDebuggerEvent.GemReset());

    [Option(Resets)]
    public void ResetCoin() => Raise(new DpDebuggerEvent.CoinReset());

    [Option(Resets)]
    public void ResetEnergy() => Raise(new DpDebuggerEvent.EnergyReset());

    [Option(Resets)]
    public void SetAllSpawnerCapacitiesToOne() => Raise(new DpDebuggerEvent.SetSpawnerCapacityToOne());

    [Option(Resets)]
    public void SetSelectedSpawnerCapacitiesToOne() => BoardCheats.DrainSelectedSpawner();

    [Option(Resets)]
    public void ClearRewardsArea() => PlayerCheats.ResetRewardsArea();

    [Option(Resets)]
    public void ResetEventEntity() => Raise(new DpDebuggerEvent.ResetEventEntity());

    [Option(Resets)]
    public void ResetInventoryEntity() => DpDebuggerController.RunWithRestart(PlayerCheats.ResetInventoryEntity);

    [Option(Resets)]
    public void ResetOfferEntity() => DpDebuggerController.RunWithRestart(PlayerCheats.ResetOfferEntity);

    [Option(Resets)]
    public void ResetMetaTaskEntity() => Raise(new DpDebuggerEvent.ResetMetaTaskEntity());

    [Option(Resets)]
    public void ResetLevelUpReward() => PlayerCheats.ResetLevelUpReward();

    [Option(Resets)]
    public void ResetNewUIPopup() => PlayerCheats.ResetNewUIPopup();

    [Option("71-Reset")]
    public void ResetLastShownAvatarIconLevel() => PlayerCheats.ResetLastShownAvatarIconLevel();

    [Option("71-Reset")]
    public void ResetAvatarEntity() => DpDebuggerController.RunWithRestart(PlayerCheats.ResetAvatarEntity);
}

public static partial class DpDebuggerEvent
{
    public record struct ResetEventEntity : IEvent;

    public record struct ResetMetaTaskEntity : IEvent;
}

public sealed partial class DpDebuggerController
    : IEventReceiver<DpDebuggerEvent.ResetEventEntity>,
        IEventReceiver<DpDebuggerEvent.ResetMetaTaskEntity>
{
    public void OnEvent(DpDebuggerEvent.ResetEventEntity e) => RunWithRestart(PlayerCheats.ResetEventEntity);

    public void OnEvent(DpDebuggerEvent.ResetMetaTaskEntity e) => RunWithRestart(PlayerCheats.ResetMetaTaskEntity);
}
