namespace Tests.ModelTests;

public class FeatureHandlerTests : ModelBench
{
    private readonly List<int> _ticked = [];

    [Fact]
    public void FeaturesMayComeAndGoWhileTheyAreTicked()
    {
        var first = Start(1);
        var second = Start(2);
        Start(3).OnProcess += () =>
        {
            if (FeatureHandlers.GetHandler<RunningFeature>(4) != null)
                return;
            first.RemoveFeature();
            Start(4);
        };
        FeatureHandlers.UpdateFeatures();
        Assert.Equal([3, 2], _ticked);

        second.OnProcess += second.RemoveFeature;
        FeatureHandlers.UpdateFeatures();
        FeatureHandlers.UpdateFeatures();
        Assert.Equal([3, 2, 4, 3, 2, 4, 3], _ticked);
    }

    [Fact]
    public void AFailingFeatureStopsNoOtherAndIsLoggedOnce()
    {
        Start(1);
        Start(2).OnProcess = () => throw new InvalidOperationException("broken");
        for (int i = 0; i < 3; i++)
            FeatureHandlers.UpdateFeatures();
        Assert.Equal([1, 1, 1], _ticked);
        Assert.Single(Bench.LogMessages, message => message.Contains("broken"));
    }

    [Theory]
    [InlineData(false, false, 0)]
    [InlineData(true, false, 1)]
    [InlineData(true, true, 0)]
    public void AGoodbyeIsTriedOnceAndOnlyWhereItIsDue(bool isJoined, bool isClosed, int said)
    {
        var feature = new EndingFeature { EventRun = new(0, isJoined, isClosed), ID = 1 };
        FeatureHandlers.StartHandler(feature);
        Assert.Equal(said == 1, FeatureHandlers.IsEndPopupDue);
        for (int i = 0; i < 3; i++)
            FeatureHandlers.EndFinishedEvents();
        Assert.Equal(said, feature.Goodbyes);
        Assert.False(FeatureHandlers.IsEndPopupDue);
    }

    [Fact]
    public void AFeatureIsToldOnceOfAllThatConcernsIt()
    {
        var feature = new ToldFeature { ID = 1 };
        FeatureHandlers.StartHandler(feature);
        feature.NeedsInitializedBoard = true;
        FeatureHandlers.NotifyOfInitializedBoard();
        FeatureHandlers.NotifyOfInitializedBoard();
        FeatureHandlers.OnNewDay(daysMissed: 2);
        FeatureHandlers.NotifyOfLevelUp();
        FeatureHandlers.RemoveAllHandlers();
        FeatureHandlers.NotifyOfLevelUp();
        Assert.Equal(["spawners", "board", "2 days", "level", "farewell"], feature.Told);
    }

    [Fact]
    public void AFeatureHearsEventsOnlyWhileItRuns()
    {
        var feature = new ListeningFeature { ID = 1 };
        FeatureHandlers.StartHandler(feature);
        EventBus<Call>.Raise(new());
        FeatureHandlers.RemoveAllHandlers();
        EventBus<Call>.Raise(new());
        Assert.Equal(1, feature.Heard);
    }

    [Fact]
    public void FeaturesWithoutANumberRunSideBySide()
    {
        Start(0);
        Start(0);
        FeatureHandlers.UpdateFeatures();
        Assert.Equal([0, 0], _ticked);
    }

    [Fact]
    public void ASecondFeatureOfTheSameNumberStaysOffAndIsLogged()
    {
        FeatureHandlers.RegisterHandler(Start(1));
        Assert.DoesNotContain(Bench.LogMessages, message => message.Contains("has the same ID"));
        Start(1);
        FeatureHandlers.UpdateFeatures();
        Assert.Equal([1], _ticked);
        Assert.Single(Bench.LogMessages, message => message.Contains("has the same ID 1"));
    }

    [Theory]
    [InlineData(10, 2)]
    [InlineData(20, 1)]
    [InlineData(100010, 2)] // Each generation of a spawner counts like the first.
    [InlineData(1000010, 2)]
    public void AFeatureThatNamesNoSpawnersHearsOfAllTaps(int spawnerSet, int heard)
    {
        List<TapCounter> features = [new(), new() { EligibleSpawnerSetIds = [10] }];
        features.ForEach(feature => FeatureHandlers.StartHandler(feature));
        FeatureHandlers.NotifyOfSpawnerTap(new(null!, HasSpentEnergy: true, 1, new(spawnerSet, 4), SpawnerCoordinate: default));
        Assert.Equal(heard, features.Sum(feature => feature.Taps));
    }

    [Fact]
    public void AnIdleTickAllocatesNothing()
    {
        FeatureHandlers.StartHandler(new RunningFeature { ID = 1 });
        FeatureHandlers.UpdateFeatures();
        long before = GC.GetAllocatedBytesForCurrentThread();
        FeatureHandlers.UpdateFeatures();
        Assert.Equal(before, GC.GetAllocatedBytesForCurrentThread());
    }

    private RunningFeature Start(int id)
    {
        var feature = new RunningFeature { ID = id, OnProcess = () => _ticked.Add(id) };
        FeatureHandlers.StartHandler(feature);
        return feature;
    }

    private sealed class TapCounter : FeatureHandlerBase, ISpawnerTapHandler
    {
        public List<int>? EligibleSpawnerSetIds { get; init; }

        public int Taps { get; private set; }

        public void OnSpawnerTapped(SpawnerTap tap) => Taps++;
    }

    private sealed class ToldFeature : FeatureHandlerBase, IItemSetHandler
    {
        public List<string> Told { get; } = [];

        public SerializableDictionary<int, BoardItemSetData> GetItemSetsById() => [];

        public void AddSpawnerConfigs(ItemConfigRegistry spawners) => Told.Add("spawners");

        public override void OnBoardInitialized() => Told.Add("board");

        public override void OnNewDay(int daysMissed) => Told.Add($"{daysMissed} days");

        public override void OnLevelUp() => Told.Add("level");

        public override void RemoveFeature()
        {
            Told.Add("farewell");
            base.RemoveFeature();
        }
    }

    private sealed class EndingFeature : RunningFeature, IEventRunHandler
    {
        public EventRun EventRun { get; init; }

        public int Goodbyes { get; private set; }

        public GrantedRewards ClaimRemainingRewards() => new();

        public void ShowEndPopup(GrantedRewards remainingRewards)
        {
            Goodbyes++;
            throw new InvalidOperationException("broken");
        }
    }

    private record struct Call : IEvent;

    private sealed class ListeningFeature : RunningFeature, IEventReceiver<Call>
    {
        public int Heard { get; private set; }

        public void OnEvent(Call e) => Heard++;
    }
}
