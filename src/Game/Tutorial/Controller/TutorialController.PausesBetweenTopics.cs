using static RibbonRoom.TutorialStepId;

namespace RibbonRoom;

public sealed partial class TutorialController
{
    private const long NewPlayerPeriodAfterInstallMs = 16 * DateUtils.MsPerHour,
        MinPauseBetweenTopicsMs = 5 * DateUtils.MsPerMinute;

    private int CompletedCustomerTaskCount => PlayerSave.BoardTask.TotalCompletedTaskCount;

    /// <summary>
    /// True if the step exists but cannot open yet, because its topic was dismissed or must wait for the pause after the last topic.
    /// </summary>
    public bool IsStepPostponed(TutorialStepId stepId)
    {
        var step = FindStep(stepId);
        if (step == null)
            return false;
        var isDismissed = _mainStepsOfDismissedTopics.Contains(GetMainStepOfTopicOrStepItself(step));
        return isDismissed || !CanStartTutorialTopic(step.MainStepOfTutorialTopic);
    }

    /// <summary>
    /// True if a tutorial topic can start now. Between two topics, the player must complete a task. Except on the first day after the
    /// installation, some minutes must also pass. A topic that was interrupted continues at once.
    /// </summary>
    public bool CanStartTutorialTopic(TutorialStepId mainStepOfTopic)
    {
        var lastTopic = PlayerSave.LastLesson;
        if (
            mainStepOfTopic == None
            || lastTopic == null
            || lastTopic.Topic == (int)mainStepOfTopic
            || IsTutorialTopicNeededToCompleteTasks(mainStepOfTopic)
        )
            return true;
        var hasServedCustomerSince = CompletedCustomerTaskCount != lastTopic.CustomersServed;
        if (!hasServedCustomerSince)
            return false;
        var now = DateUtils.GetCurrentUnixMilliseconds();
        var isNewPlayer = now - Installation.GetInstallTimeMs() < NewPlayerPeriodAfterInstallMs;
        return isNewPlayer || Math.Abs(now - lastTopic.EndedAt) >= MinPauseBetweenTopicsMs;
    }

    /// <summary>True if the player may be unable to complete any task without this topic.</summary>
    private bool IsTutorialTopicNeededToCompleteTasks(TutorialStepId mainStepOfTopic) =>
        mainStepOfTopic switch
        {
            EmptySpawner or StoreItem => true,
            // The topic about removing items can wait if the last topic was the one about the inventory, because the player can use the
            // inventory until it is full.
            RemoveItem => PlayerSave.LastLesson?.Topic != (int)StoreItem || PlayerSave.Inventory.IsFull(),
            TakeFirstBox or BathroomBox or GardenBox or CoffeeBox or SewingThread or GetToken or OpenBagForArchive or LaterBox =>
                AreAllTasksUnachievable(),
            _ => false,
        };

    /// <summary>True if every task needs an item that no spawner on the board gives or helps to build.</summary>
    private bool AreAllTasksUnachievable()
    {
        var availableChains = FindItemChainsObtainableOnBoard();
        foreach (var task in PlayerSave.BoardTask.ActiveTasks)
        {
            if (task.BoardTaskType == BoardTaskType.Special)
                continue;
            var isAchievable = task.FindMissingItemSetsAndLevels(PlayerSave).TrueForAll(missingItem => IsAvailable(missingItem[0]));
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

    private HashSet<ItemChain> FindItemChainsObtainableOnBoard()
    {
        HashSet<ItemChain> chains = [];
        foreach (var item in BoardController.Items)
        {
            if (!item.IsSpawner() || item.Data is ChestBoardItem || item.Entity.IsInJellyOrBubbleOrBox())
                continue;
            var spawnedItems = item.Data.GetSpawnableItems();
            if (spawnedItems == null)
                continue;
            AddChainOfItemSet(item.Entity.SetID);
            foreach (var spawnedItem in spawnedItems)
                if (spawnedItem.Item != null)
                    AddChainOfItemSet(spawnedItem.Item.SetID);
        }
        return chains;

        void AddChainOfItemSet(int setID)
        {
            var chain = CurrentGame.ItemChains.FindChainOfItemSet(setID);
            if (chain != null)
                chains.Add(chain);
        }
    }

    /// <summary>Saves which topic was shown last, with the current time and the number of completed tasks.</summary>
    public void SaveLastShownTutorialTopic(TutorialStepId mainStepOfTopic)
    {
        if (mainStepOfTopic != None)
            PlayerSave.LastLesson = new()
            {
                Topic = (int)mainStepOfTopic,
                EndedAt = DateUtils.GetCurrentUnixMilliseconds(),
                CustomersServed = CompletedCustomerTaskCount,
            };
    }

    private TutorialStepId GetMainStepOfTutorialTopic(TutorialStepBase step) =>
        FeatureTutorialSequence.IsNextStep(step.Config.Index)
            ? FeatureTutorialSequence.MainStepOfTutorialTopic
            : step.MainStepOfTutorialTopic;
}
