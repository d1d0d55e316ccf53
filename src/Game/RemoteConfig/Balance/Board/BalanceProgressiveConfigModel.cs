namespace RibbonRoom;

/// <summary>The items that a progressive item asks for, one after another.</summary>
public class BalanceProgressiveConfigModel : RemoteConfig<BalanceProgressiveConfigModel>
{
    protected override string ConfigName => "default_sewing_machine_tasks";

    /// <summary>The set number alone: the goals serve every level of the set.</summary>
    public string SetIdLevel = "";

    /// <summary>The goal taken after the last one, and by an item that has none yet.</summary>
    public int TaskLoopStartIndex;

    public List<ProgressiveItemGoalData> ProgressiveItemGoals = [];

    /// <summary>A record without a start, or with one beyond its goals, starts again from the first or the last.</summary>
    public int GetLoopStartIndex() => Math.Clamp(TaskLoopStartIndex, 1, Math.Max(1, ProgressiveItemGoals.Count));

    /// <summary>There are wishes, and all name items that exist.</summary>
    public bool HasValidGoals(BoardData board) =>
        ProgressiveItemGoals is { Count: > 0 } goals
        && goals.TrueForAll(goal => board.GetExactItemData(goal.SetID, goal.Level, skipWarning: true) != null);
}
