namespace RibbonRoom;

/// <summary>What every item shows on its cell: its picture or its box, its jelly, and the badge of the highest level.</summary>
public sealed class ItemAppearance(ItemControllerBase item)
{
    public void ShowPicture()
    {
        item.ItemIcon.Initialize(item);
        item.ItemIcon.SetSprite(item.Data.Image);
        item.ItemIcon.SetShown(!item.Entity.IsBoxed);
        item.ItemIcon.ResetPositionAndScale(item.DefaultScale);
        UpdateDebugText();
    }

    public void ShowJellyAndBox()
    {
        UpdateJelly();
        item.Sorting.UpdateCellFrame();
        if (item.Entity.IsBoxed)
            item.Parts.Show<ItemBoxView>();
    }

    /// <summary>Shows what was in the box.</summary>
    public void ShowWithoutBox()
    {
        item.ItemIcon.SetShown(true);
        UpdateJelly();
        UpdateMaxLevelBadge();
        item.Parts.Hide<ItemBoxView>();
    }

    public void UpdateMaxLevelBadge()
    {
        if (!item.Entity.IsBoxed && item.Board.ShouldShowMaxLevelBadge(item))
            item.Parts.Show<ItemMaxLevelBadgeView>();
        else
            item.Parts.Hide<ItemMaxLevelBadgeView>();
    }

    public void UpdateDebugText()
    {
        if (DebugOptions.Current.ShowDebugLayers)
            item.Parts.Show<ItemDebugTextView>();
        else
            item.Parts.Hide<ItemDebugTextView>();
    }

    /// <summary>Removes all parts and effects, and resets the scale and rotation, because the object is reused for another item.</summary>
    public void Reset()
    {
        item.Parts.HideAll();
        item.ItemEffectsController.DestroyParticles();
        item.SetScale(1);
        item.Node.Rotation = 0;
        item.LiftedItemShadow.Alpha = 0;
    }

    private void UpdateJelly()
    {
        if (item.Entity.IsInJellyButNotInBox())
            item.Parts.Show<ItemJellyView>();
        else
            item.Parts.Hide<ItemJellyView>();
    }
}
