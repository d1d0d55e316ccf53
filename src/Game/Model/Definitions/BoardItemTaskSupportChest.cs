namespace RibbonRoom;

/// <summary>A chest whose contents are chosen to help with the current tasks.</summary>
public class BoardItemTaskSupportChest : BoardItemData
{
    public TaskSupportChestConfig Config => FindConfig<TaskSupportChestConfig>();
}
