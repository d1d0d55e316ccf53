/*
 * Adapts an item's look while the player picks a target for a booster, and explains a wrong pick.
 * OnBoosterTargetingChanged derives from the event whether the item is usable, stores the
 * targeting flag and the booster in ItemRuntimeData, and restyles the icon, the parts and the
 * chest view. ShowBoosterNotUsableWarning reads that stored state later, so it stays silent unless
 * targeting is active.
 */
namespace RibbonRoom;

// Shows whether the booster that the player has chosen can be used on the item.
public partial class ItemController
{
    /// <summary>Tints the item while the player chooses the target of a booster that cannot be used on it.</summary>
    public void OnBoosterTargetingChanged(BoardEvents.BoosterTargetingChanged e)
    {
        var coordinate = Entity.BoardIndex;
        // If the event has no position list, the comparison with true turns null into false, so
        // the item counts as unusable.
        var isPossibleTarget = e.IsChoosingTarget && e.TargetPositions?.Exists(position => position.Index == coordinate) == true;
        var isShownAsUsable = !e.IsChoosingTarget || isPossibleTarget;
        ItemEffectsController.SetMaxLevelShineActive(!e.IsChoosingTarget);
        Bubble.PauseCountdownWhileBoosterTargeting(e.IsChoosingTarget);
        ItemRuntimeData.IsBoosterTargetingActive = e.IsChoosingTarget;
        ItemRuntimeData.TargetingBooster = e.BoosterButton?.BoosterData;
        if (e.IsChoosingTarget)
        {
            // Animations are finished before the scale is set, or a running one could overwrite
            // it.
            Animations.FinishAll();
            ItemIcon.SetScale(DefaultScale);
        }
        ShowWhetherUsable(isShownAsUsable);
        UpdateOpenedChestView(isAnimated: !e.IsChoosingTarget, isShownAsUsable);
    }

    private void ShowWhetherUsable(bool isUsable)
    {
        ItemIcon.ShowWhetherUsable(isUsable);
        Parts.ShowWhetherUsable(isUsable);
    }

    private void UpdateOpenedChestView(bool isAnimated, bool isUsable)
    {
        Parts.Find<ItemOpenedChestRaysView>()?.SetShown(isAnimated);
        // The plain image stands in for the rays while a target is being chosen. An item without a
        // rays view gets no image.
        if (!isAnimated && Parts.Find<ItemOpenedChestRaysView>() != null)
            Parts.ShowOnIcon<ItemOpenedChestImageView>().ShowWhetherUsable(isUsable);
        else
            Parts.Hide<ItemOpenedChestImageView>();
    }

    private void ShowBoosterNotUsableWarning()
    {
        if (!ItemRuntimeData.IsBoosterTargetingActive || ItemRuntimeData.TargetingBooster is not { } booster)
            return;
        // The tutorial also blocks items on which the booster could be used.
        if (Board.Tutorial.ActiveStep != null)
            return;
        var options = WarningText.Options.Default;
        var text = booster.GetNotUsableWarning();
        if (booster is PopBubbleBoosterData && Entity.IsSpecialTaskItem(Board.BoardData))
        {
            text = booster.GetNotUsableWarning(PopBubbleBoosterData.SpecialTaskWarningTextKeySuffix);
            options.WrapsText = true;
            options.Size = options.Size with { X = 400 };
        }
        Board.WarningTextPresenter.ShowWithOptions(Node.WorldPosition, text, options);
    }
}
