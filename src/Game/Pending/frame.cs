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
        extension(ICoinCurrencyHandler handler) { public void CollectableCollect(int amount, string trigger) { } }
        extension(EventData data)
        {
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
