namespace RibbonRoom;

/// <summary>Animates the flight of a booster to an item. The booster is only spent when it hits the item.</summary>
public sealed class BoosterAnimationController : Component
{
    public BoardController BoardController => Node.GetComponentInParents<BoardController>()!;

    public void QueueBoosterAnimation(BoosterButton boosterButton, ItemController target)
    {
        boosterButton.BoosterTool.PendingUseCount++;
        boosterButton.BoosterTool.CurrentAnimation = AnimateAndUseBooster(
            boosterButton,
            target,
            boosterButton.BoosterTool.CurrentAnimation
        );
        boosterButton.BoosterTool.CurrentAnimation.FireAndForget();
    }

    private async Task AnimateAndUseBooster(BoosterButton boosterButton, ItemController target, Task previousAnimation)
    {
        using var automaticActionBlock = InputBlocker.BlockAutomaticActions(this);
        using var targetBlock = BoardController.ItemInputBlocks.BlockItem(target);
        // Splitting an item needs free cells, so auto spawners must not fill them before the item is split.
        using var autoSpawnerBlock =
            boosterButton.BoosterData is SplitItemBoosterData ? BoardController.SpawnerControl.BlockAutoSpawners() : null;
        var tool = boosterButton.BoosterTool;
        var targetEntity = target.Entity;
        var targetPosition = target.Node.WorldPosition;
        await previousAnimation;
        var isUsePending = true;
        try
        {
            boosterButton.BoosterItemImage.Node.SetScale(0);
            await tool.FlyTo(targetPosition);
            await tool.PlayAnimationUntilHit();
            isUsePending = false;
            tool.PendingUseCount--;
            if (CanStillUseBoosterOnTarget(boosterButton, target, targetEntity))
                SpendAndApplyBooster(boosterButton, target, targetPosition);
            await tool.FinishAnimationAndReturn();
        }
        catch (Exception failure) when (failure is not OperationCanceledException)
        {
            Log.Exception(failure);
            if (isUsePending)
                tool.PendingUseCount--;
        }
        // The next use of the tool waits for this method, so it must not throw.
        Log.RunAndLogErrors(() => tool.Node.SetActive(false));
        Log.RunAndLogErrors(() =>
            AnimationPreset.GetByName(tool.ReturnsToButton ? "Arrive" : "PopIn").StartAnimation(boosterButton.BoosterItemImage.Node)
        );
        BoardController.BoosterActions.EndBoosterUse();
    }

    private void SpendAndApplyBooster(BoosterButton boosterButton, ItemController target, Vector2 targetPosition)
    {
        var targetData = target.Data;
        var showChangedItem = CurrentGame.ChangeSaveOrRestore(() =>
        {
            boosterButton.BoosterEntity!.DecreaseBoosterCount();
            return boosterButton.BoosterData.ApplyToItem(BoardController, target);
        });
        Log.RunAndLogErrors(() => boosterButton.ShowAndReportUse(targetData));
        if (boosterButton.BoosterTool.HitEffect is { } hitEffect)
            Log.RunAndLogErrors(() => VisualEffects.Play(hitEffect, targetPosition, Node));
        showChangedItem?.Invoke();
    }

    /// <summary>Returns false if, during the booster's flight, the item was moved, left the board or no longer needs the booster.</summary>
    private static bool CanStillUseBoosterOnTarget(BoosterButton boosterButton, ItemController target, ItemEntity targetEntity)
    {
        if (!target.IsOnBoard || target.Entity != targetEntity)
            return false;
        if (target.PointerInput.CurrentDragStatus == ItemPointerInput.DragStatus.DRAGGING)
            return false;
        return boosterButton.CanBeUsedOn(targetEntity);
    }
}
