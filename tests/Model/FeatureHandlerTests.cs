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
            first.RemoveCompletely();
            Start(4);
        };
        FeatureHandlers.Update();
        Assert.Equal([3, 2], _ticked);

        second.OnProcess += second.RemoveCompletely;
        FeatureHandlers.Update();
        FeatureHandlers.Update();
        Assert.Equal([3, 2, 4, 3, 2, 4, 3], _ticked);
    }

    [Fact]
    public void AFailingFeatureStopsNoOtherAndIsLoggedOnce()
    {
        Start(1);
        Start(2).OnProcess = () => throw new InvalidOperationException("broken");
        for (int i = 0; i < 3; i++)
            FeatureHandlers.Update();
        Assert.Equal([1, 1, 1], _ticked);
        Assert.Single(Bench.Messages, message => message.Contains("broken"));
    }

    [Theory]
    [InlineData(false, false, 0)]
    [InlineData(true, false, 1)]
    [InlineData(true, true, 0)]
    public void AGoodbyeIsTriedOnceAndOnlyWhereItIsDue(bool isJoined, bool isClosed, int said)
    {
        var feature = new EndingFeature { Turn = new(0, isJoined, isClosed), ID = 1 };
        FeatureHandlers.StartHandler(feature);
        Assert.Equal(said == 1, FeatureHandlers.IsGoodbyeDue);
        for (int i = 0; i < 3; i++)
            FeatureHandlers.SayGoodbyes();
        Assert.Equal(said, feature.Goodbyes);
        Assert.False(FeatureHandlers.IsGoodbyeDue);
    }

    [Fact]
    public void AFeatureIsToldOnceOfAllThatConcernsIt()
    {
        var feature = new ToldFeature { ID = 1 };
        FeatureHandlers.StartHandler(feature);
        feature.SetReadyForInitialize = true;
        FeatureHandlers.OnInitializeBoard();
        FeatureHandlers.OnInitializeBoard();
        FeatureHandlers.OnNewDay(daysMissed: 2);
        FeatureHandlers.ProcessLevelUp();
        FeatureHandlers.RemoveHandlers();
        FeatureHandlers.ProcessLevelUp();
        Assert.Equal(["spawners", "board", "2 days", "level", "farewell"], feature.Told);
    }

    [Fact]
    public void AFeatureHearsEventsOnlyWhileItRuns()
    {
        var feature = new ListeningFeature { ID = 1 };
        FeatureHandlers.StartHandler(feature);
        EventBus<Call>.Raise(new());
        FeatureHandlers.RemoveHandlers();
        EventBus<Call>.Raise(new());
        Assert.Equal(1, feature.Heard);
    }

    [Fact]
    public void FeaturesWithoutANumberRunSideBySide()
    {
        Start(0);
        Start(0);
        FeatureHandlers.Update();
        Assert.Equal([0, 0], _ticked);
    }

    [Fact]
    public void ASecondFeatureOfTheSameNumberStaysOffAndIsLogged()
    {
        FeatureHandlers.ActivateProcessingHandler(Start(1));
        Assert.DoesNotContain(Bench.Messages, message => message.Contains("has its ID"));
        Start(1);
        FeatureHandlers.Update();
        Assert.Equal([1], _ticked);
        Assert.Single(Bench.Messages, message => message.Contains("has its ID 1"));
    }

    [Theory]
    [InlineData(10, 2)]
    [InlineData(20, 1)]
    [InlineData(100010, 2)] // Each generation of a spawner counts like the first.
    [InlineData(1000010, 2)]
    public void AFeatureThatNamesNoSpawnersHearsOfAllTaps(int spawnerSet, int heard)
    {
        List<TapCounter> features = [new(), new() { SpawnerList = [10] }];
        features.ForEach(feature => FeatureHandlers.StartHandler(feature));
        FeatureHandlers.TellOfTap(new(null!, SpawnerUsedEnergy: true, 1, new(spawnerSet, 4), Place: default));
        Assert.Equal(heard, features.Sum(feature => feature.Taps));
    }

    [Fact]
    public void AnIdleTickAllocatesNothing()
    {
        FeatureHandlers.StartHandler(new RunningFeature { ID = 1 });
        FeatureHandlers.Update();
        long before = GC.GetAllocatedBytesForCurrentThread();
        FeatureHandlers.Update();
        Assert.Equal(before, GC.GetAllocatedBytesForCurrentThread());
    }

    private RunningFeature Start(int id)
    {
        var feature = new RunningFeature { ID = id, OnProcess = () => _ticked.Add(id) };
        FeatureHandlers.StartHandler(feature);
        return feature;
    }

    private sealed class TapCounter : FeatureHandlerBase, ISpawnerEnergyConsumeBaseHandler
    {
        public List<int>? SpawnerList { get; init; }

        public int Taps { get; private set; }

        public void OnEnergyConsumed(EnergyConsumeResult energyConsumeResult) => Taps++;
    }

    private sealed class ToldFeature : FeatureHandlerBase, IBoardItemHandler
    {
        public List<string> Told { get; } = [];

        public SerializableDictionary<int, BoardItemSetData> GetBoardItemDictionary() => [];

        public void AddSpawnerRecords(SpawnerManager spawners) => Told.Add("spawners");

        public override void OnInitializeBoard() => Told.Add("board");

        public override void OnNewDay(int daysMissed) => Told.Add($"{daysMissed} days");

        public override void ProcessLevelUp() => Told.Add("level");

        public override void RemoveCompletely()
        {
            Told.Add("farewell");
            base.RemoveCompletely();
        }
    }

    private sealed class EndingFeature : RunningFeature, IEventRunHandler
    {
        public EventRun Turn { get; init; }

        public int Goodbyes { get; private set; }

        public GrantedRewards Settle() => new();

        public void SayGoodbye(GrantedRewards paid)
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
