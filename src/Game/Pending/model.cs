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
namespace VevazAzovaz.Startup { public sealed partial class MasterController { public SpecialTaskOverrider SpecialTaskOverrider { get; } = new(); } }
namespace VevazAzovaz.Screens { public partial class ArchivePopup : BasePopup { public override string GetName() => ""; } }
namespace VevazAzovaz.Popups { public static partial class PopupManager { public static void EnqueueArchivePopup(ItemLinkModel link) { } } }
