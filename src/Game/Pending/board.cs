/*
 * Adds a static ShowPreEnergyPopup to PopupManager that returns without doing anything.
 */
namespace VevazAzovaz.Board
{
    internal static class AwaitedByBoard
    {
        extension(PopupManager) { public static void ShowPreEnergyPopup() { } }
    }
}
