public sealed partial class DebugOptions
{
    private const string EnergyMultiplierGroup = "71 - EnergyMultiplier";

    [Option(EnergyMultiplierGroup)]
    public void ShowMainPopup() => EnergyMultiplierCheats.ShowMultiplier();

    [Option(EnergyMultiplierGroup)]
    public void ShowLevelUnlockedPopup() => EnergyMultiplierCheats.ShowMultiplier(EnergyMultiplierPopupType.LevelUnlock);

    [Option(EnergyMultiplierGroup)]
    public void ShowEnergyUnlockedPopup() => EnergyMultiplierCheats.ShowMultiplier(EnergyMultiplierPopupType.EnergyUnlock);

    [Option(EnergyMultiplierGroup)]
    public void ResetEntity() => RunCheatAndRestartApp(EnergyMultiplierCheats.ResetMultiplier);
}
