/*
 * Ends the impact on a counter when the last flying gem, coin, energy or experience item has
 * arrived. The handlers differ only in the counter they pass to EndFlight.
 */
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

    private void EndFlight(CounterKind currency, bool onMeta)
    {
        // A bar reacts only to flights whose meta flag equals its own, and ignores those meant for
        // the other kind.
        if (onMeta == IsMeta)
            EndImpact(currency);
    }
}
