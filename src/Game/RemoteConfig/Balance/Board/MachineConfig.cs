namespace RibbonRoom;

/// <summary>The items that a progressive item asks for, one after another.</summary>
public class MachineConfig : RemoteConfig<MachineConfig>
{
    protected override string ConfigName => "default_sewing_machine_tasks";

    /// <summary>Only the number of the item set, because the goals are the same for all levels of the set.</summary>
    public string SetIdLevel = "";

    /// <summary>After the last goal, the goals repeat from the one with this number. Items without a goal also start with it.</summary>
    public int TaskLoopStartIndex;

    public List<ProgressiveItemGoalData> ProgressiveItemGoals = [];

    /// <summary>Returns the number of the goal at which the loop starts, limited to the goals that exist.</summary>
    public int GetGoalLoopStartIndex() => Math.Clamp(TaskLoopStartIndex, 1, Math.Max(1, ProgressiveItemGoals.Count));

    /// <summary>True if there are goals and all their items exist.</summary>
    public bool HasValidGoals(BoardData board) =>
        ProgressiveItemGoals is { Count: > 0 } goals
        && goals.TrueForAll(goal => board.GetItemDataWithoutReplacement(goal.SetID, goal.Level, skipWarning: true) != null);
}
