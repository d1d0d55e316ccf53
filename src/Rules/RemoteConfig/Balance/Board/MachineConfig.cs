namespace RibbonRoom;

/// <summary>The goals of a machine: items that it requires one after another to reach its next levels.</summary>
public class MachineConfig : RemoteConfig<MachineConfig>
{
    protected override string ConfigName => "default_sewing_machine_tasks";

    /// <summary>The key of the machine. It contains only the number of the item set, without a level.</summary>
    public string SetIdLevel = "";

    /// <summary>
    /// The number of the goal at which the machine continues after its last goal. Machines that have no goal yet also start there.
    /// </summary>
    public int TaskLoopStartIndex;

    public List<ProgressiveItemGoalData> ProgressiveItemGoals = [];

    /// <summary>Returns <see cref="TaskLoopStartIndex"/>, limited to the valid numbers.</summary>
    public int GetGoalNumberWhereLoopStarts() => Math.Clamp(TaskLoopStartIndex, 1, Math.Max(1, ProgressiveItemGoals.Count));

    /// <summary>Returns the saved number of a machine's goal, or a start number if the saved one is missing or too high.</summary>
    public int GetValidGoalNumber(int savedNumber, bool startsWithFirstGoal)
    {
        var isNew = savedNumber == 0;
        if (isNew && startsWithFirstGoal)
            return 1;
        var isValid = !isNew && savedNumber <= ProgressiveItemGoals.Count;
        return isValid ? savedNumber : GetGoalNumberWhereLoopStarts();
    }

    /// <summary>Returns the number of the goal that follows when a goal is reached.</summary>
    public int GetNextGoalNumber(int goalNumber) =>
        goalNumber >= ProgressiveItemGoals[^1].Index ? GetGoalNumberWhereLoopStarts() : goalNumber + 1;

    /// <summary>True if there are goals and all their items exist.</summary>
    public bool HasValidGoals(BoardData board) =>
        ProgressiveItemGoals is { Count: > 0 } goals
        && goals.TrueForAll(goal => board.GetItemData(goal.SetID, goal.Level, skipWarning: true) != null);
}

/// <summary>An item that a machine requires to reach its next level.</summary>
public class ProgressiveItemGoalData
{
    public int Index,
        SetID,
        Level;
}
