// Options that reset parts of the save data. Features add their own.
public sealed partial class DebugOptions
{
    private const string ResetMenuGroup = "03-Reset";

    [Option(ResetMenuGroup)]
    public void ResetGem() => PlayerCheats.GemReset();

    [Option(ResetMenuGroup)]
    public void ResetCoin() => PlayerCheats.CoinReset();

    [Option(ResetMenuGroup)]
    public void ResetEnergy() => PlayerCheats.EnergyReset();

    [Option(ResetMenuGroup)]
    public void SetAllSpawnerCapacitiesToOne() => BoardCheats.DrainSpawners();

    [Option(ResetMenuGroup)]
    public void SetSelectedSpawnerCapacitiesToOne() => BoardCheats.DrainSelectedSpawner();

    [Option(ResetMenuGroup)]
    public void ClearRewardsArea() => PlayerCheats.ResetRewardsArea();

    [Option(ResetMenuGroup)]
    public void ResetEventEntity() => RunCheatAndRestartApp(PlayerCheats.ResetEventEntity);

    [Option(ResetMenuGroup)]
    public void ResetInventoryEntity() => RunCheatAndRestartApp(PlayerCheats.ResetInventoryEntity);

    [Option(ResetMenuGroup)]
    public void ResetOfferEntity() => RunCheatAndRestartApp(PlayerCheats.ResetOfferEntity);

    [Option(ResetMenuGroup)]
    public void ResetMetaTaskEntity() => RunCheatAndRestartApp(PlayerCheats.ResetMetaTaskEntity);

    [Option(ResetMenuGroup)]
    public void ResetLevelUpReward() => PlayerCheats.ResetLevelUpReward();

    [Option(ResetMenuGroup)]
    public void ResetNewUIPopup() => PlayerCheats.ResetNewUIPopup();

    [Option("71-Reset")]
    public void ResetLastShownAvatarIconLevel() => PlayerCheats.ResetLastShownAvatarIconLevel();

    [Option("71-Reset")]
    public void ResetAvatarEntity() => RunCheatAndRestartApp(PlayerCheats.ResetAvatarEntity);
}
