public sealed partial class DebugOptions
{
    /// <summary>
    /// Both this key and the group's title in the debug menu come from here, so the options below
    /// stay together.
    /// </summary>
    private const string EnergyMultiplierMenuGroup = "71 - EnergyMultiplier";

    [Option(EnergyMultiplierMenuGroup)]
    public void ShowMainPopup() => EnergyMultiplierCheats.ShowMultiplier();

    [Option(EnergyMultiplierMenuGroup)]
    public void ShowLevelUnlockedPopup() => EnergyMultiplierCheats.ShowMultiplier(EnergyMultiplierPopupType.LevelUnlock);

    [Option(EnergyMultiplierMenuGroup)]
    public void ShowEnergyUnlockedPopup() => EnergyMultiplierCheats.ShowMultiplier(EnergyMultiplierPopupType.EnergyUnlock);

    /// <summary>
    /// Passes the reset as a method, so it runs inside RunCheatAndRestartApp and not here.
    /// </summary>
    [Option(EnergyMultiplierMenuGroup)]
    public void ResetEntity() => RunCheatAndRestartApp(EnergyMultiplierCheats.ResetMultiplier);
}
