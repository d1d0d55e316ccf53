namespace RibbonRoom;

public partial class BoardWeekEntity
{
    public int GetEventEnergy() => UseDefaultEnergy ? CurrentGame.Player?.User.Energy ?? 0 : SpecialEnergy;

    public long GetNextEnergyRefillTimeMs() =>
        UseDefaultEnergy && CurrentGame.Player is { } player ? player.User.NextEnergyUpdatesAt : NextEnergyUpdatesAt;

    /// <param name="grantPurchase">Changes the save together with the energy. See <see cref="Wallet.TrySpend"/>.</param>
    public void ChangeEnergy(int change, bool updatesCounter, Action? grantPurchase = null)
    {
        if (UseDefaultEnergy)
        {
            CurrentGame.Player?.User.ChangeEnergy(change, updatesCounter, grantPurchase);
            return;
        }
        grantPurchase?.Invoke();
        SpecialEnergy = Math.Max(0, SpecialEnergy + change);
        if (change <= 0)
        {
            var spentEnergy = -change;
            LevelEnergySpend += spentEnergy;
        }
        Log.RunAndLogErrors(() =>
            CurrentGame.CurrencyCounters?.AddInFlightChange(new(CollectableType.Energy, IsEventEnergy: true), change)
        );
        if (change > 0)
            LogManager.Log("Change Energy Special Event: " + change);
        Log.RunAndLogErrors(SavePlayerData);
        if (updatesCounter)
            Log.RunAndLogErrors(() => CurrentGame.CurrencyCounters?.ShowEnergyChange(change, boardWeekId: Index));
    }
}
