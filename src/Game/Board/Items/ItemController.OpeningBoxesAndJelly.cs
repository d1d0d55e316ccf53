/*
 * Takes an item out of its jelly or its box and brings the save, the item collection and the views
 * in line with that. Jelly goes in two steps: RemoveJellyFromSave clears the flag at once and
 * returns the visible part as an action for the caller to run, while RemoveJelly does both
 * together. Unbox does everything in one call, and the item it reveals may still be in jelly.
 */
namespace RibbonRoom;

public partial class ItemController
{
    public void RemoveJelly() => RemoveJellyFromSave()?.Invoke();

    /// <returns>Shows the change. Null if there is no jelly.</returns>
    public Action? RemoveJellyFromSave(bool staysSelected = false)
    {
        if (!Entity.IsJelly)
            return null;
        // Cleared right away, so a second call returns null even if the first action has not run
        // yet.
        Entity.IsJelly = false;
        return () =>
        {
            Log.RunAndLogErrors(() => ShowWithoutJelly(staysSelected));
            // Raised after the display step, so that listeners hear of it once the item is shown
            // without jelly.
            EventBus<BoardEvents.JellyDestroyed>.Raise(new());
        };
    }

    private void ShowWithoutJelly(bool staysSelected)
    {
        // Earlier animations are ended before the squash at the bottom starts on the icon.
        Animations.FinishAll();
        SoundEffects.Play(SoundController.Sounds.BoardItemRemoveJelly);
        DiscoverItem();
        PointerInput.SetDragStatus(ItemPointerInput.DragStatus.DEFAULT);
        Parts.Hide<ItemJellyView>();
        GetCell().ResetSelectionFrameSorting();
        Board.MergeParticleController.PlayJellyBreakEffect(Node.WorldPosition);
        if (staysSelected)
            GetCell().Select();
        if (Board.Grid.IsFull())
            Board.Reports.CountFullBoardInSessionSummary();
        ItemIcon.PlaySquashAnimation(DefaultScale);
    }

    private void DiscoverItem()
    {
        // The comparison with true also covers a missing collection: the item then does not count
        // as new and no text appears.
        var isNew = Board.Session.ItemCollection?.TryMarkObtained(ItemInfoBeforeArchiving) == true;
        if (isNew && Board.Discoveries.ShouldShowNewItemFoundText(this))
            Board.Discoveries.ShowNewItemFoundText(this, isTutorialActive: false);
    }

    public void Unbox(bool withAnimation)
    {
        Entity.IsBoxed = false;
        AddUnboxedItemToItemCollection();
        InitializeForItemType(showsSpeechBubble: false);
        UpdateSpawnerIndicators();
        Board.SavePlayerData();
        // An item still in jelly keeps its drag status; ShowWithoutJelly sets it to DEFAULT once
        // the jelly is gone.
        if (!Entity.IsJelly)
            PointerInput.SetDragStatus(ItemPointerInput.DragStatus.DEFAULT);
        ItemIcon.SetShown(true);
        UpdateJelly();
        UpdateMaxLevelBadge();
        Parts.Hide<ItemBoxView>();
        if (withAnimation)
            PlayUnboxEffect();
        ShowItemWantedByMachine();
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
