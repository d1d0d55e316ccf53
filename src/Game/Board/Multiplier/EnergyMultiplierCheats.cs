/*
 * Gives testers two cheats for the energy multiplier: one opens a chosen popup, the other locks
 * the multipliers again and asks for a save.
 */
namespace RibbonRoom;

internal static class EnergyMultiplierCheats
{
    [Cheat("Opens a popup of the energy multiplier")]
    public static void ShowMultiplier(EnergyMultiplierPopupType popup = EnergyMultiplierPopupType.Main) =>
        EnergyMultiplierPopup.Open(CurrentGame.EnergyMultiplier, popup);

    [Cheat("Locks the energy multiplier again", NeedsRestart = true)]
    public static void ResetMultiplier()
    {
        // Needs a loaded player, since the entity hangs on the player's data.
        CurrentGame.Player!.FeatureEntity.EnergyMultiplierEntity.LockAllMultipliers();
        EnergyMultiplierHandler.Log("Reset Entity. Kill Session.");
        EventRaiser.RequestPlayerDataSave();
    }
}
