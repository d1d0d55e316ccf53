// Options that reset parts of the save data. Features add their own.
public sealed partial class DebugOptions
{
    /// <summary>
    /// The two avatar options at the end don't use this constant; they name a separate group,
    /// "71-Reset".
    /// </summary>
    private const string ResetOptionsMenuGroup = "03-Reset";

    /// <summary>
    /// The resets of gems, coins and energy call their cheat directly, without the restart that the
    /// entity resets below go through.
    /// </summary>
    [Option(ResetOptionsMenuGroup)]
    public void ResetGem() => PlayerCheats.GemReset();

    [Option(ResetOptionsMenuGroup)]
    public void ResetCoin() => PlayerCheats.CoinReset();

    [Option(ResetOptionsMenuGroup)]
    public void ResetEnergy() => PlayerCheats.EnergyReset();

    [Option(ResetOptionsMenuGroup)]
    public void SetAllSpawnerCapacitiesToOne() => BoardCheats.DrainSpawners();

    /// <summary>
    /// Works on the selected spawner only, while the option above drains the spawners without
    /// regard to a selection.
    /// </summary>
    [Option(ResetOptionsMenuGroup)]
    public void SetSelectedSpawnerCapacitiesToOne() => BoardCheats.DrainSelectedSpawner();

    [Option(ResetOptionsMenuGroup)]
    public void ClearRewardsArea() => PlayerCheats.ResetRewardsArea();

    /// <summary>
    /// This reset and the others that replace an entity go through RunCheatAndRestartApp, so the
    /// game doesn't play on with objects made from the old data. Keep to that path when adding such
    /// a reset.
    /// </summary>
    [Option(ResetOptionsMenuGroup)]
    public void ResetEventEntity() => RunCheatAndRestartApp(PlayerCheats.ResetEventEntity);

    [Option(ResetOptionsMenuGroup)]
    public void ResetInventoryEntity() => RunCheatAndRestartApp(PlayerCheats.ResetInventoryEntity);

    [Option(ResetOptionsMenuGroup)]
    public void ResetOfferEntity() => RunCheatAndRestartApp(PlayerCheats.ResetOfferEntity);

    [Option(ResetOptionsMenuGroup)]
    public void ResetMetaTaskEntity() => RunCheatAndRestartApp(PlayerCheats.ResetMetaTaskEntity);

    [Option(ResetOptionsMenuGroup)]
    public void ResetLevelUpReward() => PlayerCheats.ResetLevelUpReward();

    [Option(ResetOptionsMenuGroup)]
    public void ResetNewUIPopup() => PlayerCheats.ResetNewUIPopup();

    [Option("71-Reset")]
    public void ResetLastShownAvatarIconLevel() => PlayerCheats.ResetLastShownAvatarIconLevel();

    /// <summary>
    /// Takes the restart path, unlike the option above, which only resets the last shown level.
    /// </summary>
    [Option("71-Reset")]
    public void ResetAvatarEntity() => RunCheatAndRestartApp(PlayerCheats.ResetAvatarEntity);
}
