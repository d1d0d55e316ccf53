using static RibbonRoom.TutorialIndex;

namespace RibbonRoom;

// One topic, then a customer or two, then the next. What a lesson is about can be used meanwhile.
public sealed partial class TutorialController
{
    private const long FirstDayMs = 16 * 60 * 60 * 1000L,
        PauseMs = 5 * 60 * 1000L;

    private int CustomersServed => BoardEntity.BoardTask.TotalCompletedTaskCount;

    /// <summary>Whether that step, which may not be scripted at all, would have to wait for its turn.</summary>
    public bool MustWait(TutorialIndex step) =>
        GetTutorialStep(step) is { } lesson && (_left.Contains(SubjectOf(lesson)) || !MayBegin(lesson.Topic));

    /// <summary>
    /// Whether the player has had time to use what she was last told about. On the first day, when everything is new, a customer is
    /// enough. Whoever was cut off in the middle of a topic goes on with it at once.
    /// </summary>
    public bool MayBegin(TutorialIndex topic)
    {
        if (topic == None || BoardEntity.LastLesson is not { } last || last.Topic == (int)topic || LeadsOutOfDeadEnd(topic))
            return true;
        var now = DateUtils.CurrentMillisecond();
        return CustomersServed != last.CustomersServed
            && (now - ConfigClient.GetInstallDateOfBoardEntity() < FirstDayMs || Math.Abs(now - last.EndedAt) >= PauseMs);
    }

    /// <summary>Whether she may be waiting for this lesson to serve a customer, so that it cannot wait for one.</summary>
    private bool LeadsOutOfDeadEnd(TutorialIndex topic) =>
        topic switch
        {
            EmptySpawner or StoreItem => true,
            // Who has just been shown the bag uses that first.
            RemoveItem => BoardEntity.LastLesson?.Topic != (int)StoreItem || BoardEntity.Inventory.IsFull(),
            TakeFirstBox or BathroomBox or GardenBox or CoffeeBox or SewingThread or GetToken or OpenBagForArchive or LaterBox =>
                IsNobodyWithinReach(),
            _ => false,
        };

    /// <summary>Whether each customer wants something that no spawner on the board gives or helps to build.</summary>
    private bool IsNobodyWithinReach()
    {
        var within = BoardController
            .Items.Where(item => item.IsSpawner() && item.Data is not BoardItemChestSpawner && !item.Entity.IsInactiveItem())
            .SelectMany(item => item.Data.GetSpawnedItems()?.Select(entry => entry.itemData?.SetID ?? 0).Append(item.Entity.SetID) ?? [])
            .Select(CurrentGame.Chains.FindItemChainWithSetId)
            .Append(null)
            .ToHashSet();
        return BoardEntity
            .BoardTask.ActiveTasks.Where(task => task.BoardTaskType != BoardTaskType.Special)
            .All(task =>
                task.FindMissingItemForReadyToDone(BoardEntity)
                    .Exists(kind => !within.Contains(CurrentGame.Chains.FindItemChainWithSetId(kind[0])))
            );
    }

    /// <summary>Speaks of that topic now: the pause begins when the last word of it has been said.</summary>
    public void NoteTopic(TutorialIndex topic)
    {
        if (topic != None)
            BoardEntity.LastLesson = new()
            {
                Topic = (int)topic,
                EndedAt = DateUtils.CurrentMillisecond(),
                CustomersServed = CustomersServed,
            };
    }

    private TutorialIndex TopicOf(TutorialStepBase step) =>
        SequentialTutorial.IsNext(step.Config.Index) ? SequentialTutorial.Topic : step.Topic;
}
