namespace RibbonRoom;

// Starts the booster's tutorial when the board contains an item on which the booster can be used. If the player uses the booster before
// that, this use is also free, and the tutorial is skipped.
public partial class BoosterButton : IEventReceiver<BoardEvents.MergeAnimationStarted>
{
    private const int BalanceTestGroupA = 0,
        MinTotalXpForWandTutorial = 57;
    private const TutorialStepId RequiredTutorialStepInBalanceTestGroupA = TutorialStepId.ChestEmptied;
    private const float TutorialInputBlockSeconds = 1;

    /// <summary>True if the player has no boosters left and has not yet had the free use that the tutorial grants.</summary>
    private bool IsFirstUseFree =>
        BoosterEntity is { IsUnlocked: true, BoosterCount: < 1 }
        && !BoardController.IsEventBoard
        && !BoardController.Tutorial.IsStepDone(BoosterData.TargetTutorialStep);

    private bool IsUpdatePaused => _board.IsCurrentLevelCompleted() || TutorialController.ActiveStep is BoosterButtonTutorialStep;

    /// <summary>If the merge creates the first item that can be split, the input is blocked until the scissors tutorial starts.</summary>
    public void OnEvent(BoardEvents.MergeAnimationStarted e)
    {
        if (BoosterEntity is not { IsUnlocked: true } || BoosterData is not SplitItemBoosterData scissors)
            return;
        if (IsUpdatePaused || ActiveTutorialStepConfig != null)
            return;
        if (scissors.CanSplitItem(_boardData, e.MergedItemData) && IsTutorialDue(exampleItem: null))
            TutorialController.BlockInput(TutorialInputBlockSeconds);
    }

    private bool IsTutorialDue(ItemController? exampleItem)
    {
        var board = BoardController;
        var buttonStep = BoosterData.ButtonTutorialStep;
        if (board.IsEventBoard || !CurrentGame.IsBoardShown)
            return false;
        if (board.Tutorial.IsStepDone(buttonStep) && board.Tutorial.IsStepDone(BoosterData.TargetTutorialStep))
            return false;
        var canBeUsedNow = FindTargetPositions(out _) is { Count: > 0 };
        if (!canBeUsedNow || TutorialController.IsStepPostponed(buttonStep))
            return false;
        if (
            BalanceConfig.GetBalanceTestGroupNumber() == BalanceTestGroupA
            && !board.Tutorial.IsStepDone(RequiredTutorialStepInBalanceTestGroupA)
        )
            return false;
        return CanDemonstrateBooster(exampleItem?.Entity);
    }

    private bool CanDemonstrateBooster(ItemEntity? exampleItem) =>
        BoosterData switch
        {
            RaiseLevelBoosterData => _playerSave.User.TotalXP >= MinTotalXpForWandTutorial && CanDemonstrateWandOnItem(exampleItem),
            SkipChargingBoosterData charger => charger.HasTutorialTarget(_playerSave, _boardData),
            PopBubbleBoosterData => exampleItem?.IsBubbled == true,
            _ => true,
        };

    private bool CanDemonstrateWandOnItem(ItemEntity? item) =>
        item != null && !item.IsInJellyOrBubbleOrBox() && !_boardData.DiscoveryBoxIdList.Contains(item.SetID);

    private void StartTutorial(ItemController? exampleItem)
    {
        var step = BoosterData.ButtonTutorialStep;
        if (BoosterData is RaiseLevelBoosterData)
            _playerSave.ResetTutorialStep(step);
        Tutorials.RequestStep(step, exampleItem);
    }

    private static void GrantBoosterForFreeFirstUse(BoosterEntity booster) => booster.BoosterCount = 1;

    /// <summary>Updates the button and starts the booster's tutorial if it is due.</summary>
    /// <param name="item">An item on which the tutorial could show the booster.</param>
    private void UpdateUIAndStartTutorialIfDue(ItemController? item = null)
    {
        if (BoosterEntity is not { } booster || IsUpdatePaused)
            return;
        var isTutorialDue = booster.IsUnlocked && IsTutorialDue(item);
        if (isTutorialDue && ActiveTutorialStepConfig != null)
            return;
        if (isTutorialDue)
            StartTutorial(item);
        UpdateIconsAndBadges(booster, showsAsFree: isTutorialDue);
    }
}
