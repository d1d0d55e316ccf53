namespace RibbonRoom;

public partial class ItemController
{
    /// <summary>Shows a green mark if a task requires the item, even if a machine also wants it.</summary>
    public void UpdateCheckMark(bool isWantedByTask, bool isWantedByMachine, bool isShown)
    {
        var wasWanted = ItemRuntimeData.IsWanted;
        var isWanted = isWantedByTask || isWantedByMachine;
        ItemRuntimeData.IsWantedByTask = isWantedByTask;
        ItemRuntimeData.IsWantedByMachine = isWantedByMachine;
        if (isShown && isWanted && !Entity.IsInJellyOrBubbleOrBox())
            Parts.Show<ItemCheckMarkView>().UpdateSprite();
        else
            Parts.Hide<ItemCheckMarkView>();
        if (isWanted && !wasWanted)
            EventBus<BoardEvents.CheckMarkAddedToItem>.Raise(new(this));
    }
}
