namespace RibbonRoom;

/// <summary>The items that a progressive item asks for, one after another.</summary>
public class BalanceProgressiveConfigModel : RemoteRecord<BalanceProgressiveConfigModel>
{
    protected override string Resource => "default_sewing_machine_tasks";

    /// <summary>The set number alone: the goals serve every level of the set.</summary>
    public string SetIdLevel = "";

    /// <summary>The goal taken after the last one, and by an item that has none yet.</summary>
    public int TaskLoopStartIndex;

    public List<BalanceProgressiveItemGoalData> ProgressiveItemGoals = [];
}

/// <summary>One goal of a progressive item.</summary>
public class BalanceProgressiveItemGoalData
{
    public int Index;
    public int SetID;
    public int Level;
}
