namespace Tests.ScreensTests;

public sealed class MakeoverProgressTests : IDisposable
{
    private readonly HeadlessEngine _bench = new();
    private readonly MetaEntity _progress = new(null);
    private readonly MetaData _data = new();

    public MakeoverProgressTests()
    {
        // The first two tasks are open from the start.
        int[] stages = [1, 1, 2, 3];
        _data.TaskVisuals = [new() { Level = 1, TaskNo = 4 }, new() { Level = 2, TaskNo = 1 }];
        var tasks = stages.Select(
            (stage, i) =>
                new MetaTask
                {
                    Level = 1,
                    TaskNo = i + 1,
                    Precondition = stage,
                }
        );
        _data.SetTaskTable(new() { MetaTasks = [.. tasks] });
    }

    public void Dispose() => _bench.Dispose();

    /// <summary>The first stage has the tasks 1 and 2. The tasks 3 and 4 are a stage each.</summary>
    [Theory]
    [InlineData(new int[0], new[] { 1, 2 })]
    [InlineData(new[] { 2 }, new[] { 1 })]
    [InlineData(new[] { 1, 2 }, new[] { 3 })]
    [InlineData(new[] { 1, 2, 3, 4 }, new int[0])]
    public void TheNextStageOfMakeoverTasksOpensWhenTheOneBeforeIsDone(int[] completedTasks, int[] openTasks)
    {
        CompleteTasks(completedTasks);
        Assert.Equal(openTasks, _data.GetActiveTasks(_progress).Select(task => task.TaskNo));
    }

    [Fact]
    public void AMakeoverTaskThatIsDoneTwiceCountsOnceTowardsTheNextCharacter()
    {
        const int Repeated = 2;
        CompleteTasks(1, 3, Repeated, Repeated);
        Assert.Equal(3, _progress.GetLastCompletedTaskNo());
        Assert.False(_data.TryAdvanceToNextCharacter(_progress));
        CompleteTasks(4);
        Assert.True(_data.TryAdvanceToNextCharacter(_progress));
        Assert.Equal(4, _progress.GetCompletedTaskCount());
    }

    [Fact]
    public void TheTasksOfTheNextCharacterAreCountedFromTheStart()
    {
        CompleteTasks(1, 2, 3, 4);
        Assert.True(_data.TryAdvanceToNextCharacter(_progress));
        Assert.Equal(2, _progress.MetaLevel);
        Assert.Equal(0, _progress.GetLastCompletedTaskNo());
        // The number of all completed tasks includes those of earlier characters.
        Assert.Equal(4, _progress.GetCompletedTaskCount());
    }

    private void CompleteTasks(params int[] tasks)
    {
        foreach (var task in tasks)
            _progress.TryAddCompletedTask(_data.FindTask(1, task)!, 0);
    }
}
