namespace VevazAzovaz.Board
{
    public partial class ItemController : BaseSubscriber { public ItemRuntimeData ItemRuntimeData = null!; }
    public partial class ItemRuntimeData { public ItemEntity ItemEntity = null!; }
    public partial class CellController { public CellEntity CellEntity => null!; }
    public partial class BoardController
    {
        public BoardData boardData = null!;
        public bool isEventBoard;
        public bool _blockAutoSpawner;
        public BoardEntity BoardEntity = null!;
        public EventEntity? EventEntity;
        public List<BoardPosition> Positions = [];
        public List<Coordinate> GetAvailableNeighborCellPositions(Coordinate at) => [];
        public BoardTaskController? GetBoardTaskController() => null;
    }
}
namespace VevazAzovaz.Tasks
{
    public partial class BoardTaskController { public List<BoardTaskItemController> BoardTaskItemControllers => []; }
    public partial class BoardTaskItemController { public void UpdateGoalUI(bool focus, bool refreshImmediate) { } }
}
namespace VevazAzovaz.Tasks
{
    public partial class BoardTaskEntity { public void Initialize(BoardTaskData a, LevelData b, BoardData c, BoardEntity d, EventEntity? e) { } }
    public partial class SpecialTaskOverrider
    {
        public void TryUpdateLevelItem(int level, LevelItem item) { }
    }
}
namespace VevazAzovaz.Startup { public sealed partial class MasterController { public SpecialTaskOverrider SpecialTaskOverrider { get; } = new(); } }
namespace VevazAzovaz.Screens { public partial class ArchivePopup : BasePopup { public override string GetName() => ""; } }
namespace VevazAzovaz.Popups { public static partial class PopupManager { public static void EnqueueArchivePopup(ItemLinkModel link) { } } }
