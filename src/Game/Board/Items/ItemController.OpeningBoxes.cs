namespace RibbonRoom;

public partial class ItemController
{
    /// <summary>Shows an item whose box has opened in the save.</summary>
    public void ShowUnboxed(bool withAnimation)
    {
        AddUnboxedItemToItemCollection();
        InitializeForItemType(showsSpeechBubble: false);
        UpdateSpawnerIndicators();
        Board.SavePlayerData();
        if (!Entity.IsJelly)
            PointerInput.SetDragStatus(ItemPointerInput.DragStatus.DEFAULT);
        ItemIcon.SetShown(true);
        UpdateJelly();
        UpdateMaxLevelBadge();
        Parts.Hide<ItemBoxView>();
        if (withAnimation)
            PlayUnboxEffect();
        MachineProgress.ShowWantedItem();
    }

    /// <summary>An item that is still in jelly counts as seen, but not as found.</summary>
    private void AddUnboxedItemToItemCollection()
    {
        if (Entity.IsJelly)
            Board.Session.ItemCollection?.TryMarkSeenButNotObtained(ItemInfoBeforeArchiving);
        else
            Board.Session.ItemCollection?.TryMarkObtained(ItemInfoBeforeArchiving);
    }

    private void PlayUnboxEffect()
    {
        SoundEffects.Play(SoundController.Sounds.GrassOpen);
        VisualEffects.Play(Board.BoardData.UnboxParticle, Node.WorldPosition);
    }
}
