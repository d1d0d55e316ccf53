// What the currency counters on the screen must show.
namespace RibbonRoom.CurrencyCounterEvents;

/// <param name="BoardWeekId">The index of the event whose energy has changed; null if the player's normal energy has changed.</param>
public record struct UpdateEnergyCounter(int CurrentEnergy, int EnergyChange, CounterHit CounterToAnimate, int? BoardWeekId) : IBusEvent
{
    public readonly bool IsEventEnergy => BoardWeekId is not null;
}

public record struct UpdateGemCounter(int CurrentGems, CounterHit CounterToAnimate) : IBusEvent;

public record struct UpdateCoinCounter(int CurrentCoins, CounterHit CounterToAnimate) : IBusEvent;

public record struct UpdateXpBar(int CurrentXp, CounterHit CounterToAnimate, bool IsLevelUpPending) : IBusEvent;
