// Options that reset parts of the save data. Features add their own.
public sealed partial class DebugOptions
{
    private const string ResetGroup = "03-Reset";

    [Option(ResetGroup)]
    public void ResetGem() => PlayerCheats.GemReset();

    [Option(ResetGroup)]
    public void ResetCoin() => PlayerCheats.CoinReset();

    [Option(ResetGroup)]
    public void ResetEnergy() => PlayerCheats.EnergyReset();

    [Option(ResetGroup)]
    public void SetAllSpawnerCapacitiesToOne() => BoardCheats.DrainSpawners();

    [Option(ResetGroup)]
    public void SetSelectedSpawnerCapacitiesToOne() => BoardCheats.DrainSelectedSpawner();

    [Option(ResetGroup)]
    public void ClearRewardsArea() => PlayerCheats.ResetRewardsArea();

    [Option(ResetGroup)]
    public void ResetEventEntity() => RunCheatAndRestartApp(PlayerCheats.ResetEventEntity);

    [Option(ResetGroup)]
    public void ResetInventoryEntity() => RunCheatAndRestartApp(PlayerCheats.ResetInventoryEntity);

    [Option(ResetGroup)]
    public void ResetOfferEntity() => RunCheatAndRestartApp(PlayerCheats.ResetOfferEntity);

    [Option(ResetGroup)]
    public void ResetMetaTaskEntity() => RunCheatAndRestartApp(PlayerCheats.ResetMetaTaskEntity);

    [Option(ResetGroup)]
    public void ResetLevelUpReward() => PlayerCheats.ResetLevelUpReward();

    [Option(ResetGroup)]
    public void ResetNewUIPopup() => PlayerCheats.ResetNewUIPopup();

    [Option("71-Reset")]
    public void ResetLastShownAvatarIconLevel() => PlayerCheats.ResetLastShownAvatarIconLevel();

    [Option("71-Reset")]
    public void ResetAvatarEntity() => RunCheatAndRestartApp(PlayerCheats.ResetAvatarEntity);
}
