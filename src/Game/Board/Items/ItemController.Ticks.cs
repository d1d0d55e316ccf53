/*
 * Keeps the tick of an item that a task or machine wants, and routes the regular update of an item
 * to its bubble timer or its spawners.
 */
namespace RibbonRoom;

public partial class ItemController
{
    /// <summary>Green for an order, which goes before the blue of a machine.</summary>
    public void Mark(bool byTask, bool byMachine, bool isShown)
    {
        // Read before the flags are written, so that the event is raised when the item becomes
        // marked and not on each repeated call. It is raised even if isShown is false.
        var wasMarked = ItemRuntimeData.IsTick;
        (ItemRuntimeData.IsTaskTick, ItemRuntimeData.IsMachineTick) = (byTask, byMachine);
        if (isShown && ItemRuntimeData.IsTick && !Entity.IsInactiveItem())
            GetItemTick().SetTickSprite();
        else
            DestroyItemTick();
        if (!wasMarked && ItemRuntimeData.IsTick)
            EventBus<BoardEvent.ItemBecomeTick>.Raise(new(this));
    }

    protected override void UpdatePlayingTick()
    {
        if (!IsOnBoard || Entity.IsJellyOrBoxedItem() || ItemRuntimeData.SpawnLock)
            return;
        if (Entity.IsBubbled)
            CheckBubbleTime();
        else
            UpdateSpawners();
    }
}
