namespace RibbonRoom;

public abstract partial class BaseCollectableController
    : IEventReceiver<MetaEvent.LastMetaAnimatedGemArrived>,
        IEventReceiver<MetaEvent.LastMetaAnimatedCoinArrived>,
        IEventReceiver<MetaEvent.LastMetaAnimatedEnergyArrived>,
        IEventReceiver<MetaEvent.LastMetaAnimatedXPArrived>
{
    public void OnEvent(MetaEvent.LastMetaAnimatedGemArrived e) => EndFlight(CounterKind.Gem, e.IsMeta);

    public void OnEvent(MetaEvent.LastMetaAnimatedCoinArrived e) => EndFlight(CounterKind.Coin, e.IsMeta);

    public void OnEvent(MetaEvent.LastMetaAnimatedEnergyArrived e) => EndFlight(CounterKind.Energy, e.IsMeta);

    public void OnEvent(MetaEvent.LastMetaAnimatedXPArrived e) => EndFlight(CounterKind.XP, e.IsMeta);

    protected virtual void OnPurchasedGemsLanded() { }

    /// <summary>Lets the rewards of a package fly that the store has just granted.</summary>
    protected void ProcessPurchaseRewards(string packageID, PackageContents paid, BoardData board) =>
        Flights.InitializePurchaseRewardAnimations(
            new()
            {
                rewardDataList = paid.ToFlights(board),
                packageID = packageID,
                singleRunTimeData = new() { inputActiveEnd = !IsMeta, isEvent = EventEntity != null },
            }
        );

    private void EndFlight(CounterKind currency, bool onMeta)
    {
        if (onMeta != IsMeta)
            return;
        EndImpact(currency);
        if (currency == CounterKind.Gem)
            OnPurchasedGemsLanded();
    }
}
