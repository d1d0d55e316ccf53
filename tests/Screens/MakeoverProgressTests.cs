/*
 * Checks how completed makeover tasks open further ones and lead to the next character. The
 * constructor builds a table of four tasks for character 1, and the test class is created anew for
 * each test, so progress starts empty. CompleteMakeoverTasks records tasks in the MetaEntity, from
 * which MakeoverData then works out the open tasks and whether the character is finished.
 */
namespace Tests.ScreensTests;

public sealed class MakeoverProgressTests : IDisposable
{
    private readonly HeadlessGame _game = new();
    private readonly MetaEntity _makeoverProgress = new(null);
    private readonly MakeoverData _makeoverData = new();

    public MakeoverProgressTests()
    {
        // The first two tasks are open from the start.
        int[] stages = [1, 1, 2, 3];
        _makeoverData.TaskVisuals = [new() { CharacterLevel = 1, TaskNo = 4 }, new() { CharacterLevel = 2, TaskNo = 1 }];
        var tasks = stages.Select(
            (stage, i) =>
                new MakeoverTask
                {
                    Level = 1,
                    TaskNo = i + 1,
                    Precondition = stage,
                }
        );
        _makeoverData.SetTaskTable(new() { MetaTasks = [.. tasks] });
    }

    public void Dispose() => _game.Dispose();

    /// <summary>Tasks 1 and 2 are the first stage, task 3 the second, and task 4 the last.</summary>
    [Theory]
    [InlineData(new int[0], new[] { 1, 2 })]
    [InlineData(new[] { 2 }, new[] { 1 })]
    [InlineData(new[] { 1, 2 }, new[] { 3 })]
    [InlineData(new[] { 1, 2, 3, 4 }, new int[0])]
    public void TheNextStageOfMakeoverTasksOpensWhenThePreviousStageIsDone(int[] completedTasks, int[] openTasks)
    {
        CompleteMakeoverTasks(completedTasks);
        Assert.Equal(openTasks, _makeoverData.GetActiveTasks(_makeoverProgress).Select(task => task.TaskNo));
    }

    [Fact]
    public void AMakeoverTaskThatIsDoneTwiceCountsOnceTowardsTheNextCharacter()
    {
        const int RepeatedTask = 2,
            LastTask = 4;
        // Four calls complete only three different tasks, and task 4 is still missing. If calls
        // were counted instead of tasks, the character would already be finished here.
        CompleteMakeoverTasks(1, 3, RepeatedTask, RepeatedTask);
        Assert.Equal(3, _makeoverProgress.GetHighestCompletedMakeoverTaskNumber());
        Assert.False(_makeoverData.TryAdvanceToNextCharacter(_makeoverProgress));
        CompleteMakeoverTasks(LastTask);
        Assert.True(_makeoverData.TryAdvanceToNextCharacter(_makeoverProgress));
        // Five calls were made in all, but the repeated task 2 counts once.
        Assert.Equal(4, _makeoverProgress.GetCompletedMakeoverTaskCount());
    }

    [Fact]
    public void TheMakeoverTasksOfTheNextCharacterAreCountedFromZero()
    {
        CompleteMakeoverTasks(1, 2, 3, 4);
        Assert.True(_makeoverData.TryAdvanceToNextCharacter(_makeoverProgress));
        const int SecondCharacter = 2;
        Assert.Equal(SecondCharacter, _makeoverProgress.MetaLevel);
        Assert.Equal(0, _makeoverProgress.GetHighestCompletedMakeoverTaskNumber());
        // The tasks of earlier characters count as well.
        Assert.Equal(4, _makeoverProgress.GetCompletedMakeoverTaskCount());
    }

    /// <summary>
    /// Accepts only the numbers 1 to 4, as the table has no others. The result of
    /// TryAddCompletedTask is ignored, so a test may pass the same task twice.
    /// </summary>
    private void CompleteMakeoverTasks(params int[] taskNumbers)
    {
        foreach (var task in taskNumbers)
            _makeoverProgress.TryAddCompletedTask(_makeoverData.FindTask(characterLevel: 1, task)!, selectedOptionIndex: 0);
    }
}
