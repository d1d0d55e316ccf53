/*
 * Adds members for the tasks by extension: both flags are false whatever the input, and
 * ShowItemTree returns without showing anything.
 */
namespace VevazAzovaz.Tasks
{
    internal static class PendingForTasks
    {
        extension(SceneController scene) { public bool GetSeasonPassBadgeStatus(BoardData data, BoardTaskItem task) => false; }
        extension(MasterController master) { public bool WaitingRolloutXPFix => false; }
        extension(PopupManager) { public static void ShowItemTree(ItemInfo a, bool b, LocationHandler? c, ItemEntity? d) { } }
    }
}
