namespace RibbonRoom;

/// <summary>A chest whose contents are chosen to help with the current tasks.</summary>
public class TaskSupportChestBoardItem : BoardItemData
{
    public TaskSupportChestConfig Config => FindItemConfig<TaskSupportChestConfig>();
}
