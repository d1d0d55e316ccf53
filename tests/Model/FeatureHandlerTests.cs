/*
 * Tests how the feature manager starts, updates, notifies and removes feature handlers.
 * StartFeature creates handlers that add their id to a list at each update, so a test reads from
 * that list who was updated and in which order. The nested classes count or record the other calls
 * that the manager makes. xUnit creates a new instance of the class for each test, so the list
 * starts empty, and a test clears it between two updates to look at each one alone.
 */
using static RibbonRoom.ItemSetIDs;
using static Tests.ModelTests.TestItemSetIDs;

namespace Tests.ModelTests;

public class FeatureHandlerTests : GameModelTestBase
{
    /// <summary>The ids of the features in the order of their updates.</summary>
    private readonly List<int> _updatedFeatureIds = [];

    [Fact]
    public void AFeatureCanStartAndRemoveOthersDuringItsUpdate()
    {
        var first = StartFeature(1);
        StartFeature(2);
        // The action is added to the recording one, so feature 3 notes its own update before it
        // changes the others.
        StartFeature(3).ActionInEachUpdate += () =>
        {
            // Feature 4 exists from the first update on. Without this check, each later update
            // would try to start another one with the same id.
            var isFirstUpdate = FeatureManager.GetHandler<TestFeatureHandler>(4) == null;
            if (!isFirstUpdate)
                return;
            first.RemoveFeatureHandler();
            StartFeature(4);
        };
        FeatureManager.UpdateFeatures();
        // The last feature is updated first. So feature 1 is removed before its update. Feature 4 is updated from the second update on.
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
        // The removal runs after the recording, so 2 is still listed in the first update. Feature
        // 1 comes after it and must not be skipped when the collection shrinks.
        second.ActionInEachUpdate += second.RemoveFeatureHandler;
        FeatureManager.UpdateFeatures();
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
        // The assignment replaces the recording action, so this feature never adds its id. It was
        // started last and is updated first, which means that feature 1 is reached only if the
        // exception is caught.
        StartFeature(FailingFeatureId).ActionInEachUpdate = () => throw new InvalidOperationException("broken");
        FeatureManager.UpdateFeatures();
        FeatureManager.UpdateFeatures();
        FeatureManager.UpdateFeatures();
        Assert.Equal([WorkingFeatureId, WorkingFeatureId, WorkingFeatureId], _updatedFeatureIds);
        Assert.Single(Engine.LogMessages, message => message.Contains("broken"));
    }

    /// <summary>
    /// The helper asks five times, so a count of 3 shows that the manager gives up by itself.
    /// </summary>
    [Fact]
    public void AnEndPopupThatFailsToOpenIsTriedThreeTimes() =>
        Assert.Equal(3, CountAttemptsToOpenFailingEndPopup(hasPlayerJoined: true, wasEndPopupShown: false));

    [Fact]
    public void AnEventThatThePlayerHasNotJoinedHasNoEndPopup() =>
        Assert.Equal(0, CountAttemptsToOpenFailingEndPopup(hasPlayerJoined: false, wasEndPopupShown: false));

    [Fact]
    public void AnEndPopupThatThePlayerHasSeenDoesNotOpenAgain() =>
        Assert.Equal(0, CountAttemptsToOpenFailingEndPopup(hasPlayerJoined: true, wasEndPopupShown: true));

    /// <summary>
    /// Runs an event that is already over and whose end popup throws, and returns how often the
    /// manager tried to open it. It also checks that a popup is reported as due exactly when
    /// attempts follow, and no longer afterwards.
    /// </summary>
    private static int CountAttemptsToOpenFailingEndPopup(bool hasPlayerJoined, bool wasEndPopupShown)
    {
        const long EndInThePast = 0;
        var feature = new EventWithFailingEndPopup { EventRun = new(EndInThePast, hasPlayerJoined, wasEndPopupShown), ID = 1 };
        FeatureManager.StartHandler(feature);
        // Read before the attempts, because they end with no popup due.
        var isPopupDue = FeatureManager.IsAnyEndPopupDue;
        for (int i = 0; i < 5; i++)
            FeatureManager.EndFinishedEventsAndTryOpenEndPopup();
        Assert.Equal(isPopupDue, feature.EndPopupAttemptCount > 0);
        Assert.False(FeatureManager.IsAnyEndPopupDue);
        return feature.EndPopupAttemptCount;
    }

    [Fact]
    public void AFeatureIsNotifiedOnceOfEachChangeUntilItIsRemoved()
    {
        var feature = new FeatureCallRecorder { ID = 1 };
        // The start adds the configs of the feature's spawners.
        FeatureManager.StartHandler(feature);
        // The feature asks for only one notification.
        feature.IsWaitingForBoardInitialization = true;
        FeatureManager.NotifyOfInitializedBoard();
        // The first call has used up the request, so this one must leave no second entry.
        FeatureManager.NotifyOfInitializedBoard();
        FeatureManager.OnNewDay(daysMissed: 2);
        FeatureManager.NotifyOfLevelUp();
        FeatureManager.RemoveAllHandlers();
        // The feature has been removed, so this level-up must not be recorded.
        FeatureManager.NotifyOfLevelUp();
        Assert.Equal(["spawner configs added", "board initialized", "2 days missed", "level-up", "removed"], feature.RecordedCalls);
    }

    [Fact]
    public void AFeatureReceivesBusEventsOnlyWhileItRuns()
    {
        var feature = new EventReceivingFeature { ID = 1 };
        FeatureManager.StartHandler(feature);
        // The test never registers the receiver itself: starting the feature connects it to the
        // bus and removing it disconnects it. Only this first event may arrive.
        EventBus<TestBusEvent>.Raise(new());
        FeatureManager.RemoveAllHandlers();
        EventBus<TestBusEvent>.Raise(new());
        Assert.Equal(1, feature.ReceivedEventCount);
    }

