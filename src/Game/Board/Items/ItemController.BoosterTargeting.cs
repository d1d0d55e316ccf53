namespace RibbonRoom;

// Shows whether the booster that the player has chosen can be used on the item.
public partial class ItemController
{
    /// <summary>Tints the item while the player chooses the target of a booster that cannot be used on it.</summary>
    public void OnBoosterTargetingChanged(BoardEvents.BoosterTargetingChanged e)
    {
        var coordinate = Entity.BoardIndex;
        var isPossibleTarget = e.IsChoosingTarget && e.TargetPositions?.Exists(position => position.Index == coordinate) == true;
        Log.RunAndLogErrors(() => ShowBoosterTargeting(e, isShownAsUsable: !e.IsChoosingTarget || isPossibleTarget));

        var willBoardResetInteraction = e.WasBoosterUsed;
        if (e.IsChoosingTarget)
        {
            PointerInput.SetInteractionStatus(
                isPossibleTarget ? ItemPointerInput.InteractionStatus.CLICKABLE : ItemPointerInput.InteractionStatus.NONCLICKABLE
            );
        }
        else if (!willBoardResetInteraction)
            PointerInput.SetInteractionStatus(ItemPointerInput.InteractionStatus.ACTIVE);
    }

    private void ShowBoosterTargeting(BoardEvents.BoosterTargetingChanged e, bool isShownAsUsable)
    {
        ItemEffectsController.SetMaxLevelShineActive(!e.IsChoosingTarget);
        Bubble.PauseCountdownWhileBoosterTargeting(e.IsChoosingTarget);
        ItemRuntimeData.IsBoosterTargetingActive = e.IsChoosingTarget;
        ItemRuntimeData.TargetingBooster = e.BoosterButton?.BoosterData;
        if (e.IsChoosingTarget)
        {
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
        if (!isAnimated && Parts.Find<ItemOpenedChestRaysView>() != null)
            Parts.ShowOnIcon<ItemOpenedChestImageView>().ShowWhetherUsable(isUsable);
        else
            Parts.Hide<ItemOpenedChestImageView>();
    }

    private void ShowBoosterNotUsableWarning()
    {
        if (!ItemRuntimeData.IsBoosterTargetingActive || ItemRuntimeData.TargetingBooster is not { } booster)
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
