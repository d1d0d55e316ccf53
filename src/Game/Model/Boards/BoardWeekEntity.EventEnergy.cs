/*
 * Routes an event's energy to one of two stores: the player's own when UseDefaultEnergy is set,
 * otherwise SpecialEnergy with its own refill time.
 */
namespace RibbonRoom;

public partial class BoardWeekEntity
{
    public int GetEventEnergy() => UseDefaultEnergy ? CurrentGame.Player?.User.Energy ?? 0 : SpecialEnergy;

    public long GetNextEnergyRefillTimeMs() =>
        UseDefaultEnergy && CurrentGame.Player is { } player ? player.User.NextEnergyUpdatesAt : NextEnergyUpdatesAt;

    public void ChangeEnergy(int change, bool updatesCounter)
    {
        if (UseDefaultEnergy)
        {
            // The player's record handles the whole change, so nothing is added to
            // LevelEnergySpend here.
            CurrentGame.Player?.User.ChangeEnergy(change, updatesCounter);
            return;
        }
        // Never drops below zero: 3 with a change of -5 leaves 0.
        SpecialEnergy = Math.Max(0, SpecialEnergy + change);
        CurrentGame.CurrencyCounters?.AddInFlightChange(new(CollectableType.Energy, IsEventEnergy: true), change);
        if (change > 0)
            LogManager.Log("Change Energy Special Event: " + change);
        else
        {
            var spentEnergy = -change;
            LevelEnergySpend += spentEnergy;
        }
        SavePlayerData();
        if (updatesCounter)
            CurrentGame.CurrencyCounters?.ShowEnergyChange(change, boardWeekId: Index);
    }
}
