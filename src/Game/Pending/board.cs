namespace VevazAzovaz.Screens { public partial class SellButtonController : BaseSubscriber; }
namespace VevazAzovaz.Screens { public partial class UserXPController : IGameService; }
namespace VevazAzovaz.Board
{
    internal static class AwaitedByBoard
    {
        extension(CameraController c) { public Camera GameplayCamera => null!; }
        extension(SDKController c) { public AnalyticsEntity? AnalyticsEntity => null; }
        extension(SellButtonController c) { public bool IsUndoUp() => false; }
        extension(GameplayScaledCanvasView c) { public Button InventoryButton => null!; }
        extension(GameplayNonScaledCanvasView c) { public SellButtonController SellButtonController => null!; }
        extension(PopupManager) { public static void ShowPreEnergyPopup() { } }
        extension(MasterController c)
        {
            public MasterController SplashScreen => c;
            public void CheckCinematic() { }
            public void ProcessOfflineEnergyGain(UserEntity user, bool a, bool b) { }
            public void FixMissingXp(BoardTaskData a, LevelData b, bool d) { }
        }
    }
}
namespace VevazAzovaz.Startup { internal static class AwaitedLookUp { extension(MasterController c) { public BoardItemData? GetBoardItemData(ItemInfo kind) => null; } } }
