namespace RibbonRoom;

// Every item hears of the screen, also while it sleeps in the pool, and decides for itself.
public partial class ItemController : IEventReceiver<CanvasEvent.OpenGameplayRequest>
{
    public void OnEvent(CanvasEvent.OpenGameplayRequest e)
    {
        if (IsOnBoard)
            ResetMovable();
    }

    public override void OnEvent(CanvasEvent.GameplayStatusUpdate e)
    {
        if (IsOnBoard && !e.EnableGameplay)
            ItemParticleController.StopSpawnerParticles();
    }

    /// <summary>Greys the item while a booster that cannot be used on it is in the player's hand.</summary>
    public void OnBoosterPanelStatusChange(BoardEvent.BoosterPanelStatusChange e)
    {
        ItemParticleController.SetTopLevelShine(!e.BoosterActive);
        HoldBubbleForBoosterPanel(e.BoosterActive);
        ItemRuntimeData.IsBoosterPanelActive = e.BoosterActive;
        ItemRuntimeData.BoosterData = e.BoosterItemController?.BoosterItemData;
        if (e.BoosterActive)
        {
            Settle();
            ItemIcon.SetScale(RestScale);
        }

        var coordinate = Entity.BoardIndex;
        var usable = !e.BoosterActive || e.AvailablePositionsToBoost?.Exists(position => position.Index == coordinate) == true;
        ItemIcon.SetUsable(usable);
        foreach (var module in Modules)
            module.SetUsable(usable);

        // An open chest glows and hops; while the panel is open its still picture stands in.
        ItemControllerTreasureBoxOpened?.SetShown(!e.BoosterActive);
        if (e.BoosterActive && ItemControllerTreasureBoxOpened != null)
            GetTreasureBoxOpenSprite().SetUsable(usable);
        else
            DestroyItemTreasureBoxOpenSprite();

        if (e.BoosterActive)
            Movable.SetInteractionStatus(usable ? DraggableItem.InteractionStatus.CLICKABLE : DraggableItem.InteractionStatus.NONCLICKABLE);
        else if (!e.WaitForBoosterAnimation)
            Movable.SetInteractionStatus(DraggableItem.InteractionStatus.ACTIVE);
    }
}
