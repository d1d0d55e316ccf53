using static RibbonRoom.TutorialStepId;

namespace RibbonRoom;

// One topic, then a customer or two, then the next. What a lesson is about can be used meanwhile.
public sealed partial class TutorialController
{
    private const long NewPlayerPeriodMs = 16 * 60 * 60 * 1000L,
        PauseBetweenTopicsMs = 5 * 60 * 1000L;

    private int CompletedTaskCount => BoardEntity.BoardTask.TotalCompletedTaskCount;

    /// <summary>Whether that step, which may not be scripted at all, would have to wait for its turn.</summary>
    public bool MustStepWait(TutorialStepId stepId)
    {
        var step = FindStep(stepId);
        if (step == null)
            return false;
        var isDismissed = _dismissedTopics.Contains(GetTopicOrStepId(step));
        return isDismissed || !CanStartTopic(step.Topic);
    }

    /// <summary>
    /// Whether the player has had time to use what she was last told about. On the first day, when everything is new, a customer is
    /// enough. Whoever was cut off in the middle of a topic goes on with it at once.
    /// </summary>
    public bool CanStartTopic(TutorialStepId topic)
    {
        var lastTopic = BoardEntity.LastLesson;
        if (topic == None || lastTopic == null || lastTopic.Topic == (int)topic || IsNeededToContinue(topic))
            return true;
        var hasServedCustomerSince = CompletedTaskCount != lastTopic.CustomersServed;
        if (!hasServedCustomerSince)
            return false;
        var now = DateUtils.GetCurrentMilliseconds();
        var isNewPlayer = now - ConfigClient.GetInstallTimeMs() < NewPlayerPeriodMs;
        return isNewPlayer || Math.Abs(now - lastTopic.EndedAt) >= PauseBetweenTopicsMs;
    }

    /// <summary>Whether she may be waiting for this lesson to serve a customer, so that it cannot wait for one.</summary>
    private bool IsNeededToContinue(TutorialStepId topic) =>
        topic switch
        {
            EmptySpawner or StoreItem => true,
            // Who has just been shown the bag uses that first.
            RemoveItem => BoardEntity.LastLesson?.Topic != (int)StoreItem || BoardEntity.Inventory.IsFull(),
            TakeFirstBox or BathroomBox or GardenBox or CoffeeBox or SewingThread or GetToken or OpenBagForArchive or LaterBox =>
                IsNoTaskAchievable(),
            _ => false,
        };

    /// <summary>Whether each customer wants something that no spawner on the board gives or helps to build.</summary>
    private bool IsNoTaskAchievable()
    {
        var availableChains = FindChainsOfSpawnersOnBoard();
        foreach (var task in BoardEntity.BoardTask.ActiveTasks)
        {
            if (task.BoardTaskType == BoardTaskType.Special)
                continue;
            var isAchievable = task.FindMissingItems(BoardEntity).TrueForAll(missingItem => IsAvailable(missingItem[0]));
            if (isAchievable)
                return false;
        }
        return true;

        bool IsAvailable(int setID)
        {
            var chain = CurrentGame.ItemChains.FindChainOfItemSet(setID);
            return chain == null || availableChains.Contains(chain);
        }
    }

    private HashSet<ItemChainModel?> FindChainsOfSpawnersOnBoard()
    {
        HashSet<ItemChainModel?> chains = [];
        foreach (var item in BoardController.Items)
        {
            if (!item.IsSpawner() || item.Data is BoardItemChestSpawner || item.Entity.IsInactiveItem())
                continue;
            var spawnedItems = item.Data.GetSpawnedItems();
            if (spawnedItems == null)
                continue;
            chains.Add(CurrentGame.ItemChains.FindChainOfItemSet(item.Entity.SetID));
            foreach (var spawnedItem in spawnedItems)
                chains.Add(CurrentGame.ItemChains.FindChainOfItemSet(spawnedItem.itemData?.SetID ?? 0));
        }
        return chains;
    }

    /// <summary>Speaks of that topic now: the pause begins when the last word of it has been said.</summary>
    public void SaveLastTopic(TutorialStepId topic)
    {
        if (topic != None)
            BoardEntity.LastLesson = new()
            {
                Topic = (int)topic,
                EndedAt = DateUtils.GetCurrentMilliseconds(),
                CustomersServed = CompletedTaskCount,
            };
    }

    private TutorialStepId GetSequenceOrStepTopic(TutorialStepBase step) =>
        TutorialSequence.IsNextStep(step.Config.Index) ? TutorialSequence.Topic : step.Topic;
}
