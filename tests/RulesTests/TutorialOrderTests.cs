/*
 * Tests the rules that decide which tutorial step opens next. FakeStep stands in for the steps,
 * while the completed steps and the topics' pauses, closings and dismissals come from the shared
 * Player state and from one TutorialTopics object. A test adds steps with AddReadyStep, changes
 * time or player state, then asks FindDueStep for the due step or CanStart whether a topic may
 * begin. The search itself changes state: a step whose action is already done is marked completed
 * on the way. The intro has an order of its own, IntroStepOrder, which works on the same fake
 * steps.
 */
using Step = RibbonRoom.TutorialStepId;

namespace RulesTests;

/// <summary>The order of tutorial steps, and the pauses between their topics.</summary>
public sealed class TutorialOrderTests : RulesTestBase
{
    private const double MinPauseSeconds = 5 * 60,
        MaxWaitForCustomerSeconds = 4 * 60 * 60,
        OneDaySeconds = 24 * 60 * 60;

    private readonly Dictionary<Step, FakeStep> _steps = [];
    /// <summary>
    /// The lambda reads the board when the topics ask for it, so items that a test puts there after
    /// this constructor still count.
    /// </summary>
    private readonly TutorialTopics _topics = new(
        () =>
            Player
                .Positions.Select(position => position.Item)
                .OfType<ItemEntity>()
                .Select(item => (Board.GetItemData(item.ToItemInfo())!, item)),
        mainStepsOfDismissedTopics: []
    );

    /// <summary>
    /// Installing the player now makes a test begin on the first day, where a served customer is
    /// enough and no minimum pause applies.
    /// </summary>
    public TutorialOrderTests() => Player.InstallDate = DateUtils.GetCurrentUnixMilliseconds();

    /// <summary>
    /// A step whose id equals its topic is the main step of that topic.
    /// </summary>
    private FakeStep AddReadyStep(Step id, Step topic) => _steps[id] = new(id, topic);

    /// <summary>
    /// Steps that were not added are looked up as null. The order is rebuilt for each search, but
    /// the topics and steps keep their state between searches.
    /// </summary>
    private Step? FindDueStep() => new BoardStepOrder(_topics, _steps.GetValueOrDefault).SkipDoneStepsAndFindDueStep()?.Id;

    private static void ServeCustomer() => Player.BoardTask.TotalCompletedTaskCount++;

    [Fact]
    public void TheMostUrgentStepThatIsReadyOpens()
    {
        // The steps are added in the reverse of their urgency, so the result cannot come from the
        // order of adding.
        AddReadyStep(Step.GardenBox, Step.GardenBox);
        AddReadyStep(Step.Bubble, Step.Bubble);
        var mostUrgent = AddReadyStep(Step.Collectable, Step.Collectable);
        Assert.Equal(Step.Collectable, FindDueStep());

        mostUrgent.HasTarget = false;
        Assert.Equal(Step.Bubble, FindDueStep());
    }

    [Fact]
    public void AStepWhoseActionIsAlreadyDoneIsCompletedWithoutOpening()
    {
        AddReadyStep(Step.MergeTotes, Step.MergeTotes).IsActionDone = true;
        Assert.Null(FindDueStep());
        Assert.True(Player.IsTutorialStepCompleted(Step.MergeTotes));
    }

    /// <summary>
    /// The next topic waits for a served customer, but not longer than four hours. From the second day on, it also waits for some minutes.
    /// </summary>
    [Theory]
    [InlineData(0, false, 0, false)]
    [InlineData(0, true, 0, true)]
    [InlineData(OneDaySeconds, true, 0, false)]
    [InlineData(OneDaySeconds, true, MinPauseSeconds, true)]
    [InlineData(OneDaySeconds, false, MinPauseSeconds, false)]
    [InlineData(OneDaySeconds, false, MaxWaitForCustomerSeconds - 1, false)]
    [InlineData(OneDaySeconds, false, MaxWaitForCustomerSeconds, true)]
    public void TheNextTopicStartsAfterAPause(double secondsSinceInstallation, bool isCustomerServed, double pause, bool isExpected)
    {
        // The time before SaveLastShown only ages the installation, and the time after it is the
        // pause. On the second day without a customer, 14,399 seconds are too short and 14,400 are
        // enough.
        PassTime(secondsSinceInstallation);
        _topics.SaveLastShown(Step.Collectable);
        if (isCustomerServed)
            ServeCustomer();
        PassTime(pause);

        Assert.Equal(isExpected, _topics.CanStart(Step.Bubble));
        // The topic shown last may go on without waiting, whatever the pause.
        Assert.True(_topics.CanStart(Step.Collectable));
    }

