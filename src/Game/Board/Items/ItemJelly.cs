namespace RibbonRoom;

/// <summary>The jelly around an item, which keeps the item on its cell.</summary>
public sealed class ItemJelly(
    ItemController item,
    BoardSession session,
    BoardGrid grid,
    BoardActionReports reports,
    ItemDiscoveries discoveries,
    MergeParticleController particles
)
{
    /// <summary>Removes the jelly from the save and leaves the item on the board.</summary>
    /// <returns>Shows the change. Null if there is no jelly.</returns>
    public Action? RemoveFromSave(bool staysSelected = false)
    {
        if (!item.Entity.IsJelly)
            return null;
        item.Entity.IsJelly = false;
        return () =>
        {
            Log.RunAndLogErrors(() => ShowWithoutJelly(staysSelected));
            EventBus<BoardEvents.JellyDestroyed>.Raise(new());
        };
    }

    private void ShowWithoutJelly(bool staysSelected)
    {
        item.Animations.FinishAll();
        SoundEffects.Play(SoundController.Sounds.BoardItemRemoveJelly);
        DiscoverItem();
        item.PointerInput.SetDragStatus(ItemPointerInput.DragStatus.DEFAULT);
        item.Parts.Hide<ItemJellyView>();
        item.GetCell().ResetSelectionFrameSorting();
        particles.PlayJellyBreakEffect(item.Node.WorldPosition);
        if (staysSelected)
            item.GetCell().Select();
        if (grid.IsFull())
            reports.CountFullBoardInSessionSummary();
        item.ItemIcon.PlaySquashAnimation(item.DefaultScale);
    }

    private void DiscoverItem()
    {
        var isNew = session.ItemCollection?.TryMarkObtained(item.ItemInfoBeforeArchiving) == true;
        if (isNew && discoveries.ShouldShowNewItemFoundText(item))
            discoveries.ShowNewItemFoundText(item, isTutorialActive: false);
    }
}
