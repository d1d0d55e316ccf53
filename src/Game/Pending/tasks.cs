namespace VevazAzovaz.Screens
{
    public partial class ArchiveTaskScrollableIconPresenter : ScrollableItem
    {
        public void Initialize(ArchiveTaskInfo info, BoardController board) { }
        public void SetVisibility(bool isVisible) { }
        public bool DoesLinkIDMatch(ItemLinkID id) => false;
    }
}
namespace VevazAzovaz.Board { public partial class BoardController : BaseSubscriber; }
namespace VevazAzovaz.Tasks
{
    internal static class PendingForTasks
    {
        extension(BoardController board)
        {
            public BoardScrollableAreaController BoardScrollableAreaController => null!;
            public bool IsLevelUp { get => false; set { } }
            public void ArrangeCells() { }
            public bool IsAnyItemMoving() => false;
            public bool ArrangeSeasonPassPoints(BoardTaskItem task) => false;
            public void TryEnableCellBackgrounds(BoardTaskItemController card) { }
            public void AnimateDoneBoardTaskItems(BoardTaskItemController card, Action<bool> callback) { }
            public void AnimateDoneAllSpecialTaskItems(BoardTaskItemController card, List<BoardPositionEntity> positions) { }
            public void DestroyItemEntity(Coordinate at) { }
            public void DestroyItemGameObject(Coordinate at, bool resetInfo, bool save) { }
            public float GetTotalDezovLevelInBoardFloat(int set) => 0;
        }
        extension(CameraController camera) { public Camera? GameplayCamera => null; }
        extension(SceneController scene) { public bool GetSeasonPassBadgeStatus(BoardData data, BoardTaskItem task) => false; }
        extension(MasterController master) { public bool WaitingRolloutXPFix => false; }
        extension(PopupManager) { public static void ShowItemTree(ItemInfo a, bool b, LocationHandler? c, ItemEntity? d) { } }
        extension(MasterFeatureHandler features) { public PendingAlbum? GetItemCollectionHandler() => null; }
        internal sealed class PendingAlbum { public bool TryAddToSeenElseWhereItemList(ItemInfo item) => false; }
    }
}
