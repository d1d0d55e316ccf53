namespace RibbonRoom;

/// <summary>The jelly around an item, which keeps the item on its cell.</summary>
public sealed class ItemJelly(ItemController item)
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
        item.Board.MergeParticleController.PlayJellyBreakEffect(item.Node.WorldPosition);
        if (staysSelected)
            item.GetCell().Select();
        if (item.Board.Grid.IsFull())
            item.Board.Reports.CountFullBoardInSessionSummary();
        item.ItemIcon.PlaySquashAnimation(item.DefaultScale);
    }

    private void DiscoverItem()
    {
        var isNew = item.Board.Session.ItemCollection?.TryMarkObtained(item.ItemInfoBeforeArchiving) == true;
        if (isNew && item.Board.Discoveries.ShouldShowNewItemFoundText(item))
            item.Board.Discoveries.ShowNewItemFoundText(item, isTutorialActive: false);
    }
}
