namespace VevazAzovaz.Model;

/// <summary>The wishes of one set of progressive items.</summary>
public class ProgressiveAdaptor : AdaptorBase
{
    private readonly List<ProgressiveItemGoalData> _goals;
    private readonly int _taskLoopStartIndex;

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

    public int GetTaskLoopStartIndex() => _taskLoopStartIndex;

    /// <param name="taskIndex">Counted from 1.</param>
    public ProgressiveItemGoalData GetGoal(int taskIndex) => _goals[taskIndex - 1];
}
