namespace RibbonRoom;

/// <summary>Animates a booster to its target and lets the board apply it. The booster is only spent when it hits the target.</summary>
public sealed class BoosterAnimationController : Component
{
    public BoardController BoardController => Node.GetComponentInParents<BoardController>()!;

    public void StartBoosterAnimation(BoosterButton booster, ItemController target)
    {
        booster.BoosterTool.UnfinishedUseCount++;
        booster.BoosterTool.AnimationTask = AnimateAndUseBooster(booster, target, booster.BoosterTool.AnimationTask);
        booster.BoosterTool.AnimationTask.FireAndForget();
    }

    private async Task AnimateAndUseBooster(BoosterButton booster, ItemController target, Task previousAnimation)
    {
        using var automaticActionBlock = ScreenInput.BlockAutomaticActions(this);
        var tool = booster.BoosterTool;
        var targetEntity = target.Entity;
        var targetPosition = target.Node.WorldPosition;
        await previousAnimation;
        try
        {
            booster.BoosterItemImage.Node.SetScale(0);
            await tool.FlyTo(targetPosition);
            await tool.PlayAnimationUntilHit();
            tool.UnfinishedUseCount--;
            if (CanStillUseBoosterOn(booster, target, targetEntity))
            {
                EventBus<BoardEvents.BoosterUsed>.Raise(new(booster, target.Data));
                if (tool.HitEffect != null)
                    VisualEffects.Play(tool.HitEffect, targetPosition, Node);
                booster.BoosterData.ApplyToItem(BoardController, target);
            }
            await tool.FinishAnimationAndReturn();
        }
        catch (Exception failure) when (failure is not OperationCanceledException)
        {
            Log.Exception(failure);
        }
        tool.Node.SetActive(false);
        _ = AnimationLoop.GetByName(tool.ReturnsToButton ? "Arrive" : "PopIn").StartAnimation(booster.BoosterItemImage.Node);
        EventBus<BoardEvents.BoosterAnimationCompleted>.Raise(new());
    }

    /// <summary>Returns false if, during the booster's flight, the item was moved, left the board or no longer needs the booster.</summary>
    private static bool CanStillUseBoosterOn(BoosterButton booster, ItemController target, ItemEntity targetEntity)
    {
        if (!target.IsOnBoard || target.Entity != targetEntity)
            return false;
        if (target.DraggableItem.CurrentDragStatus == DraggableItem.DragStatus.DRAGGING)
            return false;
        var validPositions = booster.FindTargetPositions(out _);
        return validPositions?.Exists(position => position.Index == targetEntity.BoardIndex) == true;
    }
}
