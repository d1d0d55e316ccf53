namespace RibbonRoom;

/// <summary>Brings a booster to its target and has the board apply it. It is spent when it hits, not before.</summary>
public sealed class BoosterAnimationController : Component
{
    public BoardController BoardController => Node.GetInParents<BoardController>()!;

    public void Play(BoosterItemController booster, ItemController target)
    {
        booster.Tool.Underway++;
        booster.Tool.Work = Run(booster, target, booster.Tool.Work);
        booster.Tool.Work.Forget();
    }

    private async Task Run(BoosterItemController booster, ItemController target, Task before)
    {
        using var show = ScreenInput.Show(this);
        var (tool, entity, place) = (booster.Tool, target.Entity, target.Node.WorldPosition);
        await before;
        try
        {
            booster.BoosterItemImage.Node.SetScale(0);
            await tool.FlyTo(place);
            await tool.Strike();

            // A bubble may have burst, a wait ended, or the player moved things, while the tool was on its way.
            tool.Underway--;
            if (
                target.IsOnBoard
                && target.Movable.MoveStatus != DraggableItem.Status.DRAGGING
                && target.Entity == entity
                && booster.GetTargets(out _)?.Exists(at => at.Index == entity.BoardIndex) == true
            )
            {
                EventBus<BoardEvent.BoosterUsed>.Raise(new(booster, target.Data));
                if (tool.HitEffect is { } effect)
                    Effects.Play(effect, place, Node);
                booster.BoosterItemData.Apply(BoardController, target);
            }
            await tool.Finish();
        }
        catch (Exception failure) when (failure is not OperationCanceledException)
        {
            Log.Exception(failure);
        }
        tool.Node.SetActive(false);
        _ = AnimationLoop.Named(tool.Returns ? "Arrive" : "PopIn").StartAnim(booster.BoosterItemImage.Node);
        EventBus<BoardEvent.BoosterAnimationCompleted>.Raise(new());
    }
}
