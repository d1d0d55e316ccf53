/*
 * Keeps the icon and the optional parts of an item in line with its state. The update methods each
 * read the current state and show or hide one part, so they must run again after that state
 * changes. InitializeIcon prepares the icon from the item's data, and RemoveAllViewParts clears
 * the object before reuse.
 */
namespace RibbonRoom;

public abstract partial class ItemControllerBase
{
    public void OnEvent(DebugEvents.DebugOverlayToggled e)
    {
        if (IsOnBoard)
            UpdateDebugText();
    }

    protected void InitializeIcon()
    {
        ItemIcon.Initialize(this);
        ItemIcon.SetSprite(Data.Image);
        ItemIcon.SetShown(!Entity.IsBoxed);
        ItemIcon.ResetPositionAndScale(DefaultScale);
        UpdateDebugText();
    }

    /// <summary>Removes all parts and effects, and resets the scale and rotation, because the object is reused for another item.</summary>
    protected void RemoveAllViewParts()
    {
        Parts.HideAll();
        ItemEffectsController.DestroyParticles();
        SetScale(1);
        Node.Rotation = 0;
        LiftedItemShadow.Alpha = 0;
    }

    protected void UpdateDebugText()
    {
        if (DebugOptions.Current.ShowDebugLayers)
            Parts.Show<ItemDebugTextView>();
        else
            Parts.Hide<ItemDebugTextView>();
    }

    protected void UpdateJelly()
    {
        if (Entity.IsInJellyButNotInBox())
            Parts.Show<ItemJellyView>();
        else
            Parts.Hide<ItemJellyView>();
    }

    protected void UpdateMaxLevelBadge()
    {
        // A boxed item has no badge even at the maximum level, and the board isn't asked about it.
        if (!Entity.IsBoxed && Board.ShouldShowMaxLevelBadge(this))
            Parts.Show<ItemMaxLevelBadgeView>();
        else
            Parts.Hide<ItemMaxLevelBadgeView>();
    }
}
