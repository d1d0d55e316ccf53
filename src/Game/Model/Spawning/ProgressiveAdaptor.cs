namespace RibbonRoom;

/// <summary>The wishes of one set of progressive items.</summary>
public class ProgressiveAdaptor : AdaptorBase
{
    private readonly List<ProgressiveItemGoalData> _goals;
    private readonly int _taskLoopStartIndex;

    /// <summary>Its wishes name items that exist, and there is at least one.</summary>
    public bool IsPlayable(IBoardData board) =>
        _goals.Count > 0 && _goals.TrueForAll(goal => board.GetExactItemData(goal.SetID, goal.Level, skipWarning: true) != null);

    public ProgressiveAdaptor(BalanceProgressiveConfigModel model, string setID)
        : base(int.Parse(setID))
    {
        _goals = model.ProgressiveItemGoals.FromBalance();
        foreach (var goal in _goals)
            goal.SetID = Live.Chains.LookupSetIDInParentLink(goal.SetID, SetID);
        _taskLoopStartIndex = model.TaskLoopStartIndex;
    }

    public ProgressiveAdaptor(BoardItemProgressive data)
        : base(data.GetStringValue())
    {
        _goals = JsonUtils.LoadFromFile<BalanceProgressiveConfigModel>(data.JsonLabel)?.ProgressiveItemGoals.FromBalance() ?? [];
        _taskLoopStartIndex = data.TaskLoopStartIndex;
    }

    public List<ProgressiveItemGoalData> GetProgressiveGoalData() => _goals;

    /// <summary>A record without it, or with one beyond its goals, starts again from the first or the last.</summary>
    public int GetTaskLoopStartIndex() => Math.Clamp(_taskLoopStartIndex, 1, Math.Max(1, _goals.Count));

    /// <param name="taskIndex">Counted from 1.</param>
    public ProgressiveItemGoalData GetGoal(int taskIndex) => _goals[taskIndex - 1];
}
