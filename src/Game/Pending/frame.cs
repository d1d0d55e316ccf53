namespace VevazAzovaz.Screens
{
    public partial class UserXPController : IGameService;
    public partial class CameraController : IGameService;
    public partial class MetaContextService : IGameService;
    public partial class GameplayContextService : IGameService;
    public partial class GameplayScaledCanvasView : IGameService;
    public partial class GameplayNonScaledCanvasView : IGameService;
}
namespace VevazAzovaz.TimedFeatures
{
    public partial interface ITaskProgressHandler
    {
        void SpendEnergy(int addedPoint);
        void SpendGem(int addedPoint);
        void CollectCoin(int addedPoint);
        void UseBooster(int addedPoint);
    }
}
namespace VevazAzovaz.Startup
{
    internal static class PendingOfFrame
    {
        extension(PopupManager) { public static void ShowQuitPopup() { } }
        extension(GameplayScaledCanvasView view) { public Button CoinBackground => null!; }
        extension(UserXPController xp) { public void ProcessLevelUpdateEntity(EntityUpdateEvent.LevelUpdateEntity e) { } }
        extension(ICoinCurrencyHandler handler) { public void CollectableCollect(int amount, string trigger) { } }
        extension(CameraController cameras)
        {
            public static bool IsMeta() => true;
            public void ArrangeMetaScreen(bool a) { }
            public void ActivateMetaScreen(bool a) { }
            public void ActivateGameplayScreen(bool a) { }
            public void SendCameraChangedEvent(bool a, bool b) { }
        }
        extension(EventData data)
        {
            public bool UseDefaultEnergies => false;
            public long GetEnergyUpdateNextMs() => 120_000;
        }
        extension(EventEntity record) { public void ChangeEnergy(int a, bool b, bool c) { } }
        extension(BoardEventHandler handler)
        {
            public EventData? GetEventData(int index) => null;
            public EventEntity? GetRunningEventEntity() => null;
        }
    }
}
