namespace RibbonRoom;

/// <summary>Uses boosters, which are tools such as scissors, on the board's items.</summary>
public sealed class BoosterActions(
    BoardSession session,
    BoardGrid grid,
    BoardTutorial tutorial,
    ItemSelection selection,
    ItemPlacer placer,
    MergeParticleController mergeEffects,
    BoosterAnimationController animations
)
{
    private InputBlock? _boosterInputBlock;

    private BoosterEffects BoosterEffects => new(session.BoardData);

    public void UseBooster(BoosterButton button, BoosterEntity entity, ItemController target)
    {
        // During a tutorial, all input is blocked until the booster has hit the item.
        if (tutorial.ActiveStep != null)
            InputBlocker.Block(ref _boosterInputBlock, animations.BoardController);
        var booster = button.BoosterData;
        var canBeUsed = target.IsOnBoard && (booster is not SplitItemBoosterData || CanSplitItem(target));
        if (!canBeUsed)
        {
            CancelBoosterUseAndUnblockInput();
            return;
        }

        var isFreeUse = !session.IsEventBoard && !tutorial.IsStepDone(booster.TargetTutorialStep);
        if (isFreeUse)
            AddBoosterForFreeUse(entity);
        tutorial.NotifyThatStepIsDone(booster.TargetTutorialStep);
        Log.RunAndLogErrors(() => selection.SelectPosition(target.GetBoardPosition()));

        BoosterTargetPopup.ClosePopup();
        animations.QueueBoosterAnimation(button, target);
    }

    /// <summary>Ends the use of a booster without an animation.</summary>
    public void CancelBoosterUseAndUnblockInput()
    {
        BoosterTargetPopup.ClosePopup();
        EndBoosterUse();
    }

    /// <summary>Adds one booster, so that this use is free: the added booster is spent when the tool hits the item.</summary>
    private static void AddBoosterForFreeUse(BoosterEntity entity) => entity.BoosterCount++;

    public void EndBoosterUse() => _boosterInputBlock?.Dispose();

    private bool CanSplitItem(ItemController item) => BoosterEffects.CanSplit(item.Entity, grid.GetFreePositions().Count());

    /// <summary>Replaces the saved item with the next level of its set.</summary>
    /// <returns>Shows the change. Null if nothing was changed.</returns>
    public Action? UpgradeItemWithWand(ItemController item)
    {
        var position = item.GetBoardPosition();
        if (!BoosterEffects.TryRaiseLevel(position.SavedPosition))
            return null;
        return () =>
        {
            placer.RemoveItemView(position);
            if (placer.ShowSavedItem(position, ItemOrigin.Upgraded) is { } upgradedItem)
                Log.RunAndLogErrors(() => mergeEffects.PlayMergeBurst(upgradedItem));
            session.SavePlayerData();
        };
    }

    /// <summary>Replaces the saved item with several items of the level below.</summary>
    /// <returns>Shows the change. Null if nothing was changed.</returns>
    public Action? SplitItemWithScissors(ItemController item)
    {
        var position = item.GetBoardPosition();
        var freePositions = grid.GetFreePositionsNearestFirst(position.Coordinate).ConvertAll(free => free.SavedPosition);
        if (BoosterEffects.Split(position.SavedPosition, freePositions) is not { } pieces)
            return null;
        return () =>
        {
            placer.RemoveItemView(position);
            foreach (var piece in pieces)
                placer.ShowSavedItem(grid.GetBoardPosition(piece.Index)!, ItemOrigin.CutOff, position.Cell.Node);
            session.SavePlayerData();
        };
    }
}
