namespace RibbonRoom;

// Every item hears of the screen, also while it sleeps in the pool, and decides for itself.
public partial class ItemController : IEventReceiver<CanvasEvents.BoardScreenOpening>
{
    public void OnEvent(CanvasEvents.BoardScreenOpening e)
    {
        if (IsOnBoard)
            ResetDragStatus();
    }

    public override void OnEvent(CanvasEvents.GameplayEnabledChanged e)
    {
        if (IsOnBoard && !e.IsEnabled)
            ItemParticleController.HideSpawnerParticle();
    }

    /// <summary>Greys the item while a booster that cannot be used on it is in the player's hand.</summary>
    public void OnBoosterTargetingChanged(BoardEvents.BoosterTargetingChanged e)
    {
        ItemParticleController.SetMaxLevelShineActive(!e.IsChoosingTarget);
        PauseBubbleForBoosterTargeting(e.IsChoosingTarget);
        ItemRuntimeData.IsBoosterTargetingActive = e.IsChoosingTarget;
        ItemRuntimeData.BoosterData = e.BoosterButton?.BoosterItemData;
        if (e.IsChoosingTarget)
        {
            FinishMotions();
            ItemIcon.SetScale(DefaultScale);
        }

        var coordinate = Entity.BoardIndex;
        var usable = !e.IsChoosingTarget || e.TargetPositions?.Exists(position => position.Index == coordinate) == true;
        ItemIcon.SetUsable(usable);
        foreach (var module in PartViews)
            module.SetUsable(usable);

        // An open chest glows and hops; while the panel is open its still picture stands in.
        OpenChestRaysView?.SetShown(!e.IsChoosingTarget);
        if (e.IsChoosingTarget && OpenChestRaysView != null)
            ShowOpenChestImage().SetUsable(usable);
        else
            HideOpenChestImage();

        if (e.IsChoosingTarget)
            DraggableItem.SetInteractionStatus(
                usable ? DraggableItem.InteractionStatus.CLICKABLE : DraggableItem.InteractionStatus.NONCLICKABLE
            );
        else if (!e.IsBoosterUsed)
            DraggableItem.SetInteractionStatus(DraggableItem.InteractionStatus.ACTIVE);
    }
}
