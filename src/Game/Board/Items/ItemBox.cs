namespace RibbonRoom;

/// <summary>The box around an item. The player cannot use the item until the box opens.</summary>
public sealed class ItemBox(ItemController item, BoardSession session)
{
    /// <summary>Shows the item after its box has opened in the save.</summary>
    public void ShowOpened(bool withAnimation)
    {
        AddItemToItemCollection();
        item.MachineProgress.Show();
        item.UpdateSpawnerIndicators();
        session.SavePlayerData();
        if (!item.Entity.IsJelly)
            item.PointerInput.SetDragStatus(ItemPointerInput.DragStatus.DEFAULT);
        item.Appearance.ShowWithoutBox();
        if (withAnimation)
            PlayOpeningEffect();
        item.MachineProgress.ShowWantedItem();
    }

    /// <summary>An item that is still in jelly counts as seen, but not as found.</summary>
    private void AddItemToItemCollection()
    {
        if (item.Entity.IsJelly)
            session.ItemCollection?.TryMarkSeenButNotObtained(item.ItemInfoBeforeArchiving);
        else
            session.ItemCollection?.TryMarkObtained(item.ItemInfoBeforeArchiving);
    }

    private void PlayOpeningEffect()
    {
        SoundEffects.Play(SoundController.Sounds.GrassOpen);
        VisualEffects.Play(session.BoardData.UnboxParticle, item.Node.WorldPosition);
    }
}
