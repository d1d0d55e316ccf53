namespace RibbonRoom;

/// <summary>
/// Starts the tutorial of a booster when the board contains an item on which the booster can be used. If the player uses the booster before
/// that, this use is also free, and the tutorial is skipped.
/// </summary>
public sealed class BoosterTutorial(BoosterData boosterData, BoosterEntity? booster, BoardController board)
{
    private const int BalanceTestGroupA = 0,
        MinTotalXpForWandTutorial = 57;
    private const TutorialStepId RequiredTutorialStepInBalanceTestGroupA = TutorialStepId.ChestEmptied;

    /// <summary>True if the player has no boosters left and has not yet had the free use that the tutorial grants.</summary>
    public bool IsFirstUseFree =>
        booster is { IsUnlocked: true, BoosterCount: < 1 }
        && !board.IsEventBoard
        && !board.Tutorial.IsStepDone(boosterData.TargetTutorialStep);

    /// <param name="exampleItem">An item on which the tutorial could show the booster.</param>
    public bool IsDue(ItemController? exampleItem)
    {
        var buttonStep = boosterData.ButtonTutorialStep;
        if (booster is not { IsUnlocked: true } || board.IsEventBoard || !CurrentGame.IsBoardShown)
            return false;
        if (board.Tutorial.IsStepDone(buttonStep) && board.Tutorial.IsStepDone(boosterData.TargetTutorialStep))
            return false;
        var canBeUsedNow = boosterData.FindTargetPositions(board.SavedBoard, board.BoardData, out _) is { Count: > 0 };
        if (!canBeUsedNow || board.Tutorial.IsStepPostponed(buttonStep))
            return false;
        if (
            BalanceConfig.GetBalanceTestGroupNumber() == BalanceTestGroupA
            && !board.Tutorial.IsStepDone(RequiredTutorialStepInBalanceTestGroupA)
        )
            return false;
        return CanDemonstrateBooster(exampleItem?.Entity);
    }

    public void Start(ItemController? exampleItem)
    {
        if (boosterData is RaiseLevelBoosterData)
            board.PlayerSave.ResetTutorialStep(boosterData.ButtonTutorialStep);
        board.Tutorial.RequestStep(boosterData.ButtonTutorialStep, exampleItem);
    }

    private bool CanDemonstrateBooster(ItemEntity? exampleItem) =>
        boosterData switch
        {
            RaiseLevelBoosterData => board.PlayerSave.User.TotalXP >= MinTotalXpForWandTutorial && CanDemonstrateWandOnItem(exampleItem),
            SkipChargingBoosterData charger => charger.HasTutorialTarget(board.PlayerSave, board.BoardData),
            PopBubbleBoosterData => exampleItem?.IsBubbled == true,
            _ => true,
        };

    private bool CanDemonstrateWandOnItem(ItemEntity? item) =>
        item != null && !item.IsInJellyOrBubbleOrBox() && !board.BoardData.DiscoveryBoxIdList.Contains(item.SetID);
}
