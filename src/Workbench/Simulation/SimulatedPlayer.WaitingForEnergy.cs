namespace Workbench;

public sealed partial class SimulatedPlayer
{
    /// <summary>Without energy, the player leaves until it is refilled. With energy, the player waits for a spawner.</summary>
    private void WaitForEnergyOrSpawner()
    {
        var areTaskCardsChanging =
            Board.Session.SavedTasks.ActiveTasks.Count != TaskCards.Count || TaskCards.Exists(card => card.IsCompleted);
        if (HasEnergy || areTaskCardsChanging)
        {
            PlayerLevelLog.CurrentEntry.SecondsWithoutMove += 1;
            Wait(1);
            return;
        }
        if (TryRefillEnergy())
            return;
        if (StopsWhenOutOfEnergy)
        {
            HasStoppedForToday = true;
            return;
        }
        MinimizeWindowUntilEnergyIsFull();
    }

    private void MinimizeWindowUntilEnergyIsFull()
    {
        PlayerLevelLog.OnPlaySessionEnded();
        game.MinimizeWindowFor(Board.BoardData.GetMaxEnergy() * game.GameRoot.EnergyRefill.IntervalMs / 1000.0);
        Wait(SecondsToReadScreen);
    }
}
