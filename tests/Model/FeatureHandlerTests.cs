using static RibbonRoom.ItemSetIDs;
using static Tests.ModelTests.TestItemSetIDs;

namespace Tests.ModelTests;

public class FeatureHandlerTests : GameModelTestBase
{
    /// <summary>The ids of the features in the order of their updates. The feature that was started last is updated first.</summary>
    private readonly List<int> _updatedFeatureIds = [];

    [Fact]
    public void AFeatureCanStartAndRemoveOthersDuringItsUpdate()
    {
        var first = StartFeature(1);
        StartFeature(2);
        StartFeature(3).ActionInEachUpdate += () =>
        {
            if (FeatureManager.GetHandler<TestFeatureHandler>(4) != null)
                return;
            first.RemoveFeatureHandler();
            StartFeature(4);
        };
        FeatureManager.UpdateFeatures();
        // The last feature is updated first. Feature 1 is removed before its update, and feature 4 starts too late for this one.
        Assert.Equal([3, 2], _updatedFeatureIds);

        _updatedFeatureIds.Clear();
        FeatureManager.UpdateFeatures();
        Assert.Equal([4, 3, 2], _updatedFeatureIds);
    }

    [Fact]
    public void AFeatureCanRemoveItselfDuringItsUpdate()
    {
        StartFeature(1);
        var second = StartFeature(2);
        StartFeature(3);
        second.ActionInEachUpdate += second.RemoveFeatureHandler;
        FeatureManager.UpdateFeatures();
        // The last feature is updated first.
        Assert.Equal([3, 2, 1], _updatedFeatureIds);

        _updatedFeatureIds.Clear();
        FeatureManager.UpdateFeatures();
        Assert.Equal([3, 1], _updatedFeatureIds);
    }

    [Fact]
    public void AnExceptionInAFeatureIsLoggedOnceAndDoesNotStopOtherFeatures()
    {
        const int WorkingFeatureId = 1,
            FailingFeatureId = 2;
        StartFeature(WorkingFeatureId);
        StartFeature(FailingFeatureId).ActionInEachUpdate = () => throw new InvalidOperationException("broken");
        FeatureManager.UpdateFeatures();
        FeatureManager.UpdateFeatures();
        FeatureManager.UpdateFeatures();
        Assert.Equal([WorkingFeatureId, WorkingFeatureId, WorkingFeatureId], _updatedFeatureIds);
        Assert.Single(Engine.LogMessages, message => message.Contains("broken"));
    }

    [Fact]
    public void TheEndPopupOfAJoinedEventOpensOnce() => Assert.Equal(1, CountEndPopups(isEventJoined: true, isEventClosed: false));

    [Fact]
    public void AnEventThatThePlayerHasNotJoinedHasNoEndPopup() =>
        Assert.Equal(0, CountEndPopups(isEventJoined: false, isEventClosed: false));

    [Fact]
    public void TheEndPopupDoesNotOpenAgainForAnEventThatIsClosed() =>
        Assert.Equal(0, CountEndPopups(isEventJoined: true, isEventClosed: true));

    private static int CountEndPopups(bool isEventJoined, bool isEventClosed)
    {
        var feature = new EndedTestEvent { EventRun = new(0, isEventJoined, isEventClosed), ID = 1 };
        FeatureManager.StartHandler(feature);
        var isPopupDue = FeatureManager.IsAnyEndPopupDue;
        for (int i = 0; i < 3; i++)
            FeatureManager.EndFinishedEventsAndTryOpenEndPopup();
        Assert.Equal(isPopupDue, feature.EndPopupCount > 0);
        Assert.False(FeatureManager.IsAnyEndPopupDue);
        return feature.EndPopupCount;
    }

    [Fact]
    public void AFeatureIsNotifiedOnceOfEachChangeUntilItIsRemoved()
    {
        var feature = new FeatureCallRecorder { ID = 1 };
        FeatureManager.StartHandler(feature);
        feature.IsWaitingForBoardInitialization = true;
        FeatureManager.NotifyOfInitializedBoard();
        FeatureManager.NotifyOfInitializedBoard();
        FeatureManager.OnNewDay(daysMissed: 2);
        FeatureManager.NotifyOfLevelUp();
        FeatureManager.RemoveAllHandlers();
        FeatureManager.NotifyOfLevelUp();
        Assert.Equal(["spawners", "board", "2 days", "level", "removed"], feature.RecordedCalls);
    }

