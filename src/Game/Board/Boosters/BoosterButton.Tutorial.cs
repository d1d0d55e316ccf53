namespace RibbonRoom;

// A booster's lesson opens when the board holds something to use it on. Its button waits for its level only: who tries it alone has her
// first use free as well, and is spared the lesson.
public partial class BoosterButton : IEventReceiver<BoardEvents.MergeStarted>
{
    private const int BalanceGroupA = 0,
        WandTutorialMinXP = 57;
    private const TutorialStepId BalanceGroupARequiredStep = TutorialStepId.ChestEmptied;
    private const float TutorialInputBlockSeconds = 1;

    private bool _isLevelUpPopupActive;

    /// <summary>The lesson would give her one.</summary>
    private bool IsFirstUseFree =>
        BoosterEntity is { IsUnlocked: true, BoosterCount: < 1 }
        && !BoardController.IsEventBoard
        && !BoardController.IsTutorialStepDone(BoosterItemData.TargetTutorialStep);

    private bool IsUpdatePaused =>
        _isLevelUpPopupActive
        || ActiveTutorialStepId is TutorialStepId.Scissors or TutorialStepId.Wand or TutorialStepId.Charger or TutorialStepId.Dart;

    /// <summary>The merge that makes the first thing worth cutting opens the lesson; no further drag may begin before it.</summary>
    public void OnEvent(BoardEvents.MergeStarted e)
    {
        if (BoosterEntity is not { IsUnlocked: true } || BoosterItemData is not SplitBoosterData scissors)
            return;
        if (IsUpdatePaused || BoardController.IsLevelUpPending || ActiveTutorialStepConfig != null)
            return;
        if (scissors.CanSplitItem(_boardData, e.MergedItemData) && IsTutorialDue(exampleItem: null))
            TutorialController.BlockInput(TutorialInputBlockSeconds);
    }

    private bool IsTutorialDue(ItemController? exampleItem)
    {
        var board = BoardController;
        var buttonStep = BoosterItemData.ButtonTutorialStep;
        if (board.IsEventBoard || !CurrentGame.IsBoardShown)
            return false;
        if (board.IsTutorialStepDone(buttonStep) && board.IsTutorialStepDone(BoosterItemData.TargetTutorialStep))
            return false;
        var targets = FindTargetPositions(out _);
        if (targets is not { Count: > 0 } || TutorialController.MustStepWait(buttonStep))
            return false;
        if (BalanceConfig.GetBalanceGroup() == BalanceGroupA && !board.IsTutorialStepDone(BalanceGroupARequiredStep))
            return false;
        return BoosterItemData switch
        {
            LevelBoosterData => _boardEntity.User.TotalXP >= WandTutorialMinXP && IsWandExample(exampleItem?.Entity),
            SpawnerSkipBoosterData charger => charger.HasTutorialTarget(_boardEntity, _boardData),
            BubbleBoosterData => exampleItem?.Entity.IsBubbled == true,
            _ => true,
        };
    }

    private bool IsWandExample(ItemEntity? item) =>
        item != null && !item.IsInactiveItem() && !_boardData.DiscoveryBoxIdList.Contains(item.SetID);

    private void StartTutorial(ItemController? exampleItem)
    {
        var step = BoosterItemData.ButtonTutorialStep;
        if (BoosterItemData is LevelBoosterData)
            _boardEntity.ResetTutorialStep(step);
        Lessons.RequestStep(step, exampleItem);
    }
}
