using static RibbonRoom.TutorialStepId;

namespace RibbonRoom;

// One topic, then a customer or two, then the next. What a lesson is about can be used meanwhile.
public sealed partial class TutorialController
{
    private const long NewPlayerPeriodMs = 16 * 60 * 60 * 1000L,
        PauseBetweenTopicsMs = 5 * 60 * 1000L;

    private int CompletedTaskCount => BoardEntity.BoardTask.TotalCompletedTaskCount;

    /// <summary>Whether that step, which may not be scripted at all, would have to wait for its turn.</summary>
    public bool MustStepWait(TutorialStepId step) =>
        FindStep(step) is { } lesson && (_dismissedTopics.Contains(GetTopicOrStepId(lesson)) || !CanStartTopic(lesson.Topic));

    /// <summary>
    /// Whether the player has had time to use what she was last told about. On the first day, when everything is new, a customer is
    /// enough. Whoever was cut off in the middle of a topic goes on with it at once.
    /// </summary>
    public bool CanStartTopic(TutorialStepId topic)
    {
        if (topic == None || BoardEntity.LastLesson is not { } last || last.Topic == (int)topic || IsNeededToContinue(topic))
            return true;
        var now = DateUtils.GetCurrentMilliseconds();
        return CompletedTaskCount != last.CustomersServed
            && (now - ConfigClient.GetInstallTimeMs() < NewPlayerPeriodMs || Math.Abs(now - last.EndedAt) >= PauseBetweenTopicsMs);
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
        var within = BoardController
            .Items.Where(item => item.IsSpawner() && item.Data is not BoardItemChestSpawner && !item.Entity.IsInactiveItem())
            .SelectMany(item => item.Data.GetSpawnedItems()?.Select(entry => entry.itemData?.SetID ?? 0).Append(item.Entity.SetID) ?? [])
            .Select(CurrentGame.ItemChains.FindChainOfItemSet)
            .Append(null)
            .ToHashSet();
        return BoardEntity
            .BoardTask.ActiveTasks.Where(task => task.BoardTaskType != BoardTaskType.Special)
            .All(task =>
                task.FindMissingItems(BoardEntity).Exists(kind => !within.Contains(CurrentGame.ItemChains.FindChainOfItemSet(kind[0])))
            );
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
