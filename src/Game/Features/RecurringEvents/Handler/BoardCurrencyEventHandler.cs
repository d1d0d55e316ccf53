namespace VevazAzovaz.RecurringEvents;

/// <summary>
/// An event whose points lie on the board: finished tasks bring things of a set of its own, merging makes them worth more, and a double tap
/// cashes them in.
/// </summary>
public abstract class BoardCurrencyEventHandler<T>(BoardEntity boardEntity, RecurringEventConfig<T> config)
    : RecurringEventHandler<RecurringEventConfig<T>>(boardEntity, config),
        IBoardItemCurrencyHandler,
        IBoardItemAnimationHandler,
        IBoardItemHandler,
        IEventPointsOnBoardTaskHandler
    where T : RecurringEventAddressableBase
{
    private const string BoardClaim = "board_claim";

    public new T Content => Config.GetAddressable();

    public int GetCurrencySetID() => Content.CurrencySet;

    public BoardItemSetData GetCurrencySet() => Content.BoardItemDictionary[Content.CurrencySet];

    public int GetCurrencyProgressPerLevel(int level) => ModelData.GetCurrencyReward(level);

    public string GetCurrencyControllerPrefab() => Content.CurrencyController;

    public SerializableDictionary<int, BoardItemSetData> GetBoardItemDictionary() => Content.BoardItemDictionary;

    public List<BoardItemData> GetBoardItemSetItems(int setID) => Content.BoardItemDictionary.GetValueOrDefault(setID)?.Items ?? [];

    public void AddItemsToItemCollection() => AddCurrencyItemCollectionElements(GetCurrencySet());

    public void CurrencyClicked(ItemRuntimeData itemRuntimeData) =>
        AddPoints(GetCurrencyProgressPerLevel(itemRuntimeData.ItemEntity.Level));

    public override void OnBoardTaskDoneClicked(BoardTaskItem boardTaskItem)
    {
        if (!IsActive || boardTaskItem.FeatureExtraTaskInfo?.TryGetTaskInfoItemPoint(ID, out var points) != true)
            return;
        AddBoardItemCurrencyToActiveRewards(GetCurrencySetID(), points);
        SendEventTaskRewardSpawnEvent(boardTaskItem, GetCurrencySetID(), points);
    }

    public Sprite? GetBoardTaskEventSprite() => GetCurrencySet().Items[0].Image;

    /// <summary>The things land among the won items.</summary>
    public Node? GetAnimationTarget() => MasterController.Instance.MasterAnimationController.AnimationEndTargets.GameplayActiveRewards;

    public Action OnAnimationCompleted(AnimatedCollectableController animatedCollectableController) =>
        () => EventBusRaiser.RewardAnimationStatusChange(false, false, false, false);

    /// <summary>What still lies around counts, and every step that it covers is paid.</summary>
    public override void OnTimeoutFinish()
    {
        ConvertLeftovers();
        CalculateClaimableRewardsOnFinish();
        ShowGenericClaimRewardsPopup();
    }

    /// <summary>The last step's show, and the farewell when its rewards have landed.</summary>
    public override void OnMaxReachedFinish()
    {
        // After a crash the step may have been paid already.
        if (IsAllRewardsClaimed())
        {
            OnTimeoutFinish();
            return;
        }
        EnqueueGenericPopup(false, false);
        ClaimCurrentStep();
        ConvertLeftovers();
    }

    /// <summary>Takes the event's things away. Its progress stays, should it be switched on again.</summary>
    public override void Disable()
    {
        Config.LoadAddressable(GetAddressableLabel());
        foreach (var (setID, _) in Config.GetBaseAddressable()?.BoardItemDictionary ?? [])
            boardEntity.RemoveFromGame(setID);
    }

    protected override void FinishInitialize()
    {
        AddEventPointsToActiveTasks();
        AddItemsToItemCollection();
    }

    protected override void StartEventInner() => AddEventPointsToActiveTasks();

    protected override void FinishEventOnUpdateTick(FeatureEndType featureEndType) => RemoveEventPointsFromActiveTasks();

    private void ConvertLeftovers() => AddPoints(ConvertCurrenciesToPoints(GetCurrencySetID()));

    private void AddPoints(int points)
    {
        ChangeProgress(points);
        SendFeatureCurrencyGetEvent(points, BoardClaim);
    }
}
