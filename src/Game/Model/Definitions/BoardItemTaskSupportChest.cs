namespace RibbonRoom;

/// <summary>A chest whose contents are chosen to help with the tasks at hand.</summary>
public partial class BoardItemTaskSupportChest : BoardItemData, IConfigAdaptor<TaskSupportChestAdaptor>
{
    public TaskSupportChestAdaptor GetConfigAdaptor() => FindAdaptor<TaskSupportChestAdaptor>(Level);

    public AdaptorBase ConvertFromLocal()
    {
        string name = GetStringValue();
        var builtIn = BalanceHandler.BalanceConfigLocalDefault?.BalanceValues.BalanceChestConfig.TaskSupportChests;
        return new TaskSupportChestAdaptor(name, builtIn?.Find(chest => chest.SetIDLevel == name)?.FromBalance() ?? new());
    }
}
