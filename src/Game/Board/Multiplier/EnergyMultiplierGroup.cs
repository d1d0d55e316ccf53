public sealed partial class DebugOptions
{
    /// <summary>
    /// Shared by the options below, so that renaming the group here moves them together.
    /// </summary>
    private const string CategoryEnergyMultiplier = "71 - EnergyMultiplier";

    [Option(CategoryEnergyMultiplier)]
    public void ShowMainPopup() => EnergyMultiplierCheats.ShowMultiplier();

    [Option(CategoryEnergyMultiplier)]
    public void ShowLevelUnlockedPopup() => EnergyMultiplierCheats.ShowMultiplier(EnergyMultiplierPopupType.LevelUnlock);

    [Option(CategoryEnergyMultiplier)]
    public void ShowEnergyUnlockedPopup() => EnergyMultiplierCheats.ShowMultiplier(EnergyMultiplierPopupType.EnergyUnlock);

    /// <summary>
    /// The reset is handed over as a method and runs when RunWithRestart calls it, not when this
    /// line is evaluated.
    /// </summary>
    [Option(CategoryEnergyMultiplier)]
    public void ResetEntity() => RunWithRestart(EnergyMultiplierCheats.ResetMultiplier);
}
