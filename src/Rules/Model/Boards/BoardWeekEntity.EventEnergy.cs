/*
 * Reads the event board's energy from the player or from the event's own amount, as
 * UseDefaultEnergy decides, while changes made here reach only the own amount.
 */
namespace RibbonRoom;

public partial class BoardWeekEntity
{
    public int GetEventEnergy() => UseDefaultEnergy ? CurrentGame.Player?.User.Energy ?? 0 : SpecialEnergy;

    public long GetNextEnergyRefillTimeMs() =>
        UseDefaultEnergy && CurrentGame.Player is { } player ? player.User.NextEnergyUpdatesAt : NextEnergyUpdatesAt;

    /// <param name="grantPurchase">Changes the save together with the energy. See <see cref="Wallet.TrySpend"/>.</param>
    internal void ChangeOwnEnergy(int change, bool updatesCounter, Action? grantPurchase = null)
    {
        // Runs first, so if it throws, no energy is changed.
        grantPurchase?.Invoke();
        // Stops at 0: with 3 left, a change of -5 leaves 0, while LevelEnergySpend still grows by
        // 5.
        SpecialEnergy = Math.Max(0, SpecialEnergy + change);
        if (change <= 0)
        {
            var spentEnergy = -change;
            LevelEnergySpend += spentEnergy;
        }
        var eventEnergy = new CurrencyKind(CollectableType.Energy, IsEventEnergy: true);
        EventBus<PlayerDataEvents.SavedAmountChanged>.Raise(new(eventEnergy, change));
        if (change > 0)
            LogManager.Log("Change Energy Special Event: " + change);
        // An error while requesting the save is logged, so the counter can still update below.
        Log.RunAndLogErrors(SavePlayerData);
        if (updatesCounter)
            EventBus<PlayerDataEvents.ShowAmountChange>.Raise(new(eventEnergy, change, BoardWeekId: Index));
    }
}
