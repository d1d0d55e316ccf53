/*
 * Decides what to do when no move is left: wait briefly, refill the energy, stop for the day, or
 * stay away until the energy is back.
 */
namespace Workbench;

public sealed partial class SimulatedPlayer
{
    /// <summary>Without energy, the player leaves until it is refilled. With energy, the player waits for a spawner.</summary>
    private void WaitForEnergyOrSpawner()
    {
        // A differing card count or a completed card means that the strip is still being updated,
        // and new tasks may soon allow a move.
        var areTaskCardsChanging =
            Board.SavedBoard.Tasks.ActiveTasks.Count != _overview.TaskCards.Count || _overview.TaskCards.Exists(card => card.IsCompleted);
        if (_overview.HasEnergy || areTaskCardsChanging)
        {
            PlayerLevelLog.CurrentEntry.SecondsWithoutMove += _pointer.Wait(1);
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
        // Long enough to refill from zero: a maximum of 100 at 60000 ms each gives 6000 seconds.
        _game.MinimizeWindowFor(Board.BoardData.GetMaxEnergy() * _game.GameRoot.EnergyRefill.IntervalMs / 1000.0);
        _pointer.Wait(SimulatedPointer.SecondsToReadScreen);
    }
}
