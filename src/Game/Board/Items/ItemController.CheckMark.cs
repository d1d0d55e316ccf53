namespace RibbonRoom;

public partial class ItemController
{
    /// <summary>Green for an order, which goes before the blue of a machine.</summary>
    public void UpdateCheckMark(bool isWantedByTask, bool isWantedByMachine, bool isShown)
    {
        var wasMarked = ItemRuntimeData.HasCheckMark;
        ItemRuntimeData.IsWantedByTask = isWantedByTask;
        ItemRuntimeData.IsWantedByMachine = isWantedByMachine;
        if (isShown && ItemRuntimeData.HasCheckMark && !Entity.IsInactiveItem())
            ShowCheckMark().UpdateSprite();
        else
            HideCheckMark();
        if (!wasMarked && ItemRuntimeData.HasCheckMark)
            EventBus<BoardEvents.CheckMarkAdded>.Raise(new(this));
    }

    protected override void UpdatePlayingTick()
    {
        if (!IsOnBoard || Entity.IsJellyOrBoxedItem() || ItemRuntimeData.SpawnLock)
            return;
        if (Entity.IsBubbled)
            PopExpiredBubble();
        else
            UpdateCharging();
    }
}
