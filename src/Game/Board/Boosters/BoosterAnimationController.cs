namespace RibbonRoom;

/// <summary>Brings a booster to its target and has the board apply it. It is spent when it hits, not before.</summary>
public sealed class BoosterAnimationController : Component
{
    public BoardController BoardController => Node.GetComponentInParents<BoardController>()!;

    public void StartBoosterAnimation(BoosterButton booster, ItemController target)
    {
        booster.BoosterTool.PendingUseCount++;
        booster.BoosterTool.CurrentAnimation = AnimateAndApplyBooster(booster, target, booster.BoosterTool.CurrentAnimation);
        booster.BoosterTool.CurrentAnimation.FireAndForget();
    }

    private async Task AnimateAndApplyBooster(BoosterButton booster, ItemController target, Task previousAnimation)
    {
        using var show = ScreenInput.BlockAutomaticActions(this);
        var (tool, entity, place) = (booster.BoosterTool, target.Entity, target.Node.WorldPosition);
        await previousAnimation;
        try
        {
            booster.BoosterItemImage.Node.SetScale(0);
            await tool.FlyTo(place);
            await tool.PlayUntilHit();

            // A bubble may have burst, a wait ended, or the player moved things, while the tool was on its way.
            tool.PendingUseCount--;
            if (
                target.IsOnBoard
                && target.DraggableItem.CurrentDragStatus != DraggableItem.DragStatus.DRAGGING
                && target.Entity == entity
                && booster.FindTargetPositions(out _)?.Exists(at => at.Index == entity.BoardIndex) == true
            )
            {
                EventBus<BoardEvents.BoosterUsed>.Raise(new(booster, target.Data));
                if (tool.HitEffect is { } effect)
                    Effects.Play(effect, place, Node);
                booster.BoosterItemData.ApplyToItem(BoardController, target);
            }
            await tool.FinishAndReturn();
        }
        catch (Exception failure) when (failure is not OperationCanceledException)
        {
            Log.Exception(failure);
        }
        tool.Node.SetActive(false);
        _ = AnimationLoop.Named(tool.ReturnsToButton ? "Arrive" : "PopIn").StartAnimation(booster.BoosterItemImage.Node);
        EventBus<BoardEvents.BoosterAnimationCompleted>.Raise(new());
    }
}
