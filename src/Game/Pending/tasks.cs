namespace VevazAzovaz.Screens
{
    public partial class ArchiveTaskScrollableIconPresenter : ScrollableItem
    {
        public void Initialize(ArchiveTaskInfo info, BoardController board) { }
        public void SetVisibility(bool isVisible) { }
        public bool DoesLinkIDMatch(ItemLinkID id) => false;
    }
}
namespace VevazAzovaz.Tasks
{
    internal static class PendingForTasks
    {
        extension(SceneController scene) { public bool GetSeasonPassBadgeStatus(BoardData data, BoardTaskItem task) => false; }
        extension(MasterController master) { public bool WaitingRolloutXPFix => false; }
        extension(PopupManager) { public static void ShowItemTree(ItemInfo a, bool b, LocationHandler? c, ItemEntity? d) { } }
    }
}
