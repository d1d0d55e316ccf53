namespace RibbonRoom;

/// <summary>A chest whose contents are chosen to help with the tasks at hand.</summary>
public class BoardItemTaskSupportChest : BoardItemData
{
    public TaskSupportChestConfig Config => FindConfig<TaskSupportChestConfig>();
}
