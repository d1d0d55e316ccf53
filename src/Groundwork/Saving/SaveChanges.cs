namespace Groundwork;

/// <summary>
/// Changes a save completely or not at all. A change can contain others. They are complete when the outermost one is. The methods must be
/// called on the game's thread.
/// </summary>
public static class SaveChanges
{
    private static readonly PerGame<ChangesInProgress> CurrentChanges = new(static () => new());

    /// <summary>True during a change, which may still be undone.</summary>
    public static bool IsInProgress => CurrentChanges.Value.NestingDepth > 0;

    /// <summary>Changes a save. If the change throws, all saved values are restored, and the exception reaches the caller.</summary>
    public static T ChangeOrRestore<T>(object save, Func<T> change)
    {
        var changes = CurrentChanges.Value;
        var restorePoint = SaveRestorePoint.Create(save);
        var (completionStepCount, undoStepCount) = (changes.CompletionSteps.Count, changes.UndoSteps.Count);
        changes.NestingDepth++;
        T result;
        try
        {
            result = change();
            changes.NestingDepth--;
        }
        catch
        {
            changes.NestingDepth--;
            restorePoint.Restore();
            RemoveStepsFrom(changes.CompletionSteps, completionStepCount);
            foreach (var undo in RemoveStepsFrom(changes.UndoSteps, undoStepCount).AsEnumerable().Reverse())
                Log.RunAndLogErrors(undo);
            throw;
        }
        // The change is complete, so an error must not reach the caller, who would take the change for undone.
        if (changes.NestingDepth == 0)
            Log.RunAndLogErrors(() => RunCompletionSteps(changes));
        return result;
    }

    /// <inheritdoc cref="ChangeOrRestore{T}"/>
    public static void ChangeOrRestore(object save, Action change) => ChangeOrRestore(save, () =>
        {
            change();
            return true;
        });

    /// <summary>
    /// Makes a change that must not be left out, such as granting a paid purchase. If a step throws, the change is undone and made again.
    /// This time, a step that throws is logged, and the next steps still run.
    /// </summary>
    /// <param name="change">Must run each of its steps with the method that it is given.</param>
    public static void ChangeDespiteErrors(object save, Action<Action<Action>> change)
    {
        try
        {
            ChangeOrRestore(save, () => change(static step => step()));
        }
        catch (Exception failure)
        {
            LogManager.LogFailedAction("A change of the save is made again after an error", failure);
            change(static step => Log.RunAndLogErrors(step));
        }
    }

    /// <summary>
    /// Runs a step when the change in progress is complete. If the change is undone, the step is left out. Without a change in progress, it
    /// runs immediately. This is for steps that can't be undone, such as sending a report.
    /// </summary>
    public static void RunWhenComplete(Action step)
    {
        var changes = CurrentChanges.Value;
        if (changes.NestingDepth > 0)
            changes.CompletionSteps.Add(step);
        else
            step();
    }

    /// <summary>
    /// Runs a step if the change in progress is undone. This is for values outside the save that the rest of the change needs.
    /// </summary>
    public static void RunIfUndone(Action step)
    {
        var changes = CurrentChanges.Value;
        if (changes.NestingDepth > 0)
            changes.UndoSteps.Add(step);
    }

    private static void RunCompletionSteps(ChangesInProgress changes)
    {
        changes.UndoSteps.Clear();
        foreach (var step in RemoveStepsFrom(changes.CompletionSteps, 0))
            Log.RunAndLogErrors(step);
    }

    private static Action[] RemoveStepsFrom(List<Action> steps, int index)
    {
        Action[] removed = [.. steps[index..]];
        steps.RemoveRange(index, removed.Length);
        return removed;
    }

    private sealed class ChangesInProgress
    {
        public int NestingDepth;
        public readonly List<Action> CompletionSteps = [];
        public readonly List<Action> UndoSteps = [];
    }
}
