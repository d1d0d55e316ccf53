namespace RibbonRoom;

public partial class TaskStripController
{
    private RewardsAreaAndMakeoverIcon? _mainBoardRewardsArea;
    private RewardsAreaController? _eventRewardsArea;

    public RewardsAreaController? RewardsAreaController => _mainBoardRewardsArea?.RewardsAreaController ?? _eventRewardsArea;

    /// <summary>Makes room for the rewards area on the task strip before the reward items of a task fly to it.</summary>
    public void ReserveSpaceForTaskRewards(CustomerTask task)
    {
        if (_boardData?.IsEventBoard() == false && HasItemsForRewardsArea(task))
            ReserveSpaceForRewardsArea();
    }

    /// <summary>Makes room for the rewards area on the task strip, because an item is flying to it.</summary>
    public void ReserveSpaceForRewardsArea()
    {
        if (RewardsAreaController is not { TakesSpaceOnStrip: false })
            return;
        RewardsAreaController.ReserveSpaceForNewItem();
        AnimateLayoutChange(UpdateLayout);
    }

    /// <summary>Moves the other cards into the gap that a completed card leaves.</summary>
    public async Task CloseGapOfCompletedCard(TaskCardController completedCard)
    {
        var cards = GetTaskCards();
        if (!cards.Contains(completedCard))
            return;
        completedCard.SetCardVisible(false);
        _mainBoardRewardsArea?.UpdateMakeoverIcon();
        bool mustOtherCardsMove = completedCard != cards[^1];
        if (mustOtherCardsMove)
        {
            // The completed card stays at the end of the strip until the other cards have moved. Otherwise the strip would jump if it is
            // scrolled to the right end.
            float slideSeconds = MoveCardToEndAndGetSlideSeconds(completedCard, cards);
            await Async.Delay(slideSeconds, DestroyToken);
        }
        RemoveCard(completedCard);
        AnimateLayoutChange(UpdateLayout);
    }

    /// <returns>The seconds until the other cards have moved into the gap.</returns>
    private float MoveCardToEndAndGetSlideSeconds(TaskCardController card, List<TaskCardController> allCards)
    {
        RemoveEntryFromList(card);
        card.SortOrderWithinType = allCards.Max(other => other.SortOrderWithinType);
        var slide = AnimationPreset.GetByName("TaskSlide");
        AddEntry(card, slide);
        return slide.GetDurationSecondsOfLastPlayback();
    }

    private void CreateRewardsArea(BoardEvents.BoardInitialized e)
    {
        if (!e.BoardData.IsEventBoard())
        {
            _mainBoardRewardsArea = CreateEntry<RewardsAreaAndMakeoverIcon>("RewardsAreaDouble", TaskStripEntryType.RewardArea);
            AddEntry(_mainBoardRewardsArea);
            _mainBoardRewardsArea.Initialize(e.PlayerSave, e.BoardData);
        }
        else if (e.BoardData.ShowRewardsController)
        {
            _eventRewardsArea = CreateEntry<RewardsAreaController>("RewardsArea", TaskStripEntryType.RewardArea);
            AddEntry(_eventRewardsArea);
            _eventRewardsArea.Initialize(e.PlayerSave, e.BoardData, e.EventEntity, mainBoardRewardsArea: null);
        }
    }

    private static bool HasItemsForRewardsArea(CustomerTask task) =>
        task.ExtraItems is { Count: > 0 }
        || FeaturesUsedByTasks
            .GetFeatureHandlers<IFeatureWithItemSets>()
            .Exists(handler => task.HasEventPoints(handler.ID) && handler.AddsItemsToTaskRewards());
}
