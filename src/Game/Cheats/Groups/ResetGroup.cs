// Parts of the record begin anew. Features add their own.
public sealed partial class DebugOptions
{
    /// <summary>
    /// Shared by the resets below, except for the two avatar options, which carry their group name
    /// themselves.
    /// </summary>
    private const string Resets = "03-Reset";

    [Option(Resets)]
    public void ResetGem() => PlayerCheats.GemReset();

    [Option(Resets)]
    public void ResetCoin() => PlayerCheats.CoinReset();

    [Option(Resets)]
    public void ResetEnergy() => PlayerCheats.EnergyReset();

    /// <summary>
    /// The name speaks of a capacity of one, but the work is left to DrainSpawners; look there for
    /// the resulting number.
    /// </summary>
    [Option(Resets)]
    public void SetAllSpawnerCapacitiesToOne() => BoardCheats.DrainSpawners();

    [Option(Resets)]
    public void SetSelectedSpawnerCapacitiesToOne() => BoardCheats.DrainSelectedSpawner();

    [Option(Resets)]
    public void ClearRewardsArea() => PlayerCheats.ResetRewardsArea();

    /// <summary>
    /// The cheat takes no argument, so it is handed over as a method and not called here.
    /// RunWithRestart decides when it runs.
    /// </summary>
    [Option(Resets)]
    public void ResetEventEntity() => RunWithRestart(PlayerCheats.ResetEventEntity);

    [Option(Resets)]
    public void ResetInventoryEntity() => RunWithRestart(PlayerCheats.ResetInventoryEntity);

    [Option(Resets)]
    public void ResetOfferEntity() => RunWithRestart(PlayerCheats.ResetOfferEntity);

    [Option(Resets)]
    public void ResetMetaTaskEntity() => RunWithRestart(PlayerCheats.ResetMetaTaskEntity);

    /// <summary>
    /// Runs at once and without a restart, in contrast to the entity resets above.
    /// </summary>
    [Option(Resets)]
    public void ResetLevelUpReward() => PlayerCheats.ResetLevelUpReward();

    [Option(Resets)]
    public void ResetNewUIPopup() => PlayerCheats.ResetNewUIPopup();

    [Option("71-Reset")]
    public void ResetLastShownAvatarIconLevel() => PlayerCheats.ResetLastShownAvatarIconLevel();

    /// <summary>
    /// Belongs with the entity resets in the way it runs, though it is listed in another group.
    /// </summary>
    [Option("71-Reset")]
    public void ResetAvatarEntity() => RunWithRestart(PlayerCheats.ResetAvatarEntity);
}