    [Fact]
    public void SeveralFeaturesCanHaveTheIdZero()
    {
        // Zero is exempt from the check for duplicate ids, which refuses a second feature with the
        // id 1.
        StartFeature(0);
        StartFeature(0);
        FeatureManager.UpdateFeatures();
        Assert.Equal([0, 0], _updatedFeatureIds);
    }

    [Fact]
    public void RegisteringAStartedFeatureAgainChangesNothing()
    {
        var feature = StartFeature(1);
        // This is the same object, not another one with its id, so it is neither logged as a
        // duplicate nor updated twice.
        FeatureManager.RegisterHandler(feature);
        Assert.DoesNotContain(Engine.LogMessages, message => message.Contains("has the same ID"));
        FeatureManager.UpdateFeatures();
        Assert.Equal([1], _updatedFeatureIds);
    }

    [Fact]
    public void ASecondFeatureWithTheSameIdIsLoggedAndNotStarted()
    {
        StartFeature(1);
        // A different object with a taken id is refused, so the update below records only the
        // first one.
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
    public void AFeatureIsNotifiedOfTapsOnAllVersionsOfItsSpawners(int tappedSet, int tapsCountedByMakeupBagFeature)
    {
        var featureOfAllSpawners = new SpawnerTapCounter();
        // Only the first version is listed. Taps on the second and the archived version must be
        // matched to it, while the sports bag must not.
        var makeupBagFeature = new SpawnerTapCounter { ItemSetIdsOfSpawnersWithCountedTaps = [MakeUpBag] };
        FeatureManager.StartHandler(featureOfAllSpawners);
        FeatureManager.StartHandler(makeupBagFeature);

        FeatureManager.NotifyOfSpawnerTap(new(HasSpentEnergy: true, EnergyCost: 1, new(tappedSet, 4), SpawnerCoordinate: default));

        Assert.Equal(1, featureOfAllSpawners.TapCount);
        Assert.Equal(tapsCountedByMakeupBagFeature, makeupBagFeature.TapCount);
    }

    [Fact]
    public void UpdatingAnIdleFeatureAllocatesNoMemory()
    {
        // Has no recording action, because adding ids to the list could allocate memory itself.
        FeatureManager.StartHandler(new TestFeatureHandler { ID = 1 });
        // Only the first update may allocate memory.
        FeatureManager.UpdateFeatures();
        // The counter covers only this thread, so work on other threads cannot disturb the exact
        // comparison.
        long before = GC.GetAllocatedBytesForCurrentThread();
        FeatureManager.UpdateFeatures();
        Assert.Equal(before, GC.GetAllocatedBytesForCurrentThread());
    }

    /// <summary>
    /// Starts a handler that records its id at each update. The handler is returned even if the
    /// manager refuses it because the id is taken.
    /// </summary>
    private TestFeatureHandler StartFeature(int id)
    {
        var feature = new TestFeatureHandler { ID = id, ActionInEachUpdate = () => _updatedFeatureIds.Add(id) };
        FeatureManager.StartHandler(feature);
        return feature;
    }

    private sealed class SpawnerTapCounter : FeatureHandlerBase, ISpawnerTapHandler
    {
        /// <summary>If null, the taps on all spawners are counted.</summary>
        public List<int>? ItemSetIdsOfSpawnersWithCountedTaps { get; init; }

        public int TapCount { get; private set; }

        /// <summary>
        /// Counts without looking at the tap, so the choice by item set has to be made before this
        /// call.
        /// </summary>
        public void OnSpawnerTapped(SpawnerTap tap) => TapCount++;
    }

    /// <summary>
    /// Writes down each call in order. It has item sets so that the manager also asks it for
    /// spawner configs at the start.
    /// </summary>
    private sealed class FeatureCallRecorder : FeatureHandlerBase, IFeatureWithItemSets
    {
        public List<string> RecordedCalls { get; } = [];

        /// <summary>
        /// No sets are needed here; the test looks only at the calls.
        /// </summary>
        public InsertionOrderDictionary<int, BoardItemSetData> GetItemSetsById() => [];

        public void AddSpawnerConfigs(ItemConfigRegistry spawners) => RecordedCalls.Add("spawner configs added");

        public override void OnBoardInitialized() => RecordedCalls.Add("board initialized");

        public override void OnNewDay(int daysMissed) => RecordedCalls.Add($"{daysMissed} days missed");

        public override void OnLevelUp() => RecordedCalls.Add("level-up");

        public override void RemoveFeatureHandler()
        {
            // Recorded before the base method removes the handler.
            RecordedCalls.Add("removed");
            base.RemoveFeatureHandler();
        }
    }

    private sealed class EventWithFailingEndPopup : TestFeatureHandler, IEventRunHandler
    {
        public EventRun EventRun { get; init; }

        public int EndPopupAttemptCount { get; private set; }

        public GrantedRewards ClaimRemainingRewards() => new();

        public void ShowEndPopup(GrantedRewards remainingRewards)
        {
            // Counted before the exception, or the failed attempts would leave no trace.
            EndPopupAttemptCount++;
            throw new InvalidOperationException("broken");
        }
    }

    private record struct TestBusEvent : IBusEvent;

    private sealed class EventReceivingFeature : TestFeatureHandler, IEventReceiver<TestBusEvent>
    {
        public int ReceivedEventCount { get; private set; }

        public void OnEvent(TestBusEvent e) => ReceivedEventCount++;
    }
}
