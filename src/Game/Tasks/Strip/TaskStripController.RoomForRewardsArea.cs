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
        Row.UpdatePlaces();
    }

    /// <summary>Shows the makeover icon if the player can afford a makeover and is not tapping.</summary>
    public void UpdateMakeoverIconIfCardsCanMove() => _mainBoardRewardsArea?.UpdateMakeoverIconIfCardsCanMove();

    private void CreateRewardsArea(BoardEvents.BoardInitialized e)
    {
        if (!e.BoardData.IsEventBoard())
        {
            _mainBoardRewardsArea = EntryFactory.Create<RewardsAreaAndMakeoverIcon>("RewardsAreaDouble", TaskStripEntryType.RewardArea);
            Row.Add(_mainBoardRewardsArea);
            _mainBoardRewardsArea.Initialize(e.PlayerSave, e.BoardData);
        }
        else if (e.BoardData.ShowRewardsController)
        {
            _eventRewardsArea = EntryFactory.Create<RewardsAreaController>("RewardsArea", TaskStripEntryType.RewardArea);
            Row.Add(_eventRewardsArea);
            _eventRewardsArea.Initialize(e.EventEntity!, e.BoardData, mainBoardRewardsArea: null);
        }
    }

    private static bool HasItemsForRewardsArea(CustomerTask task) =>
        task.ExtraItems is { Count: > 0 }
        || FeaturesUsedByTasks
            .GetFeatureHandlers<IFeatureWithItemSets>()
            .Exists(handler => task.HasEventPoints(handler.ID) && handler.AddsItemsToTaskRewards());
}
