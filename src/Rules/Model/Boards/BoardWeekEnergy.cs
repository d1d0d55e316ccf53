/*
 * Lets callers read a board week's energy without knowing whose it is: with UseDefaultEnergy, both
 * getters read the player's values. ChangeOwnEnergy does not make this distinction and writes only
 * the event's own SpecialEnergy.
 */
namespace RibbonRoom;

/// <summary>The energy that the spawners of a board week need. Some events use the player's energy instead of their own.</summary>
public static class BoardWeekEnergy
{
    extension(BoardWeekEntity eventRun)
    {
        public int GetEventEnergy() => eventRun.UseDefaultEnergy ? CurrentGame.Player?.User.Energy ?? 0 : eventRun.SpecialEnergy;

        public long GetNextEnergyRefillTimeMs() =>
            eventRun.UseDefaultEnergy && CurrentGame.Player is { } player ? player.User.NextEnergyUpdatesAt : eventRun.NextEnergyUpdatesAt;

        internal void ChangeOwnEnergy(int change, bool updatesCounter)
        {
            // The stored energy never drops below 0: 3 with a change of -5 gives 0. It is updated
            // before the events are raised, so their handlers already read the new amount.
            eventRun.SpecialEnergy = Math.Max(0, eventRun.SpecialEnergy + change);
            if (change <= 0)
            {
                var spentEnergy = -change;
                eventRun.LevelEnergySpend += spentEnergy;
            }
            var eventEnergy = new CurrencyKind(CollectableType.Energy, IsEventEnergy: true);
            EventBus<PlayerDataEvents.SavedAmountChanged>.Raise(new(eventEnergy, change));
            if (change > 0)
                LogManager.Log("Change Energy Special Event: " + change);
            Log.RunAndLogErrors(eventRun.SavePlayerData);
            if (updatesCounter)
                EventBus<PlayerDataEvents.ShowAmountChange>.Raise(new(eventEnergy, change, BoardWeekId: eventRun.Index));
        }
    }
}
