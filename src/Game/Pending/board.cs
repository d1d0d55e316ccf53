namespace VevazAzovaz.Screens { public partial class SellButtonController : BaseSubscriber; }
namespace VevazAzovaz.Screens { public partial class UserXPController : IGameService; }
namespace VevazAzovaz.Board
{
    internal static class AwaitedByBoard
    {
        extension(CameraController c) { public Camera GameplayCamera => null!; }
        extension(SellButtonController c) { public bool IsUndoUp() => false; }
        extension(GameplayScaledCanvasView c) { public Button InventoryButton => null!; }
        extension(GameplayNonScaledCanvasView c) { public SellButtonController SellButtonController => null!; }
        extension(PopupManager) { public static void ShowPreEnergyPopup() { } }
    }
}
