namespace VevazAzovaz.Board;

/// <summary>Brings a booster to its target and has the board apply it. It is spent when it hits, not before.</summary>
public sealed class BoosterAnimationController : Component
{
    public BoardController BoardController => Node.GetInParents<BoardController>()!;

    public void Play(BoosterItemController booster, ItemController target) => Run(booster, target).Forget();

    private async Task Run(BoosterItemController booster, ItemController target)
    {
        var (tool, entity, place) = (booster.Tool, target.Entity, target.Node.WorldPosition);
        try
        {
            booster.BoosterItemImage.Node.SetScale(0);
            await tool.FlyTo(place);
            await tool.Strike();

            // A bubble may have burst, or a wait ended, while the tool was on its way.
            if (
                target.IsOnBoard
                && target.Entity == entity
                && booster.GetTargets(out _)?.Exists(at => at.Index == entity.BoardIndex) == true
            )
            {
                EventBus<BoardEvent.BoosterUsed>.Raise(new(booster, target.Data, false));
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
