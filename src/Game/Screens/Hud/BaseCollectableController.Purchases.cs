using Currency = VevazAzovaz.Model.BoardItemCollectable.CollectableType;

namespace VevazAzovaz.Screens;

public abstract partial class BaseCollectableController
    : IEventReceiver<MetaEvent.LastMetaAnimatedGemArrived>,
        IEventReceiver<MetaEvent.LastMetaAnimatedCoinArrived>,
        IEventReceiver<MetaEvent.LastMetaAnimatedEnergyArrived>,
        IEventReceiver<MetaEvent.LastMetaAnimatedXPArrived>
{
    public void OnEvent(MetaEvent.LastMetaAnimatedGemArrived e) => EndFlight(Currency.Gem, e.IsMeta);

    public void OnEvent(MetaEvent.LastMetaAnimatedCoinArrived e) => EndFlight(Currency.Coin, e.IsMeta);

    public void OnEvent(MetaEvent.LastMetaAnimatedEnergyArrived e) => EndFlight(Currency.Energy, e.IsMeta);

    public void OnEvent(MetaEvent.LastMetaAnimatedXPArrived e) => EndFlight(Currency.XP, e.IsMeta);

    protected virtual void OnPurchasedGemsLanded() { }

    /// <summary>Lets the rewards of a package fly that the store has just granted.</summary>
    protected void ProcessPurchaseRewards(string packageID, BoardData boardDataForRewards)
    {
        if (MetaData?.GetPackageFromID(packageID) is not { } package)
            return;
        var rewards = package.GetRewards(boardDataForRewards);
        if (rewards.Count == 0)
            return;
        Flights.InitializePurchaseRewardAnimations(
            new()
            {
                rewardDataList = rewards,
                packageID = packageID,
                singleRunTimeData = new() { inputActiveEnd = !IsMeta, isEvent = EventEntity != null },
            }
        );
    }

    private void EndFlight(Currency currency, bool onMeta)
    {
        if (onMeta != IsMeta)
            return;
        EndImpact(currency);
        if (currency == Currency.Gem)
            OnPurchasedGemsLanded();
    }
}
