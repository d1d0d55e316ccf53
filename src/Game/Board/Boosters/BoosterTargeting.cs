namespace RibbonRoom;

/// <summary>
/// Shows on the board on which items the chosen booster can be used. Until the player has chosen one of them, nothing else can be done with
/// the items.
/// </summary>
public sealed class BoosterTargeting(BoardGrid grid, ItemSelection selection, ItemInputBlocks itemInputBlocks, Component board)
{
    private IDisposable? _itemInputBlock;

    public void Update(BoardEvents.BoosterTargetingChanged e)
    {
        selection.SelectedPosition?.Cell.SetSelectionFrameShown(!e.IsChoosingTarget && selection.SelectedPosition.Item != null);
        if (e.IsChoosingTarget)
            itemInputBlocks.Block(ref _itemInputBlock, board, item => IsTarget(item) ? AllowedItemInput.Select : AllowedItemInput.Nothing);
        else
            _itemInputBlock?.Dispose();
        foreach (var item in grid.Items)
            Log.RunAndLogErrors(() => ShowOnItem(item, e.IsChoosingTarget, isUsable: !e.IsChoosingTarget || IsTarget(item)));

        bool IsTarget(ItemControllerBase item) => e.TargetPositions?.Exists(position => position.Index == item.Entity.BoardIndex) == true;
    }

    /// <summary>Tints the item if the booster cannot be used on it.</summary>
    private static void ShowOnItem(ItemController item, bool isChoosingTarget, bool isUsable)
    {
        item.ItemEffectsController.SetMaxLevelShineActive(!isChoosingTarget);
        item.Bubble.PauseCountdownWhileBoosterTargeting(isChoosingTarget);
        if (isChoosingTarget)
        {
            item.Animations.FinishAll();
            item.ItemIcon.SetScale(item.DefaultScale);
        }
        item.ItemIcon.ShowWhetherUsable(isUsable);
        item.Parts.ShowWhetherUsable(isUsable);
        ShowOnOpenedChest(item.Parts, isChoosingTarget, isUsable);
    }

    /// <summary>The light rays of an opened chest are hidden during the choice.</summary>
    private static void ShowOnOpenedChest(ItemViewParts parts, bool isChoosingTarget, bool isUsable)
    {
        var rays = parts.Find<ItemOpenedChestRaysView>();
        rays?.SetShown(!isChoosingTarget);
        if (isChoosingTarget && rays != null)
            parts.ShowOnIcon<ItemOpenedChestImageView>().ShowWhetherUsable(isUsable);
        else
            parts.Hide<ItemOpenedChestImageView>();
    }
}
