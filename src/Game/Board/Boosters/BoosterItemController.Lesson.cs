namespace RibbonRoom;

// A booster's lesson opens when the board holds something to use it on. Its button waits for its level only: who tries it alone has her
// first use free as well, and is spared the lesson.
public partial class BoosterItemController : IEventReceiver<BoardEvent.MergeStart>
{
    private const int GroupA = 0,
        WandLessonXP = 57;
    private const TutorialIndex GroupAGateStep = TutorialIndex.ChestEmptied;
    private const float LessonOpeningSeconds = 1;

    private bool _levelUpPopupActive;

    /// <summary>The lesson would give her one.</summary>
    private bool IsFirstUseFree =>
        BoosterEntity is { IsUnlocked: true, BoosterCount: < 1 }
        && !BoardController.IsEventBoard
        && !BoardController.IsStepDone(BoosterItemData.TargetStep);

    private bool IsFrozen =>
        _levelUpPopupActive || ActiveIndex is TutorialIndex.Scissors or TutorialIndex.Wand or TutorialIndex.Charger or TutorialIndex.Dart;

    /// <summary>The merge that makes the first thing worth cutting opens the lesson; no further drag may begin before it.</summary>
    public void OnEvent(BoardEvent.MergeStart e)
    {
        if (
            BoosterEntity is { IsUnlocked: true }
            && !IsFrozen
            && !BoardController.IsLevelUp
            && ActiveTutorialStepConfig == null
            && BoosterItemData is SplitBoosterData scissors
            && scissors.IsItemDataSplittable(_boardData, e.SpawnedItem)
            && IsLessonDue(null)
        )
            TutorialController.Hold(LessonOpeningSeconds);
    }

    private bool IsLessonDue(ItemController? spawn)
    {
        var board = BoardController;
        if (board.IsEventBoard || (board.IsStepDone(BoosterItemData.ButtonStep) && board.IsStepDone(BoosterItemData.TargetStep)))
            return false;
        if (!CurrentGame.IsBoardShown || GetTargets(out _) is not [_, ..] || TutorialController.MustWait(BoosterItemData.ButtonStep))
            return false;
        if (BalanceConfig.GetBalanceGroup() == GroupA && !board.IsStepDone(GroupAGateStep))
            return false;
        return BoosterItemData switch
        {
            LevelBoosterData => _boardEntity.User.TotalXP >= WandLessonXP
                && spawn?.Entity is { } item
                && !item.IsInactiveItem()
                && !_boardData.DiscoveryBoxIdList.Contains(item.SetID),
            SpawnerSkipBoosterData charger => charger.IsValidForTutorial(_boardEntity, _boardData),
            BubbleBoosterData => spawn?.Entity.IsBubbled == true,
            _ => true,
        };
    }

    private void StartLesson(ItemController? spawn)
    {
        var step = BoosterItemData.ButtonStep;
        if (BoosterItemData is LevelBoosterData)
            _boardEntity.RemoveFromCompletedTutorials(step);
        Lessons.Start(step, spawn);
    }
}