    [Fact]
    public void ADismissedTopicOpensAgainAfterAChangeOfTheScreen()
    {
        var dismissed = AddReadyStep(Step.StoreItem, Step.StoreItem);
        // This step belongs to the topic of StoreItem, so dismissing the main step postpones it as
        // well.
        AddReadyStep(Step.OpenBag, Step.StoreItem);
        _topics.Dismiss(dismissed);
        Assert.True(_topics.IsPostponed(_steps[Step.OpenBag]));
        Assert.Null(FindDueStep());

        _topics.AllowDismissedTopics();
        Assert.Equal(Step.StoreItem, FindDueStep());
    }

    /// <summary>The make-up bag on the board gives make-up, but no sportswear, which comes from the first box.</summary>
    private static void AddTaskToBoardWithMakeupBag(int itemSetWantedByTask)
    {
        PutItemsOnBoard("10_4");
        Player.BoardTask.ActiveTasks.Add(new() { Goals = [new(itemSetWantedByTask, 3, 1)] });
    }

    [Theory]
    [InlineData(ItemSetIDs.MakeUp, false)]
    [InlineData(ItemSetIDs.Sportswear, true)]
    public void ATopicThatThePlayerHasClosedTwiceOpensOnlyIfNoTaskCanBeCompletedWithoutIt(int itemSetWantedByTask, bool isExpected)
    {
        AddTaskToBoardWithMakeupBag(itemSetWantedByTask);
        var box = AddReadyStep(Step.TakeFirstBox, Step.TakeFirstBox);
        _topics.SaveClosing(box);
        Assert.Equal(Step.TakeFirstBox, FindDueStep());

        // After the second closing, the step depends on the task: the bag can supply make-up, so
        // the box stays closed, but sportswear needs the box.
        _topics.SaveClosing(box);
        Assert.Equal(isExpected ? Step.TakeFirstBox : null, FindDueStep());
    }

    [Theory]
    [InlineData(ItemSetIDs.MakeUp, false)]
    [InlineData(ItemSetIDs.Sportswear, true)]
    public void ABoxIsExplainedWithoutAPauseIfNoTaskCanBeCompletedWithoutIt(int itemSetWantedByTask, bool isExpected)
    {
        AddTaskToBoardWithMakeupBag(itemSetWantedByTask);
        // No customer is served and no time passes, so an ordinary topic would have to wait here.
        _topics.SaveLastShown(Step.Collectable);
        Assert.Equal(isExpected, _topics.CanStart(Step.TakeFirstBox));
    }

    [Fact]
    public void TheIntroContinuesWithTheFirstStepThatIsNotDone()
    {
        AddReadyStep(Step.FirstMerge, Step.None).IsActionDone = true;
        AddReadyStep(Step.SecondMerge, Step.None);
        IntroStepOrder intro = new(_steps.GetValueOrDefault);
        Assert.Equal(Step.SecondMerge, intro.SkipToNextStep()?.Id);

        // Level 2 ends the intro although SecondMerge is not done, and the last step is then saved
        // as completed.
        Player.User.Level = 2;
        Assert.Null(intro.SkipToNextStep());
        Assert.True(Player.IsTutorialStepCompleted(IntroStepOrder.LastStep));
    }

    private sealed class FakeStep(Step id, Step topic) : ITutorialStep
    {
        public bool HasTarget { get; set; } = true;
        public bool IsActionDone { get; set; }

        public Step Id => id;
        public Step MainStepOfTutorialTopic => topic;

        /// <summary>
        /// Completion is read from the player, so MarkCompleted takes effect at the next check.
        /// </summary>
        public bool IsUnlockedAndNotCompleted() => !Player.IsTutorialStepCompleted(id);

        public bool IsBoardActionAlreadyDone() => IsActionDone;

        public bool WasActionDoneBeforeOpening() => IsActionDone;

        public bool IsConditionMetAndTargetOnScreen() => HasTarget;

        public void MarkCompleted() => Player.CompleteTutorialStep(id);
    }
}
