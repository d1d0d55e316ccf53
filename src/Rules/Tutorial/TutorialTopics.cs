using static RibbonRoom.TutorialStepId;

namespace RibbonRoom;

/// <summary>
/// Decides when a tutorial topic can start: after a pause, and not if the player has dismissed it. The first step of a topic identifies it.
/// </summary>
/// <param name="mainStepsOfDismissedTopics">Topics that the player has dismissed. They do not open while they are in this set.</param>
public sealed class TutorialTopics(
    Func<IEnumerable<(BoardItemData Data, ItemEntity Entity)>> getItemsOnBoard,
    HashSet<TutorialStepId> mainStepsOfDismissedTopics
)
{
    private const long NewPlayerPeriodAfterInstallMs = 16 * DateUtils.MsPerHour,
        MinPauseBetweenTopicsMs = 5 * DateUtils.MsPerMinute,
        MaxWaitForCompletedTaskMs = 4 * DateUtils.MsPerHour;

    private const int MaxClosingsOfTopic = 2;

    private static PlayerSave Player => CurrentGame.Player!;

    public void Dismiss(ITutorialStep step) => mainStepsOfDismissedTopics.Add(GetMainStepOfTopicOrStepItself(step));

    /// <summary>Saves that the player has closed the step's topic.</summary>
    public void SaveClosing(ITutorialStep step) => Player.TutorialTopicClosings.Add((int)GetMainStepOfTopicOrStepItself(step));

    /// <summary>
    /// True if the step's topic does not open again, because the player has closed it twice. False while the player can complete no task
    /// without it.
    /// </summary>
    public bool IsDisabledByPlayer(ITutorialStep step)
    {
        var topic = GetMainStepOfTopicOrStepItself(step);
        var closingCount = Player.TutorialTopicClosings.Count(closedTopic => closedTopic == (int)topic);
        return closingCount >= MaxClosingsOfTopic && !ExplainsSourceNeededByAllTasks(topic);
    }

    /// <summary>
    /// Called when the player changes the screen. Dismissed topics can then open again, except those about boosters and bubbles. The player
    /// can complete tasks without them, so they stay closed until the next session.
    /// </summary>
    public void AllowDismissedTopics() =>
        mainStepsOfDismissedTopics.RemoveWhere(topic => topic is not (Scissors or Wand or Charger or Dart or Bubble));

    /// <summary>
    /// True if the step cannot open now, because its topic was dismissed or closed twice, or because the pause after the last topic is not
    /// over.
    /// </summary>
    public bool IsPostponed(ITutorialStep step)
    {
        var isDismissed = mainStepsOfDismissedTopics.Contains(GetMainStepOfTopicOrStepItself(step));
        return isDismissed || IsDisabledByPlayer(step) || !CanStart(step.MainStepOfTutorialTopic);
    }

    /// <summary>
    /// True if a tutorial topic can start now. Between two topics, the player must complete a task or wait some hours. Except on the first
    /// day after the installation, some minutes must also pass. A topic that was interrupted continues at once.
    /// </summary>
    public bool CanStart(TutorialStepId mainStepOfTopic)
    {
        var lastTopic = Player.LastLesson;
        if (
            mainStepOfTopic == None
            || lastTopic == null
            || lastTopic.Topic == (int)mainStepOfTopic
            || IsNeededToCompleteTasks(mainStepOfTopic)
        )
            return true;
        var now = DateUtils.GetCurrentUnixMilliseconds();
        var pauseMs = Math.Abs(now - lastTopic.EndedAt);
        var hasServedCustomerSince = Player.BoardTask.TotalCompletedTaskCount != lastTopic.CustomersServed;
        if (!hasServedCustomerSince)
            return pauseMs >= MaxWaitForCompletedTaskMs;
        var isNewPlayer = now - Installation.GetInstallTimeMs() < NewPlayerPeriodAfterInstallMs;
        return isNewPlayer || pauseMs >= MinPauseBetweenTopicsMs;
    }

    /// <summary>True if the player may be unable to complete any task without this topic.</summary>
    private bool IsNeededToCompleteTasks(TutorialStepId mainStepOfTopic) =>
        mainStepOfTopic switch
        {
            EmptySpawner or StoreItem => true,
            // The topic about removing items can wait if the last topic was the one about the inventory, because the player can use the
            // inventory until it is full.
            RemoveItem => Player.LastLesson?.Topic != (int)StoreItem || Player.Inventory.IsFull(),
            _ => ExplainsSourceNeededByAllTasks(mainStepOfTopic),
        };

    /// <summary>True if the topic explains a source of items, and every task needs items that the board cannot give yet.</summary>
    private bool ExplainsSourceNeededByAllTasks(TutorialStepId mainStepOfTopic) =>
        mainStepOfTopic
            is TakeFirstBox
                or BathroomBox
                or GardenBox
                or CoffeeBox
                or SewingThread
                or GetToken
                or OpenBagForArchive
                or LaterBox
        && AreAllTasksUnachievable();

    /// <summary>True if every task needs an item that no spawner on the board gives or helps to build.</summary>
    private bool AreAllTasksUnachievable()
    {
        var availableChains = FindItemChainsObtainableOnBoard();
        foreach (var task in Player.BoardTask.ActiveTasks)
        {
            if (task.BoardTaskType == BoardTaskType.Special)
                continue;
            var isAchievable = task.FindMissingItems(Player).TrueForAll(missingItem => IsAvailable(missingItem.SetID));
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
        foreach (var (data, item) in getItemsOnBoard())
        {
            if (!data.IsRechargingOrPerishableSpawner() || item.IsInJellyOrBubbleOrBox())
                continue;
            var spawnedItems = data.GetSpawnableItems();
            if (spawnedItems == null)
                continue;
            AddChainOfItemSet(item.SetID);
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
    public void SaveLastShown(TutorialStepId mainStepOfTopic)
    {
        if (mainStepOfTopic != None)
            Player.LastLesson = new()
            {
                Topic = (int)mainStepOfTopic,
                EndedAt = DateUtils.GetCurrentUnixMilliseconds(),
                CustomersServed = Player.BoardTask.TotalCompletedTaskCount,
            };
    }

    private static TutorialStepId GetMainStepOfTopicOrStepItself(ITutorialStep step) =>
        step.MainStepOfTutorialTopic == None ? step.Id : step.MainStepOfTutorialTopic;
}