    [Fact]
    public void AFeatureReceivesBusEventsOnlyWhileItRuns()
    {
        var feature = new EventReceivingFeature { ID = 1 };
        FeatureManager.StartHandler(feature);
        EventBus<TestBusEvent>.Raise(new());
        FeatureManager.RemoveAllHandlers();
        EventBus<TestBusEvent>.Raise(new());
        Assert.Equal(1, feature.ReceivedEventCount);
    }

    [Fact]
    public void SeveralFeaturesCanHaveTheIdZero()
    {
        StartFeature(0);
        StartFeature(0);
        FeatureManager.UpdateFeatures();
        Assert.Equal([0, 0], _updatedFeatureIds);
    }

    [Fact]
    public void ASecondFeatureWithTheSameIdIsLoggedAndNotStarted()
    {
        var feature = StartFeature(1);
        FeatureManager.RegisterHandler(feature);
        Assert.DoesNotContain(Engine.LogMessages, message => message.Contains("has the same ID"));
        StartFeature(1);
        FeatureManager.UpdateFeatures();
        Assert.Equal([1], _updatedFeatureIds);
        Assert.Single(Engine.LogMessages, message => message.Contains("has the same ID 1"));
    }

    [Theory]
    [InlineData(MakeUpBag, 1)]
    [InlineData(SecondVersionMakeUpBag, 1)]
    [InlineData(ArchivedMakeUpBag, 1)]
    [InlineData(SportsBag, 0)]
    public void AFeatureIsNotifiedOfTapsOnEachItemVersionOfItsSpawners(int tappedSet, int expectedTaps)
    {
        var featureForAll = new SpawnerTapCounter();
        var featureForMakeupBags = new SpawnerTapCounter { ItemSetIdsOfSpawnersWithCountedTaps = [MakeUpBag] };
        FeatureManager.StartHandler(featureForAll);
        FeatureManager.StartHandler(featureForMakeupBags);

        FeatureManager.NotifyOfSpawnerTap(new(null!, HasSpentEnergy: true, EnergyCost: 1, new(tappedSet, 4), SpawnerCoordinate: default));

        Assert.Equal(1, featureForAll.TapCount);
        Assert.Equal(expectedTaps, featureForMakeupBags.TapCount);
    }

    [Fact]
    public void UpdatingAnIdleFeatureAllocatesNoMemory()
    {
        FeatureManager.StartHandler(new TestFeatureHandler { ID = 1 });
        // Only the first update may allocate memory.
        FeatureManager.UpdateFeatures();
        long before = GC.GetAllocatedBytesForCurrentThread();
        FeatureManager.UpdateFeatures();
        Assert.Equal(before, GC.GetAllocatedBytesForCurrentThread());
    }

    private TestFeatureHandler StartFeature(int id)
    {
        var feature = new TestFeatureHandler { ID = id, ActionInEachUpdate = () => _updatedFeatureIds.Add(id) };
        FeatureManager.StartHandler(feature);
        return feature;
    }

    private sealed class SpawnerTapCounter : FeatureHandlerBase, ISpawnerTapHandler
    {
        public List<int>? ItemSetIdsOfSpawnersWithCountedTaps { get; init; }

        public int TapCount { get; private set; }

        public void OnSpawnerTapped(SpawnerTap tap) => TapCount++;
    }

    private sealed class FeatureCallRecorder : FeatureHandlerBase, IFeatureWithItemSets
    {
        public List<string> RecordedCalls { get; } = [];

        public InsertionOrderDictionary<int, BoardItemSetData> GetItemSetsById() => [];

        public void AddSpawnerConfigs(ItemConfigRegistry spawners) => RecordedCalls.Add("spawners");

        public override void OnBoardInitialized() => RecordedCalls.Add("board");

        public override void OnNewDay(int daysMissed) => RecordedCalls.Add($"{daysMissed} days");

        public override void OnLevelUp() => RecordedCalls.Add("level");

        public override void RemoveFeatureHandler()
        {
            RecordedCalls.Add("removed");
            base.RemoveFeatureHandler();
        }
    }

    private sealed class EndedTestEvent : TestFeatureHandler, IEventRunHandler
    {
        public EventRun EventRun { get; init; }

        public int EndPopupCount { get; private set; }

        public GrantedRewards ClaimRemainingRewards() => new();

        public void ShowEndPopup(GrantedRewards remainingRewards)
        {
            EndPopupCount++;
            throw new InvalidOperationException("broken");
        }
    }

    private record struct TestBusEvent : IEvent;

    private sealed class EventReceivingFeature : TestFeatureHandler, IEventReceiver<TestBusEvent>
    {
        public int ReceivedEventCount { get; private set; }

        public void OnEvent(TestBusEvent e) => ReceivedEventCount++;
    }
}
